/*
 * Updates the player's stamina from the server, after an absence or after a drink.
 */
#include "net/connection.h"
#include "net/reply_handlers.h"

#include "net/envelope.h"
#include "records/dialog_kinds.h"
#include "records/items.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "scene/game_scene.h"
#include "scene/notice.h"

// Stamina that has come back while the player was away, or by a drink.

void userResumeReply(GameReply& reply)
{
    const ReplyObject stamina = reply.data().object("UserResumeData").object("ResumeStamina");
    readStamina(stamina);
    // Comes after readStamina, since recovery builds on the values just read.
    recoverStamina(stamina.text("consume_stamina_at"));
}

void itemUseStaminaReply(GameReply& reply)
{
    guardedStep([&] { readStamina(reply.reply.object("user_stamina")); });
    // recovery_type is an index into drinks(); outside that list no item is deducted, though the
    // stamina read above still counts.
    if (const int drink = reply.from.recovery_type; drink >= 0 && drink < std::ssize(drinks())) {
        searchItemVolumeSub(drinks()[std::size_t(drink)].item_id, 1);
    }
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->set_stragewindow();
        showNotice(town, Z_FRONT,
                   {.kind = DIALOG_STAMINA_RESTORED, .title = localText("ls00157", "回復確認")});
    }
}
