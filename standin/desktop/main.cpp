/*
 * Starts the game on a desktop and lets lines of standard input steer it. The words of the command
 * line are checked first, then the data folder is locked, and only then is the driver made, so a
 * refused start never gets that far. Without a window the loop waits for each line and ends with
 * the input. With one, a thread queues the lines and the loop takes at most one before each pass
 * of the game. Both ways hand the line to answer(), which writes the result to standard output.
 */
#include "folders.h"
#include "standin/desktop/commands.h"
#include "standin/desktop/first_start.h"

#include <fcntl.h>
#include <sys/file.h>

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <deque>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iomanip>
#include <iostream>
#include <map>
#include <mutex>
#include <optional>
#include <sstream>
#include <thread>

namespace {

// Empty means that nobody asked, which is why readOptions clears the options before it reads the
// words.
void fill(std::string& option, const std::string& otherwise)
{
    option = option.empty() ? otherwise : option;
}

// What nobody has asked for: runs without a window are all alike.
void chooseTheRest(standin::DriverOptions& options)
{
    const standin::DriverOptions alike;
    if (options.headless) {
        fill(options.lang, alike.lang);
        fill(options.date, alike.date);
        fill(options.town, alike.town);
        return;
    }
    // The folder comes before the date, because gameDate() below is given dataDir.
    fill(options.dataDir, BRICKHAVEN_SOURCE "/data");
    fill(options.lang, standin::systemLanguage());
    fill(options.town, "new");
    if (options.date.empty()) {
        options.date = standin::gameDate(options.dataDir);
    }
}

// What follows an option's name: `takes` is the wording for a refusal, `take` stores the value and
// says whether it will do.
struct Option
{
    std::string takes;
    std::function<bool(const std::string& value)> take; // false: it is none
};

Option any(const std::string& takes, std::string& option)
{
    return {takes, [&option](const std::string& value) {
                option = value;
                return true;
            }};
}

Option oneOf(std::vector<std::string> values, std::string& option)
{
    std::string takes;
    for (const std::string& value : values) {
        takes += (takes.empty() ? "" : " or ") + value;
    }
    return {takes, [values, &option](const std::string& value) {
                // Stores before it compares, so a wrong value stays in the option; readOptions
                // then returns a refusal and main stops.
                return std::ranges::find(values, option = value) != values.end();
            }};
}

bool isDate(const std::string& value)
{
    std::tm date{};
    std::istringstream text(value);
    // The peek turns down anything left over, as in "2016-12-01 12:00:00x".
    return text >> std::get_time(&date, "%Y-%m-%d %H:%M:%S") && text.peek() == EOF;
}

// Returns why the words can't be taken; nothing when they can.
std::string readOptions(int count, char** words, standin::DriverOptions& options)
{
    options.headless = false;
    options.diagnostics = options.everyMonth = true;
    options.lang = options.date = options.town = "";
    // The entries hold references into `options`, so the table must not outlive this call.
    const std::map<std::string, Option> known = {
        {"--lang", oneOf({"ja", "en"}, options.lang)},
        {"--town", oneOf({"new", "small", "full"}, options.town)},
        {"--data", any("a folder", options.dataDir)},
        {"--config", any("an address", options.configUrl)},
        {"--date",
         {"a date such as \"2016-12-01 12:00:00\"",
          [&](const std::string& value) { return isDate(options.date = value); }}},
        {"--seed",
         {"a number",
          [&](const std::string& value) {
              const char* end = value.data() + value.size();
              // Both checks are needed: "12x" stops short of the end, while a number too big for
              // the seed is read to its end but sets ec.
              const auto read = std::from_chars(value.data(), end, options.seed);
              return read.ptr == end && read.ec == std::errc();
          }}},
        {"--size",
         {"a size such as 800x480",
          [&](const std::string& value) {
              char more;
              // The %c catches what follows the height: "800x480" fills two fields, "800x480p"
              // fills three and is refused.
              return std::sscanf(value.c_str(), "%dx%d%c", &options.width, &options.height, &more) == 2 &&
                     options.width > 0 && options.height > 0;
          }}},
    };
    for (int i = 1; i < count; ++i) {
        const std::string name = words[i];
        if (name == "--headless") {
            options.headless = true;
            continue;
        }
        const auto option = known.find(name);
        if (option == known.end()) {
            return "There is no option " + name + "; --help lists them.";
        }
        // Steps over the value as well. An option that ends the line gets an empty value and is
        // refused below.
        const std::string value = ++i < count ? words[i] : "";
        if (value.empty() || !option->second.take(value)) {
            return name + " takes " + option->second.takes + (value.empty() ? "." : ", not " + value + ".");
        }
    }
    // Waits for the last word, since --headless may stand anywhere and decides what is filled in.
    chooseTheRest(options);
    return {};
}

// Two games in one folder would write over each other's town. It is this one's until the program ends.
bool takeFolder(const std::string& folder)
{
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    // The lock lasts as long as this descriptor is open, so it must not be closed here. O_CLOEXEC
    // keeps programs started from this one from inheriting it.
    const int held = open(folder.c_str(), O_RDONLY | O_CLOEXEC);
    return flock(held, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; // some disks know no locks
}

// Returns false when the line ends the program.
bool answer(standin::Driver& driver, const std::string& line)
{
    if (line == "quit") {
        std::cout << "ok" << std::endl;
        return false;
    }
    if (!line.empty()) {
        standin::Answer result = standin::runCommand(driver, line, std::cout);
        // endl flushes, so whoever reads the other end of a pipe gets the answer at once.
        std::cout << result << std::endl;
    }
    return true;
}

// Lines of standard input, read beside the game so that its window never waits for them.
class Lines
{
public:
    Lines()
    {
        // getline may block for good, so the thread can't be joined. It holds its own share of the
        // state, which may thus outlive this object.
        std::thread([state = m_state] {
            for (std::string line; std::getline(std::cin, line);) {
                std::lock_guard guard(state->lock);
                state->lines.push_back(line);
            }
        }).detach();
    }
    std::optional<std::string> next()
    {
        std::lock_guard guard(m_state->lock);
        if (m_state->lines.empty()) {
            return {};
        }
        std::string line = std::move(m_state->lines.front());
        m_state->lines.pop_front();
        return line;
    }

private:
    struct State
    {
        std::mutex lock;
        std::deque<std::string> lines;
    };
    std::shared_ptr<State> m_state = std::make_shared<State>();
};

} // namespace

int main(int count, char** words)
{
    // Looked for among all words, even where a value belongs, and before any of them can be
    // refused.
    if (std::find(words, words + count, std::string("--help")) != words + count) {
        std::cout << std::ifstream(BRICKHAVEN_SOURCE "/standin/desktop/help.txt").rdbuf();
        return 0;
    }
    standin::DriverOptions options;
    if (const std::string refusal = readOptions(count, words, options); !refusal.empty()) {
        std::cerr << refusal << '\n';
        return 2;
    }
    if (!options.dataDir.empty() && !takeFolder(options.dataDir)) {
        std::cerr << "The town in " << options.dataDir << " is being played already.\n";
        return 2;
    }
    standin::Driver driver(options);
    if (options.headless) {
        // The condition does all the work: the end of input or a "quit" ends the loop.
        for (std::string line; std::getline(std::cin, line) && answer(driver, line);) {
        }
        return 0;
    }
    Lines lines;
    while (driver.running()) {
        std::optional<std::string> line = lines.next();
        if (line && !answer(driver, *line)) {
            break;
        }
        driver.pass();
    }
}
