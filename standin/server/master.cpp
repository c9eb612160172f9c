/*
 * Reads a folder of JSON tables and keeps them in two forms: as text to hand out in numbered
 * parts, and as rows to look up. load() comes before everything else; it parses each file, gathers
 * the tables in m_data, then sets up row pointers into it and the object and grade indexes.
 * Because a Row merely points into m_data, it must not be used after the next load(). A lookup
 * that finds nothing returns an empty Row, a null pointer or an empty list.
 */
#include "standin/server/master.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>
#include <zlib.h>

namespace standin {

namespace {

constexpr size_t kPartBytes = 48 * 1024;
constexpr int kMaxParts = 127; // the client keeps the count in a signed byte

// The checksum is brought into 1 to 1,000,000,000, which fits an int and is never 0. Equal content
// gives an equal version.
int versionOf(const std::string& content)
{
    auto sum = crc32(0, reinterpret_cast<const Bytef*>(content.data()), static_cast<uInt>(content.size()));
    return static_cast<int>(sum % 1'000'000'000) + 1;
}

} // namespace

int Row::number(const char* column) const
{
    if (!m_members) {
        return 0;
    }
    auto it = m_members->find(column);
    if (it == m_members->end()) {
        return 0;
    }
    // Fractions are cut off. A text is read up to its first character that is no digit, so "12a"
    // gives 12 and "a" gives 0.
    if (it->second.is<double>()) {
        return static_cast<int>(it->second.get<double>());
    }
    return it->second.is<std::string>() ? std::atoi(it->second.get<std::string>().c_str()) : 0;
}

std::string Row::text(const char* column) const
{
    if (!m_members) {
        return {};
    }
    auto it = m_members->find(column);
    return it != m_members->end() && it->second.is<std::string>() ? it->second.get<std::string>() : "";
}

// Expects an array; a single number in the column gives an empty list, and an element that is no
// number becomes 0.
std::vector<int> Row::numbers(const char* column) const
{
    std::vector<int> values;
    if (m_members) {
        if (auto it = m_members->find(column); it != m_members->end()) {
            fromJson(it->second, values);
        }
    }
    return values;
}

std::string Master::File::part(int number) const
{
    if (number < 1 || number > parts) {
        return {};
    }
    // Rounded up so that the parts cover the whole content: 100 bytes in 3 parts are 34, 34 and
    // 32.
    size_t size = (content.size() + static_cast<size_t>(parts) - 1) / static_cast<size_t>(parts);
    // The start is held within the content because substr() throws beyond its end.
    return content.substr(std::min(content.size(), size * static_cast<size_t>(number - 1)), size);
}

void Master::load(const std::string& folder, std::optional<Months> months)
{
    *this = {};
    std::error_code error;
    std::vector<std::filesystem::path> paths;
    for (const auto& entry : std::filesystem::directory_iterator(folder, error)) {
        if (entry.path().extension() == ".json") {
            paths.push_back(entry.path());
        }
    }
    // A folder is listed in no fixed order. Sorting keeps the overall version the same from run to
    // run and decides which file wins when two hold a table of the same name: the later one.
    std::sort(paths.begin(), paths.end());
    std::string versions;
    for (const auto& path : paths) {
        std::ifstream in(path, std::ios::binary);
        std::stringstream text;
        text << in.rdbuf();
        File file{path.stem().string(), text.str()};
        // The client joins the files by their first and last byte.
        file.content.erase(file.content.find_last_not_of(" \t\r\n") + 1);
        Json json;
        std::string problem = picojson::parse(json, file.content);
        // The parser skips leading blanks, so the first byte is tested as well. A file that fails
        // is left out of the files, the version and the rows.
        if (!problem.empty() || !json.is<Object>() || file.content.front() != '{') {
            std::cerr << "master table " << path << " cannot be read: " << problem << "\n";
            continue;
        }
        bool changed = false;
        for (auto& [name, rows] : json.get<Object>()) {
            // Works on the parsed tree before it is copied to m_data, so that rows and handed-out
            // text tell the same.
            changed |= months && rows.is<Array>() && repeatMonthly(name, rows.get<Array>(), *months);
            m_data[name] = rows;
        }
        // Written anew only after a change; otherwise the text keeps its own bytes and with them
        // its version.
        if (changed) {
            file.content = json.serialize();
        }
        file.version = versionOf(file.content);
        // 100,000 bytes / 49,152 is 2, plus 1 makes 3 parts. At the limit of 127 the parts grow
        // larger instead.
        file.parts = std::clamp(static_cast<int>(file.content.size() / kPartBytes) + 1, 1, kMaxParts);
        versions += std::to_string(file.version) + " ";
        m_files.push_back(std::move(file));
    }
    m_version = versionOf(versions);
    // Waits until the last file is in: a later file may replace a table, and pointers to its old
    // rows would dangle.
    for (const auto& [name, rows] : m_data) {
        auto& table = m_tables[name];
        if (rows.is<Array>()) {
            for (const Json& row : rows.get<Array>()) {
                if (row.is<Object>()) {
                    table.emplace_back(&row.get<Object>());
                }
            }
        }
    }
    buildObjects();
}

void Master::buildObjects()
{
    for (const Row& row : table("master_object")) {
        ObjectInfo info;
        info.id = row.number("object_id");
        // Sizes and levels are at least 1 even where the column is missing; the planner's clamp on
        // maxLevel depends on it.
        info.width = std::max(1, row.number("object_w"));
        info.height = std::max(1, row.number("object_h"));
        info.maxLevel = std::max(1, row.number("max_level"));
        info.category = row.number("satisfaction_category_id");
        info.subcategory = row.number("satisfaction_subcategory_id");
        info.rarity = row.number("object_rarity");
        info.stamina = row.number("build_consume_stamina");
        info.product[0] = row.number("object_production1_id");
        info.product[1] = row.number("object_production2_id");
        info.upgradeType = row.text("object_upgrade_type");
        // emplace() keeps the first row of a repeated id, whereas the grades below keep the last.
        m_objects.emplace(info.id, info);
    }
    for (const Row& row : table("master_object_shop")) {
        auto it = m_objects.find(row.number("object_id"));
        // A shopId other than 0 marks the entry as filled, so further shop rows of the object are
        // passed over.
        if (it != m_objects.end() && it->second.shopId == 0) {
            it->second.shopId = row.number("object_shop_display_id");
            it->second.shopType = row.text("shop_type");
            it->second.price = row.number("object_price");
            it->second.cityLevel = row.number("object_purchaselimit");
        }
    }
    for (const Row& row : table("master_object_grade")) {
        m_grades[{row.number("object_id"), row.number("object_lv")}] = row;
    }
}

const Master::File* Master::file(const std::string& name) const
{
    auto it =
        std::find_if(m_files.begin(), m_files.end(), [&](const File& file) { return file.name == name; });
    return it == m_files.end() ? nullptr : &*it;
}

const std::vector<Row>& Master::table(const std::string& name) const
{
    // Gives unknown names something that outlives the call, as a reference is returned.
    static const std::vector<Row> kEmpty;
    auto it = m_tables.find(name);
    return it == m_tables.end() ? kEmpty : it->second;
}

Row Master::find(const std::string& name, const char* column, int value) const
{
    for (const Row& row : table(name)) {
        // A row without the column reads as 0, so a search for 0 finds it too.
        if (row.number(column) == value) {
            return row;
        }
    }
    return Row();
}

Row Master::find(const std::string& name, const char* column, int value, const char* column2,
                 int value2) const
{
    for (const Row& row : table(name)) {
        if (row.number(column) == value && row.number(column2) == value2) {
            return row;
        }
    }
    return Row();
}

Row Master::grade(int objectId, int level) const
{
    auto it = m_grades.find({objectId, level});
    return it == m_grades.end() ? Row() : it->second;
}

const ObjectInfo* Master::object(int id) const
{
    auto it = m_objects.find(id);
    return it == m_objects.end() ? nullptr : &it->second;
}

} // namespace standin
