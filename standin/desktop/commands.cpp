/*
 * Turns one line of text into one call on a Driver. runCommand takes the first word, finds its
 * handler in kCommands and passes on the rest of the line as a Words, which the handler reads from
 * left to right. A handler that checks its arguments reads them first and asks Words::wrong()
 * once, so a bad line gets a usage answer and leaves the driver alone. Longer results are written
 * to the stream, while the returned Answer says how the command went.
 */
#include "standin/desktop/commands.h"

#include "engine/base64.h"
#include "phone/bridges.h"
#include "standin/desktop/node_paths.h"
#include "standin/desktop/way_in.h"

#include <fstream>
#include <iomanip>
#include <iterator>
#include <map>
#include <sstream>

namespace standin {
namespace {

// What is left of a command line; a value that is missing or of another kind makes the line wrong.
class Words
{
public:
    explicit Words(const std::string& line) : m_in(line) {}

    // std::quoted takes a bare word up to the next space, or a text in double quotes with its
    // spaces: "my node" in quotes is one word. At the end of the line the result is empty and the
    // line counts as wrong.
    std::string word()
    {
        std::string text;
        if (!(m_in >> std::quoted(text))) {
            m_wrong = true;
        }
        return text;
    }
    // Reads as far as the number goes. For an int, "1.5" gives 1 and leaves ".5", which wrong()
    // then finds as something left over.
    template <class T> T number()
    {
        T value{};
        if (!(m_in >> value)) {
            m_wrong = true;
        }
        return value;
    }
    // The default stands in only when nothing is left; a word that isn't a number still makes the
    // line wrong.
    template <class T> T number(T otherwise) { return more() ? number<T>() : otherwise; }
    // Takes the text as it stands, quotes included, and doesn't mark the line wrong when nothing
    // is left.
    std::string rest()
    {
        std::string text;
        std::getline(m_in >> std::ws, text);
        return text;
    }
    bool more() { return (m_in >> std::ws).peek() != EOF; }
    // Both halves are needed: after a failed read the stream yields nothing more, so more() is
    // false and only m_wrong remembers the failure. more() alone catches surplus words.
    bool wrong() { return m_wrong || more(); }

private:
    std::istringstream m_in;
    bool m_wrong = false;
};

Answer wrongLine(const char* usage)
{
    return Answer::error(std::string("usage: ") + usage);
}

// "\n" in a command stands for a line break.
std::string withBreaks(std::string text)
{
    // The ++at steps over the line break just put in, so the search goes on behind it.
    for (size_t at = 0; (at = text.find("\\n", at)) != text.npos; ++at) {
        text.replace(at, 2, "\n");
    }
    return text;
}

// Picks the kind of value by its look: exactly "true" or "false" is a bool, a text that reads as
// an int to its very end is a number, anything else stays text. So "12" is a number, while "12a",
// "1.5" and a number too large for an int are texts.
engine::HostValue hostValue(const std::string& text)
{
    if (text == "true" || text == "false") {
        return text == "true";
    }
    int number = 0;
    std::istringstream in(text);
    return in >> number && in.eof() ? engine::HostValue(number) : engine::HostValue(text);
}

Answer host(Driver& driver, Words words, std::ostream& out)
{
    Activity& phone = driver.phone();
    std::string what = words.word();
    if (what == "calls") {
        for (const Activity::Call& call : phone.calls()) {
            out << oneLine(call.text()) << '\n';
        }
        // Cleared once printed, so the next "host calls" shows only what came after this one.
        phone.clearCalls();
        return {};
    }
    if (what == "picture") {
        // The path is the rest of the line, so spaces in it need no quotes.
        std::string path = words.rest();
        std::ifstream file(path, std::ios::binary);
        if (!file) {
            return Answer::error("can't read " + path);
        }
        setEditImageCpp(engine::base64Encode(std::string(std::istreambuf_iterator<char>(file), {})));
        return {};
    }
    static const std::map<std::string, Store::Player> kStore = {
        {"pay", Store::Pays}, {"cancel", Store::Cancels}, {"later", Store::PaysLater}};
    // A word is taken from the line only for "store"; for other commands the lookup gets an empty
    // key, which isn't in the map. An unknown choice after "store" falls through to the usage line
    // at the end.
    if (auto player = kStore.find(what == "store" ? words.word() : ""); player != kStore.end()) {
        phone.store.setPlayer(player->second);
        return {};
    }
    if (what == "purchase") {
        // The two declarators run in order, so the first word is the data and the second the
        // signature.
        std::string data = words.word(), signature = words.word();
        int chargeLogId = words.number<int>();
        if (words.wrong()) {
            return wrongLine("host purchase DATA SIGNATURE CHARGE_LOG_ID");
        }
        setCristalKakinCpp(data, signature, chargeLogId);
        return {};
    }
    std::string method = words.word();
    if ((what != "answer" && what != "missing") || !phone.knows(method)) {
        return wrongLine("host calls | answer METHOD VALUE | missing METHOD | picture PATH | "
                         "store pay|cancel|later | purchase DATA SIGNATURE CHARGE_LOG_ID");
    }
    // "answer" also takes back an earlier "missing" for the same method, before the new value is
    // set.
    phone.setMissing(method, what == "missing");
    if (what == "answer") {
        phone.answer(method, hostValue(words.rest()));
    }
    return {};
}

Answer server(Driver& driver, Words words, std::ostream& out)
{
    static const std::map<std::string, GameServer::Service> kServices = {
        {"open", GameServer::Service::Open},
        {"maintenance", GameServer::Service::Maintenance},
        {"old", GameServer::Service::TooOld},
    };
    static const std::map<std::string, Fault::Kind> kFaults = {
        {"lose", Fault::LoseRequest}, {"drop", Fault::LoseReply}, {"error", Fault::ErrorCode},
        {"garbage", Fault::Garbage},  {"cut", Fault::CutBody},    {"empty", Fault::EmptyBody},
        {"hangup", Fault::DropReply},
    };
    GameServer* server = driver.server();
    if (!server) {
        return Answer::error("there is no stand-in server");
    }
    std::string what = words.word();
    if (what == "on") {
        return server->start() ? Answer{} : Answer::error("the server can't start");
    }
    if (what == "off") {
        server->stop();
        return {};
    }
    if (what == "log") {
        for (const Received& request : server->received()) {
            out << request.api << (request.repeated ? " (again)" : "") << '\n';
        }
        for (const std::string& violation : server->violations()) {
            out << "violation: " << oneLine(violation) << '\n';
        }
        server->clearReceived();
        return {};
    }
    if (auto service = kServices.find(what); service != kServices.end()) {
        server->setService(service->second);
        return {};
    }
    if (what == "set") {
        std::string member = words.word();
        auto value = words.number<int64_t>();
        // The wrong() test comes first, so a bad line never changes the player. A member that the
        // server turns down gets the usage line as well.
        return !words.wrong() && server->setPlayerNumber(member, value)
                   ? Answer{}
                   : wrongLine("server set MEMBER NUMBER");
    }
    // A missing API becomes an empty string without marking the line wrong. "delay" still fails
    // then, because its number is missing too.
    std::string api = words.more() ? words.word() : std::string();
    if (what == "delay") {
        auto seconds = words.number<double>();
        return words.wrong() ? wrongLine("server delay API SECONDS") : driver.delayAnswer(api, seconds);
    }
    auto fault = kFaults.find(what);
    // Read for each kind of fault, with 0 when it is left out: "error login 5" gives 5, "lose
    // login" gives 0.
    int code = words.number<int>(0);
    // Words that matched nothing above also end here, so this usage line covers the whole command.
    if (fault == kFaults.end() || words.wrong()) {
        return wrongLine(
            "server on | off | open | maintenance | old | log | set MEMBER NUMBER | "
            "delay API SECONDS | error API CODE | lose API | drop API | garbage API | cut API | empty API | "
            "hangup API");
    }
    server->failNext(api, {fault->second, code});
    return {};
}

// The whole word has to read as a number: "12.5" is a place, "12a" is not.
bool isPlace(const std::string& word)
{
    std::istringstream in(word);
    float number = 0;
    return in >> number && in.eof();
}

// "tap 100 200" is a point, but "tap 100" is a node named 100, since a single number has no
// partner. A name followed by a further word is refused.
Answer tap(Driver& driver, Words words, std::ostream&)
{
    std::string first = words.word();
    if (isPlace(first) && words.more()) {
        auto y = words.number<float>();
        return words.wrong() ? wrongLine("tap NAME | tap X Y") : driver.tap(std::stof(first), y);
    }
    return words.wrong() ? wrongLine("tap NAME | tap X Y") : driver.tap(first);
}

Answer drag(Driver& driver, Words words, std::ostream&)
{
    auto x1 = words.number<float>(), y1 = words.number<float>();
    auto x2 = words.number<float>(), y2 = words.number<float>();
    // Without a frame count the drag takes 10 frames.
    int frames = words.number<int>(10);
    return words.wrong() ? wrongLine("drag X1 Y1 X2 Y2 FRAMES") : driver.drag(x1, y1, x2, y2, frames);
}

Answer touch(Driver& driver, Words words, std::ostream&)
{
    static const std::map<std::string, engine::TouchPhase> kPhases = {
        {"down", engine::TouchPhase::Began},
        {"move", engine::TouchPhase::Moved},
        {"up", engine::TouchPhase::Ended},
    };
    auto phase = kPhases.find(words.word());
    int id = words.number<int>();
    auto x = words.number<float>(), y = words.number<float>();
    // An unknown phase has to be caught before phase->second is read, because end() points at no
    // entry.
    return words.wrong() || phase == kPhases.end() ? wrongLine("touch down|move|up ID X Y")
                                                   : driver.touch(phase->second, id, x, y);
}

Answer hold(Driver& driver, Words words, std::ostream&)
{
    std::string path = words.word();
    int frames = words.number<int>();
    return words.wrong() ? wrongLine("hold NAME FRAMES") : driver.hold(path, frames);
}

// Makes a handler out of a Driver method with one number; the method is a template argument, so
// each use is a plain function that fits Command. Surplus words are refused like a missing number.
template <class T, Answer (Driver::*kCall)(T)> Answer withNumber(Driver& driver, Words words, std::ostream&)
{
    T value = words.number<T>();
    return words.wrong() ? Answer::error("a number is missing") : (driver.*kCall)(value);
}

// The same for methods without arguments. It ignores the rest of the line.
template <Answer (Driver::*kCall)()> Answer alone(Driver& driver, Words, std::ostream&)
{
    return (driver.*kCall)();
}

using Command = Answer (*)(Driver&, Words, std::ostream&);

// Every entry must convert to the plain function pointer Command, so the lambdas can't capture
// anything. "type" and "shot" take the rest of the line unquoted, while "key", "text" and "tree"
// read one word, which needs quotes if it has spaces.
const std::map<std::string, Command> kCommands = {
    {"frames", withNumber<int, &Driver::frames>},
    {"wait", withNumber<double, &Driver::wait>},
    {"settle", [](Driver& d, Words w, std::ostream&) { return d.settle(w.number<double>(60)); }},
    {"background", alone<&Driver::background>},
    {"foreground", alone<&Driver::foreground>},
    {"tap", tap},
    {"hold", hold},
    {"drag", drag},
    {"touch", touch},
    {"key", [](Driver& d, Words w, std::ostream&) { return d.key(w.word()); }},
    {"type", [](Driver& d, Words w, std::ostream&) { return d.type(withBreaks(w.rest())); }},
    {"text", [](Driver& d, Words w, std::ostream&) { return d.text(w.word()); }},
    {"tree", [](Driver& d, Words w, std::ostream& out) { return d.tree(out, w.more() ? w.word() : ""); }},
    {"shot", [](Driver& d, Words w, std::ostream&) { return d.shot(w.rest()); }},
    {"town", [](Driver& d, Words, std::ostream&) { return enterTown(d); }},
    {"host", host},
    {"server", server},
};

} // namespace

Answer runCommand(Driver& driver, const std::string& line, std::ostream& out)
{
    Words words(line);
    // An empty line gives an empty word, which is no command, so it is answered with the list of
    // names.
    auto command = kCommands.find(words.word());
    if (command == kCommands.end()) {
        std::string names;
        for (const auto& [name, unused] : kCommands) {
            names += ' ' + name;
        }
        // "quit" is added by hand because kCommands has no entry for it; passed in here, it gets
        // this same answer.
        return Answer::error("commands:" + names + " quit");
    }
    // Moved because the string stream inside Words can't be copied. The handler goes on reading
    // right after the command's name.
    return command->second(driver, std::move(words), out);
}

} // namespace standin
