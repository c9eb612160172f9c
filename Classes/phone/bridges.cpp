#include "phone/bridges.h"

#include "engine/director.h"
#include "engine/host.h"
#include "menus/profile.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "shop/purchase.h"

#include <algorithm>
#include <cctype>
#include <string>
#include <vector>

namespace {

using engine::HostValue;

constexpr const char* kApp = "AppActivity";
constexpr const char* kStore = "IabHelper";
constexpr int kPurchaseStep = 15; // of the first load: sends what was bought before

engine::HostActivity::Answer callApp(const char* method, const char* signature,
                                     const std::vector<HostValue>& arguments = {})
{
    return engine::host().call(kApp, method, signature, arguments);
}

HostValue text(const char* value)
{
    return std::string(value ? value : "");
}

bool isTrue(const HostValue& value)
{
    const bool* flag = std::get_if<bool>(&value);
    return flag && *flag;
}

// Addresses come from replies and tables too; anything but a page or the app store stays closed.
bool mayBeOpened(std::string address)
{
    std::transform(address.begin(), address.end(), address.begin(),
                   [](unsigned char c) { return char(std::tolower(c)); });
    return address.starts_with("https://") || address.starts_with("http://") ||
           address.starts_with("market://");
}

void passStoreFlag(const char* getter, void (*setFlag)(bool))
{
    if (auto answer = engine::host().call(kStore, getter, "()Z", {}); answer.found) {
        setFlag(isTrue(answer.value));
    }
}

// Paid purchases must not get lost: without a town that can report one, the next town does.
void deliverPurchase(const std::string& signedData, const std::string& signature, int chargeLogId)
{
    gameScene* town = gameScene::sharedGameScene();
    const bool visited = mynetdata && mynetdata->friend_visit_flag != 0; // later loads send nothing stored
    if (town && (visited || mydata->frame_step >= kPurchaseStep)) {
        town->setCristalKakin(signedData, signature, chargeLogId);
        return;
    }
    keepReceipt({signedData, signature, chargeLogId});
}

} // namespace

bool BrowserNativeBridge::openURL(const char* url)
{
    return url && mayBeOpened(url) && callApp("onOpenURL", "(Ljava/lang/String;)V", {text(url)}).found;
}

bool CaptureBridge::saveScreenCapture(const char* path, int)
{
    return callApp("onsaveScreenCapture", "(Ljava/lang/String;)V", {text(path)}).found;
}

int CaptureBridge::checkDiskSize()
{
    HostValue megabytes = callApp("ongetDiskSpace", "()I").value;
    const int* number = std::get_if<int>(&megabytes);
    return number ? *number : 0;
}

void InAppPurchaseBridge::requestPurchasing(const char* productCode, const char* sessionId,
                                            const char* sessionKey, const char* loginId,
                                            const char* apiBaseUrl, int crystalId, int chargeLogId)
{
    auto answer = callApp("requestPurchasing",
                          "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;"
                          "Ljava/lang/String;II)V",
                          {text(productCode), text(sessionId), text(sessionKey), text(loginId),
                           text(apiBaseUrl), crystalId, chargeLogId});
    if (gameScene* town = gameScene::sharedGameScene(); town && answer.found) {
        town->setIndicator(0);
    }
}

void InAppPurchaseBridge::purchasingResult()
{
    passStoreFlag("getResultFlag", gameScene::setResult);
}

void InAppPurchaseBridge::Receipt()
{
    passStoreFlag("getReceipt", gameScene::setReceipt);
}

void InAppPurchaseBridge::Signature()
{
    passStoreFlag("getSignature", gameScene::setSignature);
}

void InAppPurchaseBridge::startPerchase(int chargeLogId)
{
    callApp("startPerchase", "(I)Z", {chargeLogId});
}

void LocalNotification::show(const std::string& message, int delaySeconds, int tag)
{
    callApp("showLocalNotification", "(Ljava/lang/String;II)V", {message, delaySeconds, tag});
}

void LocalNotification::cancel(int tag)
{
    callApp("cancelLocalNotification", "(I)V", {tag});
}

void PhotoBridge::openPhotoLibrary(int)
{
    callApp("onopenPhotoLibrary", "()V");
}

void TwitterBridge::openTweetDialog(const char* message)
{
    callApp("tweet", "(Ljava/lang/String;)V", {text(message)});
}

std::string PlatformDepend::getCountry()
{
    HostValue country = callApp("getCurrentCountry", "()Ljava/lang/String;").value;
    const std::string* name = std::get_if<std::string>(&country);
    return name ? *name : "";
}

void SocialUtility::openMailer(const char* subject, const char* body)
{
    callApp("openMailer", "(Ljava/lang/String;Ljava/lang/String;)V", {text(subject), text(body)});
}

bool SocialUtility::openLine(const char* message)
{
    return isTrue(callApp("openLine", "(Ljava/lang/String;)Z", {text(message)}).value);
}

void setEditImageCpp(const std::string& path)
{
    engine::post([path] {
        if (gameProfile* profile = gameProfile::sharedGameProfile()) {
            profile->setAndroidEditImage(path);
        }
    });
}

void setCristalKakinCpp(const std::string& signedData, const std::string& signature, int chargeLogId)
{
    engine::post([=] { deliverPurchase(signedData, signature, chargeLogId); });
}
