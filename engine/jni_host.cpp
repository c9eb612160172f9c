/*
 * Calls static Java methods for the engine, with C++ values turned into Java ones and back. The
 * constructor looks the classes up by name and keeps global references to them; call() then finds
 * the method by name and signature, converts the arguments, calls it and reads the answer.
 * Whatever talks to Java here first makes an Environment, which lends the current thread a JNIEnv
 * and gives back on leaving what it took. The text converters at the end serve arguments and
 * answers alike.
 */
#include "engine/jni_host.h"

#include "engine/utf8.h"

#if __has_include(<jni.h>)

namespace engine {
namespace {

constexpr jint kLocalReferences = 16;

// The environment of the calling thread, which is attached to Java for as long as it is needed.
class Environment
{
public:
    // Attaches only a thread that Java does not know yet, and m_attached remembers that. When
    // attaching or the local frame fails, m_env stays null, so test the object before using it.
    explicit Environment(JavaVM* machine) : m_machine(machine)
    {
        void* env = nullptr;
        if (machine->GetEnv(&env, JNI_VERSION_1_6) != JNI_OK) {
#ifdef __ANDROID__
            // Android's jni.h declares this parameter as JNIEnv**, the desktop one as void**.
            m_attached = machine->AttachCurrentThread(reinterpret_cast<JNIEnv**>(&env), nullptr) == JNI_OK;
#else
            m_attached = machine->AttachCurrentThread(&env, nullptr) == JNI_OK;
#endif
        }
        m_env = m_attached || env ? static_cast<JNIEnv*>(env) : nullptr;
        if (m_env && m_env->PushLocalFrame(kLocalReferences) != JNI_OK) {
            m_env->ExceptionClear();
            detach();
        }
    }
    ~Environment()
    {
        if (m_env) {
            // The frame goes first, because a detached thread may no longer use its env. Popping
            // it frees all local references made in between, such as the strings of the arguments.
            m_env->PopLocalFrame(nullptr);
            detach();
        }
    }
    Environment(const Environment&) = delete;
    Environment& operator=(const Environment&) = delete;

    explicit operator bool() const
    {
        return m_env;
    }
    JNIEnv* operator->() const
    {
        return m_env;
    }
    operator JNIEnv*() const
    {
        return m_env;
    }

    // Also clears the exception, since hardly any JNI call is allowed while one is pending. A
    // second call in a row therefore gives false.
    bool failed() const
    {
        bool pending = m_env->ExceptionCheck();
        m_env->ExceptionClear();
        return pending;
    }

private:
    void detach()
    {
        // A thread that was already attached stays so: Java code may be waiting further up its
        // stack.
        if (m_attached) {
            m_machine->DetachCurrentThread();
        }
        m_env = nullptr;
    }
    JavaVM* m_machine;
    JNIEnv* m_env = nullptr;
    bool m_attached = false;
};

jvalue toValue(JNIEnv* env, const HostValue& value)
{
    // Starts as zero, so a value that is none of the three kinds below goes over as 0 or null.
    jvalue result{};
    if (const bool* flag = std::get_if<bool>(&value)) {
        result.z = *flag;
    } else if (const int* number = std::get_if<int>(&value)) {
        result.i = *number;
    } else if (const std::string* text = std::get_if<std::string>(&value)) {
        result.l = toJava(env, *text);
    }
    return result;
}

// The kind of the answer stands behind the signature's bracket.
HostValue callStatic(JNIEnv* env, jclass type, jmethodID method, std::string_view signature,
                     const jvalue* values)
{
    switch (signature[signature.find(')') + 1]) {
    case 'Z':
        return bool(env->CallStaticBooleanMethodA(type, method, values));
    case 'I':
        return int(env->CallStaticIntMethodA(type, method, values));
    case 'L':
        // An object answer is read as a string, so the signature must end in Ljava/lang/String;
        // and no other class.
        return fromJava(env, static_cast<jstring>(env->CallStaticObjectMethodA(type, method, values)));
    default:
        env->CallStaticVoidMethodA(type, method, values);
        return {};
    }
}

} // namespace

JniHost::JniHost(JavaVM* machine, const std::string& package, const std::vector<std::string>& classNames)
    : m_machine(machine)
{
    Environment env(machine);
    if (!env) {
        return;
    }
    for (const std::string& name : classNames) {
        jclass found = env->FindClass((package + '/' + name).c_str());
        if (!env.failed() && found) {
            // FindClass gives a local reference that ends with env; the global one lasts and is
            // valid on each thread. A class that isn't found is left out of the map, and call()
            // then returns an empty Answer for it.
            m_classes[name] = static_cast<jclass>(env->NewGlobalRef(found));
        }
    }
}

JniHost::~JniHost()
{
    if (Environment env(m_machine); env) {
        for (const auto& [name, type] : m_classes) {
            env->DeleteGlobalRef(type);
        }
    }
}

HostActivity::Answer JniHost::call(const std::string& className, const std::string& method,
                                   const std::string& signature, const std::vector<HostValue>& arguments)
{
    auto type = m_classes.find(className);
    if (type == m_classes.end()) {
        return {};
    }
    Environment env(m_machine);
    if (!env) {
        return {};
    }
    jmethodID id = env->GetStaticMethodID(type->second, method.c_str(), signature.c_str());
    if (env.failed() || !id) {
        return {};
    }
    std::vector<jvalue> values;
    for (const HostValue& argument : arguments) {
        values.push_back(toValue(env, argument));
    }
    HostValue value = callStatic(env, type->second, id, signature, values.data());
    // A method that threw still counts as called: the first field is true, but the value is empty.
    if (env.failed()) {
        return {true, {}};
    }
    return {true, std::move(value)};
}

std::string fromJava(JNIEnv* env, jstring text)
{
    std::string result;
    // callStatic() comes here straight from the Java call, maybe with an exception pending, and
    // then the string must not be touched.
    if (!text || env->ExceptionCheck()) {
        return result;
    }
    std::u16string units(size_t(env->GetStringLength(text)), u'\0');
    env->GetStringRegion(text, 0, jsize(units.size()), reinterpret_cast<jchar*>(units.data()));
    for (size_t i = 0; i < units.size(); ++i) {
        char32_t character = units[i];
        if (character >= 0xD800 && character < 0xE000) {
            bool pair = character < 0xDC00 && i + 1 < units.size() && units[i + 1] >> 10 == 0x37;
            // D83D DE00 gives 0x10000 + (0x3D << 10 | 0x200) = 0x1F600. Only a whole pair moves i
            // on; half a pair becomes kUnreadable.
            character = pair ? 0x10000 + ((character & 0x3FF) << 10 | (units[++i] & 0x3FF)) : kUnreadable;
        }
        appendUtf8(result, character);
    }
    return result;
}

jstring toJava(JNIEnv* env, std::string_view text)
{
    std::u16string units;
    for (size_t at = 0; at < text.size();) {
        char32_t character = readUtf8(text, at);
        if (character >= 0x10000) {
            // 0xD7C0 is 0xD800 less 0x10000 >> 10, which saves a subtraction: 0x1F600 >> 10 is
            // 0x7D and gives D83D.
            units += char16_t(0xD7C0 + (character >> 10));
            units += char16_t(0xDC00 | (character & 0x3FF));
        } else {
            units += char16_t(character);
        }
    }
    return env->NewString(reinterpret_cast<const jchar*>(units.data()), jsize(units.size()));
}

} // namespace engine

#endif
