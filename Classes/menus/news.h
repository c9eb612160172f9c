#pragma once

#include "engine/node.h"
#include "shell/live_instance.h"

// News, events and the operators' presents.
class gameNotification : public engine::Layer, public LiveInstance<gameNotification>
{
public:
    static engine::Ref<gameNotification> create();
    static gameNotification* sharedGameNotification() { return liveInstance(); }
    void presentsArrived(int) {} // present_list is new; so many are not received yet, for the badge
    void setPresentView() {}
    void setPresentDialog(int) {}          // goes on with receiving that present
    int presentIndex() const { return 0; } // of the present being received
};
