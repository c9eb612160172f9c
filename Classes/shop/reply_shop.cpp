/*
 * Handles the server's answers about trades and crystals. A conversion takes pieces and adds free
 * crystals at once. Buying takes two answers: cristalPrebuyReply() keeps the charge number, then
 * opens the store and arms the poll, and cristalBuyReply() later credits the crystals and closes
 * the purchase.
 */
#include "net/connection.h"
#include "net/reply_handlers.h"

#include "engine/settings.h"
#include "phone/bridges.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/dialog_kinds.h"
#include "records/items.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/player_state.h"
#include "records/purchase.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "scene/steps.h"
#include "shop/crystal_shop.h"

// Tickets for crystals or points; crystals bought in the store, or made of their pieces.

namespace {
constexpr int kExchangeSound = 5;

// Sums as double, so a balance near the int limit doesn't overflow before toInt() converts it.
void add(int& crystals, int more)
{
    crystals = toInt(double(crystals) + more);
}
} // namespace

void exchangeItemReply(GameReply&)
{
    markStorage(2);
}

void exchangeCristalReply(GameReply& reply)
{
    const int count = reply.data().number("add_count");
    // One crystal uses up one piece of each colour: a count of 3 takes three of every colour and
    // adds 3 free crystals.
    for (int piece = 1; piece <= kPieceColors; ++piece) {
        searchItemVolumeSub(piece, count);
    }
    add(mynetdata->free_cristal, count);
    reply.from.award_add(AWARD_CONVERTED, count);
    gameScene* town = gameScene::sharedGameScene();
    if (town) {
        town->checkMissionAction(ACTION_CONVERT, 0, count);
    }
    gameClystalShop* shop = gameClystalShop::sharedGameClystalShop();
    if (shop) {
        shop->showConversionAgain();
    }
    playSound(kExchangeSound);
    // Shown over the crystal shop if that is still open, else over the town. The cast gives both
    // pointers a common type.
    showNotice(shop ? static_cast<engine::Node*>(shop) : town, Z_CARD,
               {.kind = DIALOG_NOTICE,
                .title = localText("ls00067", "クリスタル変換"),
                .message = formatText(localText("ls01099", "クリスタルを変換し、\n%d個になりました。"),
                                      formatNumber(crystalAll()))});
}

void cristalPrebuyReply(GameReply& reply)
{
    const int charge = reply.data().number("charge_log_id");
    mynetdata->charge_log_id = charge;
    // The number must be kept before the store opens; if that fails, no purchase is started.
    if (!keepCharge(charge)) { // what is paid now would be lost with the end of the game
        Notice notice = noRoomNotice();
        notice.kind = DIALOG_NOTICE;
        showNotice(gameScene::sharedGameScene(), Z_NOTICE, notice);
        return;
    }
    const engine::Settings& settings = engine::settings();
    const bool asked = InAppPurchaseBridge::requestPurchasing(
        settings.getString("Crystal_store_product_code").c_str(), settings.getString("session_id").c_str(),
        settings.getString("session_key").c_str(), settings.getString("login_id").c_str(),
        mynetdata->server_url.c_str(), settings.getInt("Crystal_id"), charge);
    if (gameScene* town = gameScene::sharedGameScene()) {
        // The town counts as busy only if the store took the request. The poll is armed either
        // way, from frame zero, and pollPurchase() clears the busy flag when it fires.
        town->busy_elsewhere = asked;
        town->purchase_poll_armed = true;
        town->purchase_poll_frames = 0;
    }
}

void cristalBuyReply(GameReply& reply)
{
    const int paid = reply.data().number("add_cristal_pay");
    const int free = reply.data().number("add_cristal_free");
    // Paid and free crystals are separate balances, so each amount goes to its own.
    add(mynetdata->cristal, paid);
    add(mynetdata->free_cristal, free);
    purchaseAnswered();
}
