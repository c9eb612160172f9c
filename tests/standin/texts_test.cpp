#include "folders.h"

#include <fstream>
#include <map>
#include <regex>
#include <string>
#include <utility>

#include <gtest/gtest.h>

namespace {

using Texts = std::map<std::string, std::string>;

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
    static const std::regex place("%[^%]?");
    std::string found;
    for (std::sregex_iterator it(text.begin(), text.end(), place), end; it != end; ++it) {
        if (it->str() == "%d" || it->str() == "%s") {
            found += it->str();
        }
    }
    return found;
}

TEST(Texts, BothLanguagesHaveTheSameKeysAndPlaces)
{
    // Sentences over two lines whose value stands in the first line in Japanese, in the second in English.
    const std::map<std::string, std::string> secondLines = {{"ls03092", "ls03093"}, {"ls07025", "ls07026"}};

    Texts japanese = readTexts("ja");
    Texts english = readTexts("en");
    ASSERT_FALSE(japanese.empty());
    for (const auto& [first, second] : secondLines) {
        EXPECT_NE(places(japanese[first]), "") << first;
        EXPECT_NE(places(english[second]), "") << second;
        japanese[first] += japanese[second];
        english[first] += english[second];
        japanese[second] = english[second] = "";
    }
    for (const char* key : {"ls00225", "ls01017"}) { // in Japanese their number stands before them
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

} // namespace
