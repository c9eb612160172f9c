#include "standin/desktop/commands.h"
#include "standin/desktop/first_start.h"

#include <deque>
#include <iostream>
#include <map>
#include <mutex>
#include <optional>
#include <thread>

namespace {

constexpr const char* kUsage =
    R"(Options:
  --headless       no window; time moves by commands only
  --size 800x480   window size
  --lang ja|en     language (the system's; ja with --headless)
  --date DATE      where the game's clock starts, in Japan (today, years ago; "2016-12-01 12:00:00" with --headless)
  --seed N         random seed (1)
  --data DIR       where the game keeps its files (data; with --headless a new folder each time); another
                   folder is another player
  --config URL     configuration address (default: a stand-in server of its own)
  --town KIND      town that this server gives a new player: new, small, full (new; small with --headless)
Commands, one a line on standard input, each answered with "ok …" or "error …":
  town (logs in and goes there)
  frames N | settle [SECONDS] | wait SECONDS | background | foreground
  tap NAME | tap X Y | hold NAME FRAMES | drag X1 Y1 X2 Y2 FRAMES | touch down|move|up ID X Y
  key back | type TEXT | text NAME | tree [NAME] | shot FILE.png
  host … | server … (each tells its usage) | quit
A NAME may be a path ("window/btn_close"), a tag ("#12") and the nth match ("row[3]").
)";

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
    fill(options.dataDir, "data");
    fill(options.lang, standin::systemLanguage());
    fill(options.town, "new");
    if (options.date.empty()) {
        options.date = standin::gameDate(options.dataDir);
    }
}

bool readOptions(int count, char** words, standin::DriverOptions& options)
{
    options.headless = false;
    options.diagnostics = options.everyMonth = true;
    options.lang = options.date = options.town = "";
    std::map<std::string, std::string*> texts = {
        {"--lang", &options.lang}, {"--date", &options.date},        {"--data", &options.dataDir},
        {"--town", &options.town}, {"--config", &options.configUrl},
    };
    for (int i = 1; i < count; ++i) {
        std::string option = words[i];
        if (option == "--headless") {
            options.headless = true;
            continue;
        }
        if (++i == count) {
            return false;
        }
        if (auto text = texts.find(option); text != texts.end()) {
            *text->second = words[i];
        } else if (option == "--seed") {
            options.seed = std::atoll(words[i]);
        } else if (option != "--size" ||
                   std::sscanf(words[i], "%dx%d", &options.width, &options.height) != 2 ||
                   options.width < 1 || options.height < 1) {
            return false;
        }
    }
    chooseTheRest(options);
    return true;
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
    standin::DriverOptions options;
    if (!readOptions(count, words, options)) {
        std::cerr << kUsage;
        return 2;
    }
    standin::Driver driver(options);
    if (options.headless) {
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
