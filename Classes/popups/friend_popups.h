#pragma once

#include "engine/node.h"
#include "records/list_records.h"
#include "records/live_instance.h"

#include <functional>
#include <string>

// Each is told by setServerEnd (ServerEnd) that the server has answered.

class friendDetailPopup : public engine::Layer, public LiveInstance<friendDetailPopup>
{
public:
    static friendDetailPopup* sharedInstance() { return liveInstance(); }
    void setServerEnd(int) {}
};

class friendGiftPopup : public engine::Layer, public LiveInstance<friendGiftPopup>
{
public:
    static friendGiftPopup* sharedInstance() { return liveInstance(); }
    void setServerEnd(int) {}
};

class friendTradePopup : public engine::Layer, public LiveInstance<friendTradePopup>
{
public:
    static engine::Ref<friendTradePopup> create(const StFriendData&, int, int, int, const std::string&, int)
    {
        return {};
    }
    std::function<void(bool finished)> pop_end;
};

class friendTrade2Popup : public engine::Layer, public LiveInstance<friendTrade2Popup>
{
public:
    static friendTrade2Popup* sharedInstance() { return liveInstance(); }
    void setServerEnd(int) {}
};

class friendTrade3Popup : public engine::Layer, public LiveInstance<friendTrade3Popup>
{
public:
    static friendTrade3Popup* sharedInstance() { return liveInstance(); }
    void setServerEnd(int) {}
};
