/*
 * Forwards the game's wishes to Java methods, each named by class, method and JNI signature. Calls
 * run through engine::host(), and its answer says whether the method was found and what it
 * returned. Calls that bring another app to the front go through openApp, which tells the engine
 * first; the store's questions go to a second class through askStore.
 */
#include "phone/bridges.h"

#include "engine/host.h"
#include "engine/input.h"

#include <algorithm>
#include <cctype>
#include <string>
#include <vector>

namespace {

using engine::HostValue;

// Both class names also stand in the list that JNI_OnLoad gives to JniHost; keep them the same.
constexpr const char* kApp = "AppActivity";
constexpr const char* kStore = "IabHelper";

engine::HostActivity::Answer callApp(const char* method, const char* signature,
                                     const std::vector<HostValue>& arguments = {})
{
    return engine::host().call(kApp, method, signature, arguments);
}

// Another app comes to the front.
engine::HostActivity::Answer openApp(const char* method, const char* signature,
                                     const std::vector<HostValue>& arguments = {})
{
    // Told before the call, so the engine knows even if the method turns out not to exist.
    engine::openedOutside();
    return callApp(method, signature, arguments);
}

HostValue text(const char* value)
{
    // A std::string must not be built from a null pointer, so null becomes empty text.
    return std::string(value ? value : "");
}

bool isTrue(const HostValue& value)
{
    // Gives null when the answer holds another type, which then counts as false.
    const bool* flag = std::get_if<bool>(&value);
    return flag && *flag;
}

// Addresses come from replies and tables too; anything but a page or the app store stays closed.
bool mayBeOpened(std::string address)
{
    // Works on its own copy, so the caller's address keeps its letter case. The unsigned char
    // matters because tolower is undefined for negative values.
    std::transform(address.begin(), address.end(), address.begin(),
                   [](unsigned char c) { return char(std::tolower(c)); });
    return address.starts_with("https://") || address.starts_with("http://") ||
           address.starts_with("market://");
}

std::optional<bool> askStore(const char* getter)
{
    const auto answer = engine::host().call(kStore, getter, "()Z", {});
    // Three outcomes: true, false, or nothing when the method is missing. Callers must not take
    // nothing for a false.
    return answer.found ? std::optional(isTrue(answer.value)) : std::nullopt;
}

} // namespace

bool BrowserNativeBridge::openURL(const char* url)
{
    // The null test has to come first, since mayBeOpened builds a string from the pointer. True
    // means the method was found; being void, it reports nothing about the page itself.
    return url && mayBeOpened(url) && openApp("onOpenURL", "(Ljava/lang/String;)V", {text(url)}).found;
}

bool CaptureBridge::saveScreenCapture(const char* path, int)
{
    return callApp("onsaveScreenCapture", "(Ljava/lang/String;)V", {text(path)}).found;
}

int CaptureBridge::checkDiskSize()
{
    // Kept in a local because get_if returns a pointer into it.
    HostValue megabytes = callApp("ongetDiskSpace", "()I").value;
    const int* number = std::get_if<int>(&megabytes);
    return number ? *number : 0;
}

bool InAppPurchaseBridge::requestPurchasing(const char* productCode, const char* sessionId,
                                            const char* sessionKey, const char* loginId,
                                            const char* apiBaseUrl, int crystalId, int chargeLogId)
{
    // The signature lists five strings and two ints, in the order of the arguments below; change
    // both together. True means that the call reached Java, not that a purchase succeeded.
    return callApp("requestPurchasing",
                   "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;"
                   "Ljava/lang/String;II)V",
                   {text(productCode), text(sessionId), text(sessionKey), text(loginId), text(apiBaseUrl),
                    crystalId, chargeLogId})
        .found;
}

std::optional<bool> InAppPurchaseBridge::purchasingResult()
{
    return askStore("getResultFlag");
}

std::optional<bool> InAppPurchaseBridge::Receipt()
{
    return askStore("getReceipt");
}

std::optional<bool> InAppPurchaseBridge::Signature()
{
    return askStore("getSignature");
}

void InAppPurchaseBridge::startPerchase(int chargeLogId)
{
    // The Java method returns a boolean, hence the Z, but the answer is dropped.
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
    openApp("onopenPhotoLibrary", "()V");
}

void TwitterBridge::openTweetDialog(const char* message)
{
    openApp("tweet", "(Ljava/lang/String;)V", {text(message)});
}

std::string PlatformDepend::getCountry()
{
    HostValue country = callApp("getCurrentCountry", "()Ljava/lang/String;").value;
    const std::string* name = std::get_if<std::string>(&country);
    return name ? *name : "";
}

void SocialUtility::openMailer(const char* subject, const char* body)
{
    openApp("openMailer", "(Ljava/lang/String;Ljava/lang/String;)V", {text(subject), text(body)});
}

bool SocialUtility::openLine(const char* message)
{
    // Unlike the void calls, this takes Java's own answer; a missing method counts as false only
    // if it leaves no true value.
    return isTrue(openApp("openLine", "(Ljava/lang/String;)Z", {text(message)}).value);
}
