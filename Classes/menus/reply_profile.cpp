/*
 * Applies what the server has confirmed about the player's profile, options and password, and
 * opens the profile once the event results are in. The replies find their window through its
 * shared instance and do without it when it is closed. Most of the values come from the session or
 * from the request, not from the reply; only the event results are read out of the reply's data.
 */
#include "net/reply_handlers.h"

#include "engine/settings.h"
#include "menus/options.h"
#include "menus/profile.h"
#include "records/dialog_kinds.h"
#include "records/event_records.h"
#include "records/localized_string.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "scene/touch_gate.h"
#include "widgets/profile_images.h"

// What the player has changed about himself, and how his events went, which the profile shows.

void profileNameReply(GameReply&)
{
    if (gameProfile* profile = gameProfile::sharedGameProfile()) {
        profile->nicknameSaved();
    }
}

void profileCommentReply(GameReply&)
{
    if (gameProfile* profile = gameProfile::sharedGameProfile()) {
        profile->commentSaved();
    }
}

void profileImageReply(GameReply&)
{
    // Without a picture in m_Base64_picload there is nothing to confirm, and the old image value
    // stays.
    if (!m_Base64_picload) {
        return;
    }
    // The server's time serves as the image value, so a picture saved at another time gets a
    // different one. It has to be set before the town is told to update.
    ownTown().profile_image = std::to_string(mynetdata->server_time);
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->updateProfileImage();
    }
    if (gameProfile* profile = gameProfile::sharedGameProfile()) {
        profile->pictureSaved();
    }
}

void eventResultReply(GameReply& reply)
{
    // The id in the request is percent-encoded, so the shown town's id is encoded as well before
    // the two are compared.
    const bool ofShownTown =
        picoobj.front().members.at("disp_user_id").to_str() == percentEnc(shown_town.disp_user_id);
    // Cleared first, so that results of another town don't mix with these.
    event_results.clear();
    guardedStep([&] {
        // The suffix picks the name column of the current language; it is the same for all rows
        // and is therefore joined once.
        const std::string name = "event_name" + LocalizedString::selectMasterString();
        readEach(reply.data().objects("EVENT_RESULT"), "results", [&](const ReplyObject& row) {
            event_results.push_back(
                std::make_unique<EVENT_RESULT>(EVENT_RESULT{row.number("event_id"), row.text(name.c_str()),
                                                            row.number("flg_clear"), row.number("ranking")}));
        });
    });
    if (gameScene* town = gameScene::sharedGameScene()) {
        // He is still there, and nothing else has come up meanwhile.
        if (ofShownTown && town->takesMenuTap(BLOCK_REPLY) && town->isFreeOf(BLOCK_DIALOG)) {
            town->openOver(gameProfile::create(), Z_TALK);
        }
    }
}

void userOptionReply(GameReply& reply)
{
    // The reply only confirms, so the values are taken from what was asked. Three become flags,
    // while default_map keeps its number.
    mynetdata->agreed_options = {reply.asked("push") != 0, reply.asked("bbs_friend") != 0,
                                 reply.asked("free_search") != 0, reply.asked("default_map")};
}

void changePassReply(GameReply&)
{
    engine::Settings& settings = engine::settings();
    settings.setString("password", mynetdata->new_pass);
    settings.remove("passwords_sent");
    // The new password is written out before the player is told that it is done.
    settings.flush();
    // The notice hangs on the options window if that is still open, otherwise on the town.
    engine::Node* window = gameOption::sharedGameOption();
    if (!window) {
        window = gameScene::sharedGameScene();
    }
    showNotice(window, Z_FRONT,
               {.kind = DIALOG_PASSWORD_DONE,
                .title = localText("ls00438", "登録完了"),
                .message = settings.getString("private_user_id"),
                .extra = mynetdata->new_pass});
}
