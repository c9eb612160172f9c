#pragma once

#include "engine/node.h"
#include "records/dialog_kinds.h"
#include "widgets/heights.h"

#include <string>

enum class Short;

// Plain dialogs: what the connection raises, and what the player lacks.

struct Notice
{
    DialogKind kind;
    std::string title;
    std::string message;
    std::string extra;
    int code = 0;                 // error code of the server, or where a shortcut leads (ActionId)
    bool from_menu_queue = false; // a connection error without the way to send again
};

// Once, however many requests meet the same. Nothing without a parent.
void showNotice(engine::Node* parent, int z, const Notice& notice);
Notice maintenanceNotice();
Notice connectionErrorNotice();
Notice noRoomNotice();             // likewise, when nothing can be written
Notice shortageNotice(Short lack); // where there is one, with the way out of it
Notice noFriendsNotice();          // to call for help; leads to them
Notice workersNotice();            // a site has all that it needs

// Many are built, sold or stored one by one. While this lives, a notice that the stamina ran out tells that
// some are done.
class SomeDone
{
public:
    SomeDone(bool some, int action); // ActionId
    ~SomeDone();
    SomeDone(const SomeDone&) = delete;
    SomeDone& operator=(const SomeDone&) = delete;
};
