/*
 * Connects Java and the library: loading the library creates the host that javaHost() hands out,
 * and two exported functions pass Java's results to the bridge callbacks. Without jni.h none of
 * that is built and the host stays null.
 */
#include "phone/java_entry.h"

#include "engine/jni_host.h"
#include "phone/bridges.h"

// What Java calls by name.

namespace {

std::shared_ptr<engine::HostActivity> host;

} // namespace

std::shared_ptr<engine::HostActivity> javaHost()
{
    return host;
}

#if __has_include(<jni.h>)

extern "C" {

JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* machine, void*)
{
    host = std::make_shared<engine::JniHost>(machine, "com/brickhaven",
                                             std::vector<std::string>{"AppActivity", "IabHelper"});
    return JNI_VERSION_1_6;
}

// Java finds this by its exported name, made of package, class and method; renaming any part
// breaks the link.
JNIEXPORT void JNICALL Java_com_brickhaven_AppActivity_setEditImageCpp(JNIEnv* env, jclass, jstring base64)
{
    // The Java string is turned into a C++ one before it leaves this call.
    setEditImageCpp(engine::fromJava(env, base64));
}

JNIEXPORT void JNICALL Java_com_brickhaven_AppActivity_setCristalKakinCpp(JNIEnv* env, jclass,
                                                                          jstring signedData,
                                                                          jstring signature, jint chargeLogId)
{
    setCristalKakinCpp(engine::fromJava(env, signedData), engine::fromJava(env, signature), chargeLogId);
}
}

#endif
