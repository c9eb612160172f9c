#include "phone/bridges.h"
#include "standin/desktop/driver.h"

#include <gtest/gtest.h>

namespace {

struct Call
{
    // A lambda without captures converts to this plain pointer. Checks of return values sit inside
    // the lambdas, so they run only where ask() is called.
    void (*ask)();
    const char* method;
    // The argument list as the recorder prints it, with parentheses and quotes.
    const char* asked;
};

// Not all arguments cross over: the 1 given to saveScreenCapture and the 5 given to
// openPhotoLibrary are absent from the expected text.
const Call kCalls[] = {
    {[] { EXPECT_TRUE(BrowserNativeBridge::openURL("https://a/b")); }, "onOpenURL", "(\"https://a/b\")"},
    {[] { EXPECT_TRUE(CaptureBridge::saveScreenCapture("/x.png", 1)); }, "onsaveScreenCapture",
     "(\"/x.png\")"},
    {[] { EXPECT_GT(CaptureBridge::checkDiskSize(), 128); }, "ongetDiskSpace", "()"},
    {[] { InAppPurchaseBridge::requestPurchasing("p", "s", "k", "l", "u", 3, 4); }, "requestPurchasing",
     R"(("p", "s", "k", "l", "u", 3, 4))"},
    {[] { InAppPurchaseBridge::startPerchase(-1); }, "startPerchase", "(-1)"},
    {[] { InAppPurchaseBridge::purchasingResult(); }, "getResultFlag", "()"},
    {[] { InAppPurchaseBridge::Receipt(); }, "getReceipt", "()"},
    {[] { InAppPurchaseBridge::Signature(); }, "getSignature", "()"},
    {[] { LocalNotification::show("町", 60, 2); }, "showLocalNotification", "(\"町\", 60, 2)"},
    {[] { LocalNotification::cancel(9); }, "cancelLocalNotification", "(9)"},
    {[] { PhotoBridge::openPhotoLibrary(5); }, "onopenPhotoLibrary", "()"},
    {[] { TwitterBridge::openTweetDialog("hi"); }, "tweet", "(\"hi\")"},
    {[] { EXPECT_EQ(PlatformDepend::getCountry(), "JP"); }, "getCurrentCountry", "()"},
    {[] { SocialUtility::openMailer("s", "b"); }, "openMailer", R"(("s", "b"))"},
    {[] { EXPECT_TRUE(SocialUtility::openLine("hi")); }, "openLine", "(\"hi\")"},
};

TEST(Bridges, EachAsksItsMethodOnce)
{
    standin::Driver game;
    for (const Call& call : kCalls) {
        // Without this, calls from the launch and from the row before would break the count of
        // one.
        game.phone().clearCalls();
        call.ask();
        auto calls = game.phone().calls();
        // An ASSERT, because calls[0] below needs an element.
        ASSERT_EQ(calls.size(), 1u) << call.method;
        // The class name comes from the recorded call itself, so only method and arguments are
        // really compared.
        EXPECT_EQ(calls[0].text(), calls[0].className + '.' + call.method + call.asked);
    }
}

TEST(Bridges, MissingMethodsFailQuietly)
{
    standin::Driver game;
    for (const Call& call : kCalls) {
        game.phone().setMissing(call.method);
    }
    game.phone().clearCalls(); // of the launch
    EXPECT_FALSE(BrowserNativeBridge::openURL("https://a/b"));
    EXPECT_FALSE(CaptureBridge::saveScreenCapture("/x.png", 0));
    EXPECT_EQ(CaptureBridge::checkDiskSize(), 0);
    EXPECT_EQ(PlatformDepend::getCountry(), "");
    EXPECT_FALSE(SocialUtility::openLine("hi"));
    InAppPurchaseBridge::requestPurchasing("p", "s", "k", "l", "u", 3, 4);
    LocalNotification::show("x", 1, 1);
    // A request for a missing method leaves no record, not even for the two calls that return
    // nothing.
    EXPECT_TRUE(game.phone().calls().empty());
}

TEST(Bridges, OnlyPagesAndTheAppStoreAreOpened)
{
    standin::Driver game;
    EXPECT_TRUE(BrowserNativeBridge::openURL("market://details?id=x"));
    for (const char* address : {"file:///etc/passwd", "javascript:alert(1)", "intent://x", "", "httpx://a"}) {
        EXPECT_FALSE(BrowserNativeBridge::openURL(address)) << address;
    }
    // Only the market address was passed on; the refused ones stopped before the phone.
    EXPECT_EQ(game.phone().calls("onOpenURL").size(), 1u);
}

} // namespace
