#include "net/replies.h"

#include "net/master_download.h"
#include "net/reply_handlers.h"

#include <map>

// Which reply is handled by whom. Handlers are grouped in files by feature.

namespace {
const std::map<std::string, GameReplyHandler, std::less<>> kGameReplies{
    {"get_master", masterListReply},

    // account
    {"register", registerReply},
    {"login", loginReply},
    {"login_migration", loginMigrationReply},
    {"change_pass", changePassReply},
    {"user_resume", userResumeReply},
    {"item_use_stamina", itemUseStaminaReply},

    // town
    {"user_get", userGetReply},
};

const std::map<std::string, MenuReplyHandlers, std::less<>> kMenuReplies{
    // {"friend_list", {friendListReply}},
    // {"exec_gasha", {execGashaReply, execGashaClosed}},
};
} // namespace

GameReplyHandler gameReplyHandler(const std::string& api)
{
    const auto row = kGameReplies.find(api);
    return row == kGameReplies.end() ? nullptr : row->second;
}

MenuReplyHandlers menuReplyHandlers(const std::string& api)
{
    const auto row = kMenuReplies.find(api);
    return row == kMenuReplies.end() ? MenuReplyHandlers{} : row->second;
}
