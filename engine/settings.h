#pragma once

#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

// Key-value store in one private file. A value reads back at once; flush() makes it survive the process.
// Reading another type converts where that makes sense, else gives the default.
class Settings
{
public:
    int getInt(std::string_view key, int otherwise = 0) const;
    double getDouble(std::string_view key, double otherwise = 0) const;
    bool getBool(std::string_view key, bool otherwise = false) const;
    std::string getString(std::string_view key, std::string_view otherwise = {}) const;
    std::string getData(std::string_view key, std::string_view otherwise = {}) const;

    void setInt(std::string_view key, int value);
    void setDouble(std::string_view key, double value);
    void setBool(std::string_view key, bool value);
    void setString(std::string_view key, std::string_view value);
    void setData(std::string_view key, std::string_view bytes);
    void remove(std::string_view key);
    bool has(std::string_view key) const;

    bool flush(); // a half-written file never replaces a good one, which stays beside the new one
    // This value alone, and without waiting for the disk: survives a killed process, not a power cut.
    bool keep(std::string_view key);

    void open(const std::string& path);
    static constexpr const char* kLost = "lost"; // set when there was a file, but neither copy can be read

private:
    struct Data
    {
        std::string bytes;
    };
    using Value = std::variant<int, double, bool, std::string, Data>;
    bool read(const std::string& path); // false: not all of it
    bool readRecords(std::string_view records);
    std::string recordOf(std::string_view key) const;
    const Value* find(std::string_view key) const;
    std::map<std::string, Value, std::less<>> m_values;
    std::string m_path;
};

Settings& settings();

} // namespace engine
