#include "shop/purchase_outcome.h"

#include "engine/timers.h"
#include "net/connection.h"
#include "phone/bridges.h"
#include "records/purchase.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"

// The town's part in buying crystals: it asks the store for the outcome, and sends the receipt in.

namespace {
constexpr int kPollFrames = 150;

// Paid purchases must not get lost: without a town that can report one, the buyer's next town does.
void deliverPurchase(const std::string& signedData, const std::string& signature, int chargeLogId)
{
    gameScene* town = gameScene::sharedGameScene();
    const bool visited = mynetdata && mynetdata->friend_visit_flag != 0; // later loads send nothing stored
    if (town && isOwnCharge(chargeLogId) && (visited || mydata->townStands())) {
        town->setCristalKakin(signedData, signature, chargeLogId);
        return;
    }
    keepReceipt({signedData, signature, chargeLogId});
}

void tell(void (*flag)(bool), std::optional<bool> answer)
{
    if (answer) {
        flag(*answer);
    }
}
} // namespace

void pollPurchase(gameScene& town)
{
    if (!town.purchase_poll_armed || ++town.purchase_poll_frames < kPollFrames) {
        return;
    }
    tell(gameScene::setResult, InAppPurchaseBridge::purchasingResult());
    tell(gameScene::setReceipt, InAppPurchaseBridge::Receipt());
    tell(gameScene::setSignature, InAppPurchaseBridge::Signature());
    town.purchase_poll_armed = false;
    town.purchase_poll_frames = 0;
    town.busy_elsewhere = false;
}

void gameScene::setCristalKakin(const std::string& signedData, const std::string& signature, int chargeLogId)
{
    busy_elsewhere = false;
    setIndicator(0);
    game_cont->cristal_buy(signedData, signature, chargeLogId);
}

// Nobody asks for these answers of the store: the receipt comes with setCristalKakinCpp.

void gameScene::setResult(bool done)
{
    storeResult = done;
}

void gameScene::setReceipt(bool there)
{
    storeReceipt = there;
}

void gameScene::setSignature(bool there)
{
    storeSignature = there;
}

void setCristalKakinCpp(const std::string& signedData, const std::string& signature, int chargeLogId)
{
    engine::post([=] { deliverPurchase(signedData, signature, chargeLogId); });
}
