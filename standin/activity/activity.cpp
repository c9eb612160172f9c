#include "standin/activity/activity.h"

#include <utility>

namespace standin {
namespace {

constexpr int kFreeMegabytes = 4096;

std::string shown(const engine::HostValue& value)
{
    if (const bool* flag = std::get_if<bool>(&value)) {
        return *flag ? "true" : "false";
    }
    if (const int* number = std::get_if<int>(&value)) {
        return std::to_string(*number);
    }
    if (const std::string* text = std::get_if<std::string>(&value)) {
        return '"' + *text + '"';
    }
    return "nothing";
}

} // namespace

std::string Activity::Call::text() const
{
    std::string line = className + '.' + method + '(';
    for (const engine::HostValue& argument : arguments) {
        line += (&argument == arguments.data() ? "" : ", ") + shown(argument);
    }
    return line + ')';
}

Activity::Activity()
{
    const std::string app = "AppActivity", store = "IabHelper", text = "Ljava/lang/String;";
    m_methods = {
        {"onOpenURL", {app, "(" + text + ")V", {}}},
        {"onsaveScreenCapture", {app, "(" + text + ")V", {}}},
        {"ongetDiskSpace", {app, "()I", kFreeMegabytes}},
        {"requestPurchasing", {app, "(" + text + text + text + text + text + "II)V", {}}},
        {"startPerchase", {app, "(I)Z", true}},
        {"showLocalNotification", {app, "(" + text + "II)V", {}}},
        {"cancelLocalNotification", {app, "(I)V", {}}},
        {"onopenPhotoLibrary", {app, "()V", {}}},
        {"tweet", {app, "(" + text + ")V", {}}},
        {"getCurrentCountry", {app, "()" + text, std::string("JP")}},
        {"openMailer", {app, "(" + text + text + ")V", {}}},
        {"openLine", {app, "(" + text + ")Z", true}},
        {"getResultFlag", {store, "()Z", false}},
        {"getReceipt", {store, "()Z", false}},
        {"getSignature", {store, "()Z", false}},
    };
}

void Activity::answer(const std::string& method, engine::HostValue value)
{
    m_methods.at(method).value = std::move(value);
}

void Activity::setMissing(const std::string& method, bool missing)
{
    m_methods.at(method).missing = missing;
}

bool Activity::knows(const std::string& method) const
{
    return m_methods.contains(method);
}

std::vector<Activity::Call> Activity::calls(const std::string& method) const
{
    std::vector<Call> found;
    for (const Call& call : m_calls) {
        if (method.empty() || call.method == method) {
            found.push_back(call);
        }
    }
    return found;
}

void Activity::clearCalls()
{
    m_calls.clear();
}

// As Java does, it finds a method only under its class and with its exact signature.
engine::HostActivity::Answer Activity::call(const std::string& className, const std::string& method,
                                            const std::string& signature,
                                            const std::vector<engine::HostValue>& arguments)
{
    auto known = m_methods.find(method);
    if (known == m_methods.end() || known->second.missing || known->second.className != className ||
        known->second.signature != signature) {
        return {};
    }
    m_calls.push_back({className, method, signature, arguments});
    if (method == "requestPurchasing") {
        store.request(std::get<std::string>(arguments.front()), std::get<int>(arguments.back()));
    } else if (method == "startPerchase") {
        store.start(std::get<int>(arguments.front()));
    }
    return {true, known->second.value};
}

} // namespace standin
