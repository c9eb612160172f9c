/*
 * Collects named jobs and later turns them into files. The add functions only store closures in a
 * map; nothing is drawn until run, which makes the folders, sorts the jobs by size and lets one
 * thread per processor take the next from a shared counter. The closures thus run on different
 * threads in no fixed order and must own what they use and share nothing that changes. A job that
 * throws doesn't stop the others; its message is thrown once all threads are done. The table
 * readers at the end serve the add functions while they plan.
 */
#include "plan.h"

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <stdexcept>
#include <thread>

namespace art {

void Plan::picture(const std::string& name, int width, int height, Draw draw)
{
    // A name that is already taken is left alone and the new drawing is dropped without a message.
    m_jobs.try_emplace(name + ".png", Job{width, height, std::move(draw), nullptr});
}

void Plan::button(const std::string& name, int width, int height, const Draw& draw,
                  const std::string& pressedSuffix)
{
    picture(name, width, height, draw);
    // Goes through picture as well, so either of the two looks can be taken by an earlier entry of
    // that name.
    picture(name + pressedSuffix, width, height, [draw](Canvas& canvas) {
        cairo_push_group(canvas.cairo());
        {
            // The braces end the shift by one pixel before the group is popped.
            Placed lower(canvas, 0, 1);
            draw(canvas);
        }
        cairo_pattern_t* drawn = cairo_pop_group(canvas.cairo());
        cairo_set_source(canvas.cairo(), drawn);
        cairo_paint(canvas.cairo());
        // The drawing serves as its own mask, so the dark tint falls only where it has colour and
        // the clear surroundings stay clear. The popped pattern belongs to the caller and has to
        // be destroyed.
        cairo_set_source_rgba(canvas.cairo(), 0.25, 0.12, 0.2, 0.22);
        cairo_mask(canvas.cairo(), drawn);
        cairo_pattern_destroy(drawn);
    });
}

void Plan::file(const std::string& name, std::function<std::string()> make)
{
    m_jobs.try_emplace(name, Job{0, 0, nullptr, std::move(make)});
}

void Plan::run(const std::string& folder) const
{
    namespace fs = std::filesystem;
    // Pointers to the map's entries stay valid because nothing is added while run works.
    std::vector<const std::pair<const std::string, Job>*> order;
    for (const auto& entry : m_jobs) {
        order.push_back(&entry);
        fs::create_directories((fs::path(folder) / entry.first).parent_path());
    }
    // Large ones first, so that no processor ends up alone with one; files count as large.
    std::stable_sort(order.begin(), order.end(), [](const auto* a, const auto* b) {
        // 1 << 30 puts files before any picture of fewer pixels than that, about 32768 by 32768.
        // Equal sizes keep the map's order by name.
        auto size = [](const Job& job) { return job.make ? 1 << 30 : job.width * job.height; };
        return size(a->second) > size(b->second);
    });
    std::atomic<size_t> next = 0;
    std::mutex guard;
    std::string failure;
    auto work = [&] {
        // The counter is atomic, so each index goes to just one thread, and a thread stops when
        // its index is past the end.
        for (size_t i = next++; i < order.size(); i = next++) {
            const auto& [name, job] = *order[i];
            std::string target = (fs::path(folder) / name).string();
            try {
                if (job.make) {
                    std::ofstream out(target, std::ios::binary);
                    out << job.make();
                    // A stream that failed to open also ends up here, so one test covers opening
                    // and writing.
                    if (!out.flush()) {
                        throw std::runtime_error("cannot write " + target);
                    }
                } else {
                    Canvas canvas(job.width, job.height);
                    job.draw(canvas);
                    canvas.png(target);
                }
            } catch (const std::exception& error) {
                // Several jobs can fail at once, so the shared text needs the lock. It holds one
                // message, the last one written.
                std::lock_guard lock(guard);
                failure = name + ": " + error.what();
            }
        }
    };
    std::vector<std::thread> threads;
    // hardware_concurrency may return 0 when the number isn't known; one thread is then started.
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i) {
        threads.emplace_back(work);
    }
    for (std::thread& thread : threads) {
        thread.join();
    }
    if (!failure.empty()) {
        throw std::runtime_error(failure);
    }
}

picojson::array Plan::table(const std::string& name) const
{
    std::ifstream in(std::filesystem::path(m_masterFolder) / (name + ".json"));
    if (!in) {
        return {};
    }
    picojson::value root;
    std::string error = picojson::parse(root, in);
    if (!error.empty()) {
        throw std::runtime_error(name + ".json: " + error);
    }
    if (root.is<picojson::array>()) {
        return root.get<picojson::array>();
    }
    if (root.is<picojson::object>()) {
        // Looks for the rows inside an object: the first array in the order of the keys is taken,
        // so {"count": 2, "rows": [...]} gives the rows.
        for (const auto& [key, value] : root.get<picojson::object>()) {
            if (value.is<picojson::array>()) {
                return value.get<picojson::array>();
            }
        }
    }
    return {};
}

int number(const picojson::value& row, const char* column, int missing)
{
    const picojson::value& value = row.get(column);
    // Numbers may come as text: "10005" gives 10005, and text that doesn't start with a number
    // gives 0, not the missing value. A column that is absent or null gives missing.
    if (value.is<std::string>()) {
        return std::atoi(value.get<std::string>().c_str());
    }
    return value.is<double>() ? static_cast<int>(value.get<double>()) : missing;
}

std::string word(const picojson::value& row, const char* column)
{
    const picojson::value& value = row.get(column);
    // Numbers are not turned into text; anything but a string gives an empty one.
    return value.is<std::string>() ? value.get<std::string>() : std::string();
}

} // namespace art
