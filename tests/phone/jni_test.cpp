#include "engine/settings.h"
#include "phone/bridges.h"
#include "phone/java_entry.h"
#include "standin/desktop/driver.h"

#include <gtest/gtest.h>
#include <jni.h>

extern "C" {
jint JNI_OnLoad(JavaVM*, void*);
void Java_com_brickhaven_AppActivity_setEditImageCpp(JNIEnv*, jclass, jstring);
void Java_com_brickhaven_AppActivity_setCristalKakinCpp(JNIEnv*, jclass, jstring, jstring, jint);

// Java handles its own memory faults.
const char* __asan_default_options()
{
    // AddressSanitizer looks this function up by name as it starts, hence the C linkage.
    // handle_segv=0 leaves that signal to the VM.
    return "handle_segv=0:use_sigaltstack=0:intercept_tls_get_addr=0";
}
}

namespace {

// The game with a real Java VM as its phone.
class JniTest : public testing::Test
{
protected:
    // Once for the suite, since a process cannot create a second VM.
    static void SetUpTestSuite()
    {
        // A writable array, as optionString is a plain char*. The macro must expand to a string
        // literal to be joined on here.
        static char classPath[] = "-Djava.class.path=" BRICKHAVEN_JAVA_CLASSES;
        // Makes the VM use fewer operating system signals.
        static char fewSignals[] = "-Xrs";
        JavaVMOption options[] = {{classPath, nullptr}, {fewSignals, nullptr}};
        // The 2 must match the number of options. JNI_FALSE makes an unknown option an error
        // instead of being ignored.
        JavaVMInitArgs arguments{JNI_VERSION_1_6, 2, options, JNI_FALSE};
        ASSERT_EQ(JNI_CreateJavaVM(&machine, reinterpret_cast<void**>(&env), &arguments), JNI_OK);
        // The VM calls this itself only for libraries that Java loads, so here it is called by
        // hand.
        JNI_OnLoad(machine, nullptr);

        app = env->FindClass("com/brickhaven/AppActivity");
        auto method = [](const char* name, const char* signature, auto* function) {
            return JNINativeMethod{const_cast<char*>(name), const_cast<char*>(signature),
                                   reinterpret_cast<void*>(function)};
        };
        JNINativeMethod natives[] = {
            method("setEditImageCpp", "(Ljava/lang/String;)V",
                   Java_com_brickhaven_AppActivity_setEditImageCpp),
            method("setCristalKakinCpp", "(Ljava/lang/String;Ljava/lang/String;I)V",
                   Java_com_brickhaven_AppActivity_setCristalKakinCpp),
        };
        ASSERT_EQ(env->RegisterNatives(app, natives, 2), JNI_OK);
    }
    // Members are built before this body, so the driver already exists. Starting from a copy of
    // the current platform changes the host and keeps the rest.
    JniTest()
    {
        engine::Platform platform = engine::platform();
        platform.host = javaHost();
        engine::setPlatform(std::move(platform));
    }
    // std::get throws if the answer holds no string, so a failed call cannot pass for an empty
    // log.
    static std::string asked()
    {
        return std::get<std::string>(
            javaHost()->call("AppActivity", "takeCalls", "()Ljava/lang/String;", {}).value);
    }

    // Static, because the VM outlives the single test. env is valid only on the thread that
    // created the VM.
    static inline JavaVM* machine = nullptr;
    static inline JNIEnv* env = nullptr;
    static inline jclass app = nullptr;
    standin::Driver game;
};

TEST_F(JniTest, TextsAndNumbersArriveWhole)
{
    // The house emoji lies beyond 16 bits: four bytes in UTF-8, but a surrogate pair in Java, so
    // the bytes cannot go through JNI's modified UTF-8 functions as they are.
    TwitterBridge::openTweetDialog("町 🏠é");
    InAppPurchaseBridge::requestPurchasing("p1", "id", "key", "me", "http://x/", 3, 44);
    LocalNotification::show("寝る時間", 60, 2);
    EXPECT_EQ(asked(), "tweet 町 🏠é 4\nbuy p1 id key me http://x/ 3 44\nnotify 寝る時間 60 2");

    EXPECT_EQ(PlatformDepend::getCountry(), "JP 🇯🇵");
    EXPECT_EQ(CaptureBridge::checkDiskSize(), 4096);
    EXPECT_TRUE(SocialUtility::openLine("hello"));
    EXPECT_FALSE(SocialUtility::openLine(""));
}

TEST_F(JniTest, BrokenTextBecomesAMarkInsteadOfAFault)
{
    // Three kinds of bad UTF-8: an emoji cut before its fourth byte, an overlong form (C0 AF) and
    // an encoded surrogate (ED A0 80). The literal is split because "\x8Fb" would read the b as
    // another hex digit.
    TwitterBridge::openTweetDialog("a\xF0\x9F\x8F"
                                   "b\xC0\xAF\xED\xA0\x80");
    // The three bytes of the cut emoji become one mark, not three.
    EXPECT_NE(asked().find("a\uFFFDb"), std::string::npos);
}

TEST_F(JniTest, AJavaExceptionEndsWithItsCall)
{
    SocialUtility::openMailer("subject", "body");
    // A pending exception makes most further JNI calls illegal, so it must be cleared before the
    // bridge returns.
    EXPECT_FALSE(env->ExceptionCheck());
    // A failed lookup of a method or class throws in Java too; it has to come back as not found,
    // with nothing left pending.
    EXPECT_FALSE(javaHost()->call("AppActivity", "noSuchMethod", "()V", {}).found);
    EXPECT_FALSE(javaHost()->call("NoSuchClass", "tweet", "()V", {}).found);
    EXPECT_FALSE(env->ExceptionCheck());
    EXPECT_EQ(CaptureBridge::checkDiskSize(), 4096);
}

TEST_F(JniTest, OtherThreadsMayCallBothWays)
{
    // A new thread has no JNIEnv until it is attached to the VM. The join makes sure the call is
    // over before the log is read.
    std::thread([] { LocalNotification::cancel(5); }).join();
    EXPECT_EQ(asked(), "cancel 5");

    // No town is open: the purchase waits in the settings for the next one.
    javaHost()->call("AppActivity", "completePurchase", "(Ljava/lang/String;)V", {std::string("{💎}")});
    // Still 0 right after the Java call: the purchase is taken over in the next frame, not inside
    // the call.
    EXPECT_EQ(engine::settings().getInt("kakin_flg"), 0);
    game.frames(1);
    EXPECT_EQ(engine::settings().getInt("kakin_flg"), 1);
    EXPECT_EQ(engine::settings().getString("receipt_data"), "{💎}");
    // Only the receipt was passed in above; signature and log id are added on the Java side.
    EXPECT_EQ(engine::settings().getString("signature"), "signed 🔑");
    EXPECT_EQ(engine::settings().getInt("charge_log_id"), 77);
}

} // namespace
