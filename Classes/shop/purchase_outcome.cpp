#include "net/connection.h"
#include "phone/bridges.h"
#include "records/request_queues.h"
#include "scene/game_scene.h"
#include "scene/steps.h"

// The town's part in buying crystals: it asks the store for the outcome, and sends the receipt in.

namespace {
constexpr int kPollFrames = 150;
}

void pollPurchase(gameScene& town)
{
    if (!town.purchase_poll_armed || ++town.purchase_poll_frames < kPollFrames) {
        return;
    }
    InAppPurchaseBridge::purchasingResult();
    InAppPurchaseBridge::Receipt();
    InAppPurchaseBridge::Signature();
    town.purchase_poll_armed = false;
    town.purchase_poll_frames = 0;
    town.removeIndicator();
}

void gameScene::setCristalKakin(const std::string& signedData, const std::string& signature, int chargeLogId)
{
    setIndicator(0);
    game_cont->cristal_buy(signedData, signature, chargeLogId);
}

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
