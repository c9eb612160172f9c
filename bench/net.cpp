/*
 * Measures how the connection joins downloaded master tables, in time and in memory, with files it
 * writes itself and no server. It makes 50 tables of about 200,000 bytes each in a temporary
 * folder and registers them as if they had been downloaded. The memory peak is taken on the first
 * joining, before the timed rounds can raise it. Those rounds then set the joining beside merely
 * reading and parsing the same files.
 */
#include "bench.h"

#include "engine/files.h"
#include "engine/loop.h"
#include "engine/settings.h"
#include "net/connection.h"
#include "records/master_data.h"
#include "records/session.h"

#include <picojson.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace {

constexpr int kTables = 50;
constexpr int kRounds = 7;
constexpr std::size_t kBytes = 10'000'000;
constexpr double kMostMemory = 7; // times the files' size

// Rows like those of a master table: a few numbers, two texts.
std::string table(const std::string& name, std::size_t size)
{
    std::string text = "{\"" + name + "\":[";
    // The size is tested before a row is added, so the text passes it by at most one row and the
    // closing brackets.
    for (int id = 1; text.size() < size; ++id) {
        text += (id > 1 ? ",{" : "{") + std::string("\"object_id\":") + std::to_string(id) +
                R"(,"object_name":"ちいさな家)" + std::to_string(id) + R"(","object_name_en":"Small house )" +
                std::to_string(id) + R"(","category_id":3,"price":)" + std::to_string(id * 10) +
                R"(,"object_w":2,"object_h":2,"max_level":5})";
    }
    return text + "]}";
}

// Kilobytes from /proc/self/status.
double memory(const char* name)
{
    // Read word by word: the number follows its label, and the label must be given with its colon.
    // A label that isn't there gives 0.
    std::ifstream status("/proc/self/status");
    for (std::string word; status >> word;) {
        if (word == name) {
            double kilobytes = 0;
            status >> kilobytes;
            return kilobytes;
        }
    }
    return 0;
}

} // namespace

BENCH(master_tables)
{
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "brickhaven-bench-net";
    std::filesystem::create_directories(folder);
    engine::Platform platform;
    platform.writableDir = folder.string() + "/";
    platform.headless = platform.silent = true;
    engine::start(platform);
    engine::files().setSearchPaths({engine::files().writableDir()});
    mynetdata = new MyNetData;
    connection net(1);
    double size = 0;
    for (int i = 0; i < kTables; ++i) {
        const std::string name = "master_" + std::to_string(i);
        const std::string text = table(name, kBytes / kTables);
        // In thousands of bytes, to be set against the kilobytes of memory().
        size += double(text.size()) / 1000;
        engine::files().write(name + ".json", text);
        engine::settings().setInt("master_" + name, 1);
        net.master_tables.push_back({name, 1, 1});
    }

    // Writing 5 sets the process's peak, VmHWM, back to what it holds now. The stream is a
    // temporary, so it is closed and the 5 written before the next line reads anything.
    std::ofstream("/proc/self/clear_refs") << 5; // the peak counts from here
    const double before = memory("VmRSS:");
    net.get_master_table();
    const double peak = memory("VmHWM:") - before;

    std::vector<double> joining, bare;
    for (int round = 0; round < kRounds; ++round) {
        // Both the tables and the index go back to the start, so that each round joins all 50
        // again.
        master_data.clear();
        net.master_download_index = 0;
        joining.push_back(bench::milliseconds([&] { net.get_master_table(); }));
        // A joining that stopped early would pass for a fast one.
        if (master_data.size() != kTables) {
            std::abort();
        }
        master_data.clear();
        std::vector<picojson::value> parsed(kTables);
        // Reading the files is part of this time, as it is of the joining; making room for the
        // values is not.
        bare.push_back(bench::milliseconds([&] {
            for (int i = 0; i < kTables; ++i) {
                picojson::parse(parsed[i], *engine::files().read("master_" + std::to_string(i) + ".json"));
            }
        }));
    }
    bench::limit("joining 10 MB of master tables", bench::median(joining), 400);
    bench::compare("  the same", bench::median(joining), "parsing them", bench::median(bare), 1.3);
    std::printf("master tables in memory: %.1f times their size, goal %g%s\n", peak / size, kMostMemory,
                peak <= kMostMemory * size ? "" : "  MISSED");

    delete mynetdata;
    mynetdata = nullptr;
    engine::stop();
    std::filesystem::remove_all(folder);
}
