/*
 * Checks that the Japanese and the English wording agree, reading the files directly without a
 * server. Three sources feed the tests: the Localizable.strings of each language, the columns of
 * the master tables that have an "_en" partner, and the labels in the layouts. The last two come
 * as lists of Wording, which already pair the languages, while the strings are matched through
 * their keys. The tests compare keys and places to fill, then the names of buttons, quoted names
 * and buildings across these sources.
 */
#include "folders.h"

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <regex>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include <gtest/gtest.h>
#include <picojson.h>

namespace {

using Texts = std::map<std::string, std::string>;

// A line that is not an entry, even a blank one or a comment, counts as a failure, and so does a
// key that comes twice. Neither stops the reading, so one run reports them all.
Texts readTexts(const std::string& language)
{
    static const std::regex entry("\"(ls\\d{5}(?:_\\d)?)\" = \"([^\"]*)\";");
    std::ifstream file(BRICKHAVEN_SOURCE "/standin/resources/texts/" + language +
                       ".lproj/Localizable.strings");
    EXPECT_TRUE(file) << language;
    Texts texts;
    std::string line;
    while (std::getline(file, line)) {
        std::smatch parts;
        if (!std::regex_match(line, parts, entry)) {
            ADD_FAILURE() << language << ": not an entry: " << line;
        } else if (!texts.emplace(parts[1], parts[2]).second) {
            ADD_FAILURE() << language << ": twice: " << line;
        }
    }
    return texts;
}

// The places to fill, in order: "%d%s".
std::string places(const std::string& text)
{
    // A '%' is taken with the character after it, unless that is another '%', and what is neither
    // "%d" nor "%s" is dropped: "%d of %s, 50%" gives "%d%s".
    static const std::regex place("%[^%]?");
    std::string found;
    for (std::sregex_iterator it(text.begin(), text.end(), place), end; it != end; ++it) {
        if (it->str() == "%d" || it->str() == "%s") {
            found += it->str();
        }
    }
    return found;
}

struct Wording
{
    // `where` is the column for a text of the tables, and the file's name without its extension
    // for a label. Tests below pick out the buildings by the column "object_name".
    std::string where, japanese, english;
};

std::string contentOf(const std::filesystem::path& path)
{
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// All texts of the tables that stand there in both languages.
std::vector<Wording> masterTexts()
{
    std::vector<Wording> texts;
    for (const auto& file : std::filesystem::directory_iterator(BRICKHAVEN_MASTER)) {
        picojson::value json;
        picojson::parse(json, contentOf(file.path()));
        for (const auto& row : json.get(file.path().stem().string()).get<picojson::array>()) {
            for (const auto& [column, text] : row.get<picojson::object>()) {
                // A column counts only if its row has an English partner, as object_name has
                // object_name_en. For others get() gives null, so they are skipped, and the "_en"
                // columns normally with them.
                if (const picojson::value& english = row.get(column + "_en"); english.is<std::string>()) {
                    texts.push_back({column, text.to_str(), english.to_str()});
                }
            }
        }
    }
    return texts;
}

// The words on buttons and windows.
std::vector<Wording> layoutTexts()
{
    static const std::regex both("text=\"([^\"]+)\" en=\"([^\"]+)\"");
    std::vector<Wording> texts;
    for (const auto& file :
         std::filesystem::directory_iterator(BRICKHAVEN_SOURCE "/standin/resources/layouts")) {
        const std::string layout = contentOf(file.path());
        for (std::sregex_iterator it(layout.begin(), layout.end(), both), end; it != end; ++it) {
            texts.push_back({file.path().stem().string(), (*it)[1], (*it)[2]});
        }
    }
    return texts;
}

TEST(Texts, BothLanguagesHaveTheSameKeysAndPlaces)
{
    // Sentences over two lines whose value stands in the first line in Japanese, in the second in English.
    const std::map<std::string, std::string> secondLines = {{"ls03092", "ls03093"}, {"ls07025", "ls07026"}};

    Texts japanese = readTexts("ja");
    Texts english = readTexts("en");
    ASSERT_FALSE(japanese.empty());
    // Joins both lines under the first key and empties the second, so that the comparison sees the
    // value wherever it stood. The two checks before that notice when a pair no longer needs this.
    for (const auto& [first, second] : secondLines) {
        EXPECT_NE(places(japanese[first]), "") << first;
        EXPECT_NE(places(english[second]), "") << second;
        japanese[first] += japanese[second];
        english[first] += english[second];
        japanese[second] = english[second] = "";
    }
    for (const char* key : {"ls00225", "ls01017"}) { // in Japanese their number stands before them
        // exchange() empties the English text while its old places are checked, as the later
        // comparison expects none in the Japanese text under this key.
        EXPECT_EQ(places(std::exchange(english[key], "")), "%s") << key;
    }
    for (const auto& [key, text] : japanese) {
        const auto other = english.find(key);
        if (other == english.end()) {
            ADD_FAILURE() << "no English text: " << key;
        } else {
            EXPECT_EQ(places(text), places(other->second)) << key;
        }
    }
    for (const auto& [key, text] : english) {
        EXPECT_TRUE(japanese.contains(key)) << "no Japanese text: " << key;
    }
}

std::string lowerCase(std::string text)
{
    // tolower() needs a value in the range of unsigned char, and the bytes of UTF-8 text may be
    // negative as plain char.
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
    return text;
}

// What has one name in English has one in Japanese, on all buttons and in what they open.
TEST(Texts, AButtonHasOneNameWhereverItStands)
{
    const std::set<std::string> severalSenses = {"Help", "Info", "Remove", "Cancel", "Orders", "Advanced"};
    std::map<std::string, Wording> buttons;
    std::multimap<std::string, std::string> windows;
    Texts english = readTexts("en");
    for (const auto& [key, text] : readTexts("ja")) {
        windows.emplace(lowerCase(english[key]), text);
    }
    for (const Wording& label : layoutTexts()) {
        if (severalSenses.contains(label.english)) {
            continue;
        }
        // emplace() leaves an existing entry alone, so `first` is the earliest label with this
        // English name, and later ones are compared with it.
        const Wording& first = buttons.emplace(label.english, label).first->second;
        EXPECT_EQ(first.japanese, label.japanese)
            << label.english << " in " << first.where << " and " << label.where;
        const auto [from, to] = windows.equal_range(lowerCase(label.english));
        // A label whose English matches no text passes; otherwise at least one of the Japanese
        // texts must contain the Japanese label.
        EXPECT_TRUE(from == to || std::any_of(from, to,
                                              [&](const auto& window) {
                                                  return window.second.find(label.japanese) !=
                                                         std::string::npos;
                                              }))
            << label.where << " has " << label.japanese << " for " << from->second;
    }
}

// 「…」 in a text of the tables is a button, a window or a building, and the English text names it too.
TEST(Texts, NamesInQuotesAreThoseThatThePlayerSees)
{
    std::multimap<std::string, std::string> buttons, names;
    for (const Wording& label : layoutTexts()) {
        buttons.emplace(label.japanese, label.english);
    }
    names = buttons;
    Texts english = readTexts("en");
    for (const auto& [key, text] : readTexts("ja")) {
        names.emplace(text, english[key]);
    }
    const std::vector<Wording> texts = masterTexts();
    for (const Wording& text : texts) {
        if (text.where == "object_name") {
            names.emplace(text.japanese, text.english);
        }
    }
    names.emplace("OK", "OK"); // a picture
    names.emplace("使用量/発電量", "use and supply");

    // The lazy match stops at the first closing quote, so two names in one text are found
    // separately. The second group tells whether ボタン, "button", follows the name.
    static const std::regex quoted("「(.+?)」(ボタン)?");
    int found = 0;
    for (const Wording& text : texts) {
        for (std::sregex_iterator it(text.japanese.begin(), text.japanese.end(), quoted), end; it != end;
             ++it, ++found) {
            // A name called a button must be on one, while others may come from any of the
            // sources. An unknown name gives an empty range, for which any_of() is false, so it
            // fails.
            const auto [first, last] = ((*it)[2].matched ? buttons : names).equal_range((*it)[1]);
            EXPECT_TRUE(std::any_of(
                first, last,
                [&](const auto& name) { return text.english.find(name.second) != std::string::npos; }))
                << text.japanese << text.english;
        }
    }
    // Without this the test would also pass if no quoted name was found at all.
    EXPECT_GT(found, 0);
}

TEST(Texts, BothLanguagesNameTheSameBuildings)
{
    const std::vector<Wording> texts = masterTexts();
    std::vector<Wording> buildings;
    std::ranges::copy_if(texts, std::back_inserter(buildings),
                         [](const Wording& text) { return text.where == "object_name"; });
    // Longer names go first and are cut out of the copied text once checked. "Great Windmill" is
    // thus gone before "Windmill" is searched, and the Japanese text need not contain the name of
    // the shorter one.
    std::ranges::sort(buildings, std::greater{}, [](const Wording& name) { return name.english.size(); });
    for (Wording text : texts) {
        for (const Wording& building : buildings) { // "Great Windmill" is no "Windmill"
            if (const auto at = text.english.find(building.english); at != std::string::npos) {
                EXPECT_NE(text.japanese.find(building.japanese), std::string::npos)
                    << text.japanese << ": " << building.japanese;
                text.english.erase(at, building.english.size());
            }
        }
    }
}

} // namespace
