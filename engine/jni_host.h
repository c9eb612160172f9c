#pragma once

#if __has_include(<jni.h>)

#include "engine/host.h"

#include <jni.h>

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Static Java methods of the app around the library. Made while the library is loaded: only then are the
// app's classes found. May be used on any thread.
class JniHost : public HostActivity
{
public:
    JniHost(JavaVM* machine, const std::string& package, const std::vector<std::string>& classNames);
    ~JniHost() override;

    Answer call(const std::string& className, const std::string& method, const std::string& signature,
                const std::vector<HostValue>& arguments) override;

private:
    JavaVM* m_machine;
    std::map<std::string, jclass> m_classes;
};

// Java's own form of UTF-8 can't carry emoji, so texts cross as UTF-16. Null is the empty text.
std::string fromJava(JNIEnv* env, jstring text);
jstring toJava(JNIEnv* env, std::string_view text);

} // namespace engine

#endif
