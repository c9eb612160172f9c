/*
 * Writes a changed copy of the JSON tables in BRICKHAVEN_MASTER to a new temporary folder. The
 * constructor reads the files one by one, and lengthen() gives all rows of a table the longest
 * text of each translated column, in both languages. The destructor deletes the folder, so its
 * path is good only as long as the object lives.
 */
#include "long_names.h"

#include "folders.h"
#include "standin/server/json.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

using standin::Array;
using standin::Json;
using standin::Object;

namespace {

constexpr std::string_view kEnglish = "_en"; // ends the name of a translated column
// Addresses and the game's own messages stand in these.
constexpr std::string_view kUntouched[] = {"master_static_text", "master_error"};

std::string newFolder()
{
    // mkdtemp replaces the X's in this very string, so it can't be a constant. An empty result
    // means that no folder could be made.
    std::string name = (std::filesystem::temp_directory_path() / "brickhaven-names-XXXXXX").string();
    return mkdtemp(name.data()) ? name : std::string();
}

size_t letters(const std::string& text)
{
    // Counts characters of UTF-8, not bytes, by skipping the bytes that continue one: "サイズ" has 9
    // bytes but counts as 3.
    return size_t(std::ranges::count_if(text, [](char c) { return (c & 0xC0) != 0x80; }));
}

// Sites have the longest names, but no list shows them.
bool isListed(const std::string& text)
{
    return text.find("(B") == text.npos && text.find("（") == text.npos;
}

void lengthen(Array& rows, const std::string& column)
{
    // The first of equally long texts wins. Values that aren't strings count as empty, and every
    // row is overwritten, also one that lacked the column.
    std::string longest;
    for (const Json& row : rows) {
        const std::string text = row.get(column).is<std::string>() ? row.get(column).get<std::string>() : "";
        if (letters(text) > letters(longest) && isListed(text)) {
            longest = text;
        }
    }
    for (Json& row : rows) {
        row.get<Object>()[column] = Json(longest);
    }
}

void lengthen(Array& rows)
{
    if (rows.empty()) {
        return;
    }
    // A copy, since the calls below change the rows, this one included.
    const Object first = rows.front().get<Object>();
    for (const auto& [column, value] : first) {
        if (column.ends_with(kEnglish)) {
            lengthen(rows, column);
            // From "name_en" this makes "name", the column in the original language.
            lengthen(rows, column.substr(0, column.size() - kEnglish.size()));
        }
    }
}

} // namespace

LongNames::LongNames() : folder(newFolder())
{
    for (const auto& file : std::filesystem::directory_iterator(BRICKHAVEN_MASTER)) {
        std::stringstream text;
        text << std::ifstream(file.path()).rdbuf();
        Json table;
        picojson::parse(table, text);
        const std::string name = file.path().stem().string();
        // The rows stand under a key that equals the file's name without its ending. Files without
        // such an array are still written out, with their values unchanged.
        if (std::ranges::count(kUntouched, name) == 0 && table.get(name).is<Array>()) {
            lengthen(table.get<Object>()[name].get<Array>());
        }
        std::ofstream(folder + "/" + file.path().filename().string()) << table.serialize();
    }
}

LongNames::~LongNames()
{
    // With an error code remove_all reports failure without throwing, which a destructor must not
    // do.
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
}
