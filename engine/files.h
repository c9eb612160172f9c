#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Finding, reading and writing files. One resolver serves every read: downloaded files win over the
// app's own, also when a pack stored them flattened ("res_a_b.png" for "res/a/b.png").
class Files
{
public:
    std::string writableDir() const; // ends in "/"
    std::vector<std::string> searchPaths() const;
    void setSearchPaths(std::vector<std::string> paths);

    std::string fullPath(std::string_view name) const; // empty when there is none
    bool exists(std::string_view name) const { return !fullPath(name).empty(); }
    std::optional<std::string> read(std::string_view name) const;
    // A downloaded file that turned out damaged: until the next start the app's own is found instead.
    // False when the file is the app's own.
    bool passOver(const std::string& path) const;

    // In the writable directory, by plain name.
    bool write(std::string_view name, std::string_view bytes) const;
    bool append(std::string_view name, std::string_view bytes) const;
    bool remove(std::string_view name) const;
    bool rename(std::string_view from, std::string_view to) const; // takes the place of a file there
    std::vector<std::string> list() const;
    // Rises whenever a look-up may have a new answer: what was found before holds until then.
    unsigned changes() const { return m_changes; }
    void noteChange() const { ++m_changes; } // for files written past this class
    // True for what the library writes itself (settings, cookies, "load.zip"): no pack entry may take such a
    // name.
    static bool isReserved(std::string_view name);

private:
    std::string resolve(std::string_view name, const std::string& folder) const;
    mutable unsigned m_changes = 0;
    // Each text asks for its font: names that were found, as of this change.
    mutable std::map<std::string, std::string, std::less<>> m_found;
    mutable unsigned m_foundAt = 0;
    mutable std::set<std::string> m_passedOver;
    std::vector<std::string> m_paths; // empty = the app's resources alone
};

Files& files();

} // namespace engine
