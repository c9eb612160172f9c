/*
 * Turns names into paths on disk and does the reading and writing behind them. A read goes through
 * fullPath, which walks the search folders in order and lets resolve try each one; the first hit
 * wins and is kept in m_found. Writing, renaming and removing skip that search and work straight
 * in the writable folder. Both sides meet in m_changes: a method that may alter an answer raises
 * it, and the next look-up then throws away the kept paths.
 */
#include "engine/files.h"

#include "engine/platform.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <iterator>
#include <unordered_map>
#include <utility>

#include <sys/stat.h>

namespace fs = std::filesystem;

namespace engine {
namespace {

constexpr std::string_view kReserved[] = {"load.zip",         "load.part",        "settings.dat",
                                          "settings.dat.new", "settings.dat.old", "settings.dat.since",
                                          "cookies.txt"};

bool isFile(const std::string& path)
{
    struct stat info;
    return stat(path.c_str(), &info) == 0 && S_ISREG(info.st_mode);
}

std::string flattened(std::string_view name)
{
    std::string flat(name);
    std::replace(flat.begin(), flat.end(), '/', '_');
    return flat;
}

// Refuses names that climb out by "..": "../x", "a/../b" and "a/.." fail, while "a..b" passes. A
// zero byte is refused because c_str() would end the path there.
bool leavesItsFolder(std::string_view name)
{
    return name.empty() || name.find('\0') != name.npos || name.front() == '/' || name == ".." ||
           name.starts_with("../") || name.find("/../") != name.npos || name.ends_with("/..");
}

// The app's own files never change, so their flattened names are listed once a folder.
const std::string* unflattened(const std::string& folder, std::string_view flat)
{
    static std::unordered_map<std::string, std::unordered_map<std::string, std::string>> folders;
    auto [entry, isNew] = folders.try_emplace(folder);
    if (isNew) {
        std::error_code error;
        fs::recursive_directory_iterator walk(folder, error);
        for (; !error && walk != fs::recursive_directory_iterator(); walk.increment(error)) {
            if (walk->is_regular_file(error)) {
                std::string path = walk->path().string();
                // Cutting off folder.size() characters leaves the relative name only because the
                // folder ends in "/". When two files flatten alike, as "a/b_c" and "a_b/c" do,
                // emplace keeps the one met first.
                entry->second.emplace(flattened(std::string_view(path).substr(folder.size())), path);
            }
        }
    }
    auto found = entry->second.find(std::string(flat));
    return found == entry->second.end() ? nullptr : &found->second;
}

std::string withSlash(std::string folder)
{
    if (!folder.empty() && folder.back() != '/') {
        folder += '/';
    }
    return folder;
}

// An empty file gives an empty string; nullopt means that it couldn't be opened or that fewer
// bytes came than its size promised.
std::optional<std::string> readPath(const std::string& path)
{
    std::FILE* file = std::fopen(path.c_str(), "rb");
    if (!file) {
        return std::nullopt;
    }
    std::string bytes;
    struct stat info;
    if (fstat(fileno(file), &info) == 0) {
        bytes.resize(size_t(info.st_size));
    }
    size_t got = std::fread(bytes.data(), 1, bytes.size(), file);
    bool failed = std::ferror(file) || got != bytes.size();
    std::fclose(file);
    if (failed) {
        return std::nullopt;
    }
    return bytes;
}

bool writePath(const std::string& path, std::string_view bytes, const char* mode)
{
    std::FILE* file = std::fopen(path.c_str(), mode);
    if (!file) {
        return false;
    }
    bool written = std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size();
    // fclose writes out what is still buffered, so a full disk may show only here. It stands first
    // so that the file is closed after a short fwrite, too.
    return (std::fclose(file) == 0) && written;
}

} // namespace

std::string Files::writableDir() const
{
    return withSlash(platform().writableDir);
}

std::vector<std::string> Files::searchPaths() const
{
    return m_paths.empty() ? std::vector{withSlash(platform().resourceDir)} : m_paths;
}

void Files::setSearchPaths(std::vector<std::string> paths)
{
    // The slash matters twice: resolve joins folder and name by plain concatenation, and it
    // compares the folder with writableDir() as text.
    for (std::string& path : paths) {
        path = withSlash(std::move(path));
    }
    m_paths = std::move(paths);
    m_passedOver.clear();
    noteChange();
}

std::string Files::resolve(std::string_view name, const std::string& folder) const
{
    const auto serves = [this](const std::string& path) {
        return isFile(path) && !m_passedOver.contains(path);
    };
    std::string exact = folder + std::string(name);
    if (serves(exact)) {
        return exact;
    }
    // In the writable folder the name has the slashes and the file may be flat. Files come and go
    // there, so the disk is asked each time. Elsewhere it is the other way round: "res_a_b.png"
    // finds "res/a/b.png" through the list.
    if (folder == writableDir()) {
        std::string flat = folder + flattened(name);
        return serves(flat) ? flat : std::string();
    }
    const std::string* own = name.find('/') == name.npos ? unflattened(folder, name) : nullptr;
    return own ? *own : std::string();
}

std::string Files::fullPath(std::string_view name) const
{
    if (leavesItsFolder(name)) {
        return {};
    }
    // Stamps the kept paths with the present change and tells whether they date from an older one.
    // Misses aren't kept: a name without a file is searched for anew each time.
    if (std::exchange(m_foundAt, m_changes) != m_changes) {
        m_found.clear();
    }
    if (const auto found = m_found.find(name); found != m_found.end()) {
        return found->second;
    }
    for (const std::string& folder : searchPaths()) {
        if (std::string path = resolve(name, folder); !path.empty()) {
            return m_found.emplace(name, std::move(path)).first->second;
        }
    }
    return {};
}

std::optional<std::string> Files::read(std::string_view name) const
{
    std::string path = fullPath(name);
    return path.empty() ? std::nullopt : readPath(path);
}

bool Files::passOver(const std::string& path) const
{
    const bool downloaded = !path.empty() && path.starts_with(writableDir());
    if (downloaded) {
        m_passedOver.insert(path);
        // The path may still stand in m_found, which is asked before resolve looks at
        // m_passedOver.
        noteChange();
    }
    return downloaded;
}

bool Files::write(std::string_view name, std::string_view bytes) const
{
    // Noted whatever comes of it: "wb" creates the file before the first byte is written, so even
    // a failed write may change what is found.
    noteChange();
    // New contents get a new chance; otherwise a file once passed over would stay unseen after its
    // replacement.
    m_passedOver.erase(writableDir() + std::string(name));
    return !leavesItsFolder(name) && writePath(writableDir() + std::string(name), bytes, "wb");
}

bool Files::append(std::string_view name, std::string_view bytes) const
{
    noteChange();
    return !leavesItsFolder(name) && writePath(writableDir() + std::string(name), bytes, "ab");
}

bool Files::remove(std::string_view name) const
{
    noteChange();
    return !leavesItsFolder(name) && std::remove((writableDir() + std::string(name)).c_str()) == 0;
}

bool Files::rename(std::string_view from, std::string_view to) const
{
    noteChange();
    const std::string target = writableDir() + std::string(to);
    m_passedOver.erase(target);
    return !leavesItsFolder(from) && !leavesItsFolder(to) &&
           std::rename((writableDir() + std::string(from)).c_str(), target.c_str()) == 0;
}

std::vector<std::string> Files::list() const
{
    std::vector<std::string> names;
    std::error_code error;
    fs::directory_iterator walk(writableDir(), error);
    // Folders are listed, too, but not what is in them. The walk has no set order, hence the sort
    // below.
    for (; !error && walk != fs::directory_iterator(); walk.increment(error)) {
        names.push_back(walk->path().filename().string());
    }
    std::sort(names.begin(), names.end());
    return names;
}

bool Files::isReserved(std::string_view name)
{
    return std::find(std::begin(kReserved), std::end(kReserved), name) != std::end(kReserved);
}

Files& files()
{
    static Files files;
    return files;
}

} // namespace engine
