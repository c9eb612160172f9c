/*
 * Checks the helpers that turn numbers and times into text and back, prepare strings, fill
 * patterns and load the texts of a language. The conversions are written as tables of cases, so a
 * new edge case is one more pair. The language is shared state: initLocalizedString on one object
 * also changes the suffix that the static selectMasterString returns, so the test that switches it
 * sets it back to 0.
 */
#include "records_test.h"

#include "records/localized_string.h"
#include "records/text.h"

#include <limits>

TEST(Text, WritesNumbersAndTimes)
{
    // getStringTime counts frames, 30 to a second, so 1799 is 59 seconds and 10800000 is 100
    // hours; getStringTime_t counts seconds. From one day on formatDatetimeText drops the seconds:
    // 3661 beyond the day shows as 01:01. The limit of formatNumber applies to the size without
    // its sign.
    const std::pair<std::string, std::string> cases[] = {
        {to_stringEX(1500, 999), "999"},
        {to_stringEX(-5, 3), "-5"},
        {formatNumber(999), "999"},
        {formatNumber(1234567), "1,234,567"},
        {formatNumber(-1005), "-1,005"},
        {formatNumber(-12345, 9999), "-9,999"},
        {formatNumber(std::numeric_limits<std::int64_t>::min()), "-9,223,372,036,854,775,808"},
        {getStringTime(-30), "00:00:00"},
        {getStringTime(1799), "00:00:59"},
        {getStringTime(10800000), "100:00:00"},
        {getStringTime_t(3661), "01:01:01"},
        {formatDatetimeText(-5), " 0:00:00"},
        {formatDatetimeText(86399), "23:59:59"},
        {formatDatetimeText(86400 + 3661), "1d 01:01"},
    };
    for (const auto& [text, expected] : cases) {
        EXPECT_EQ(expected, text);
    }
}

TEST(Text, ReadsNumbers)
{
    // Reading stops at the first character that doesn't fit, accepts one sign, stays decimal after
    // a leading 0 and ends at the limits of int.
    const std::pair<const char*, int> cases[] = {
        {"", 0},
        {"abc", 0},
        {"12abc", 12},
        {" 42", 42},
        {"-7", -7},
        {"+-5", 0},
        {"99999999999999", std::numeric_limits<int>::max()},
        {"+5", 5},
        {"08", 8},
        {"-99999999999999", std::numeric_limits<int>::min()},
    };
    for (const auto& [text, expected] : cases) {
        EXPECT_EQ(expected, stoiEX(text)) << text;
    }
}

TEST(Text, EncodesTrimsReplacesAndCounts)
{
    EXPECT_EQ("a%20%2B%3D%2A%0A%E3%81%82.-_~", percentEnc("a +=*\nあ.-_~"));
    EXPECT_EQ("a b", trim("  a b \r\n"));
    EXPECT_EQ("", trim(" \t "));
    // The inserted XX is not searched again, or the replacement would never end.
    EXPECT_EQ("aXXbXXc", Replace("aXbXc", "X", "XX"));
    EXPECT_EQ("abc", Replace("abc", "", "x"));
    // True means over the limit. Characters count, not bytes: あいう is 3, though it takes 9 bytes in
    // UTF-8.
    EXPECT_FALSE(checkStringLimit("あいう", 3));
    EXPECT_TRUE(checkStringLimit("\xEF\xBB\xBFあいう", 2));
    EXPECT_FALSE(checkStringLimit(nullptr, 0));
}

// The patterns come from files that may be replaced: no place may reach for an argument that is not there.
TEST(Text, FillsPlacesSafely)
{
    EXPECT_EQ("7 of あ", formatText("%d of %s", 7, "あ"));
    // There is one argument: the first place takes it, and the places after it stay as written.
    EXPECT_EQ("7 %s %n 100%", formatText("%d %s %n 100%", 7));
    EXPECT_EQ("none", formatText("none", 1, std::string("x")));
    // Text that was filled in is not read as a pattern again.
    EXPECT_EQ("%d", formatText("%s", "%d"));
}

using LocalizedTexts = RecordsTest;

TEST_F(LocalizedTexts, ReadsTheTableOfTheLanguage)
{
    ASSERT_TRUE(engine::files().write("en.lproj_Localizable.strings", "\"ls00010\" = \"OK\";\n"
                                                                      "// no entry\n"
                                                                      "\"ls00011\"=\"a=b\\nc\";\r\n"
                                                                      "\"ls00010\" = \"later\";\n"
                                                                      "\"ls00012\" = \"\";\n"));
    LocalizedString texts;
    texts.initLocalizedString(0);
    EXPECT_EQ("", LocalizedString::selectMasterString());
    EXPECT_EQ(1, texts.initLocalizedString(1));
    EXPECT_EQ("_en", LocalizedString::selectMasterString());
    // The first entry of a key wins over the later one.
    EXPECT_EQ("OK", texts.localizedString("ls00010", "はい"));
    EXPECT_EQ("a=b\nc", texts.localizedString("ls00011", ""));
    // An entry that is present but empty counts. The fallback is for absent keys and comes back as
    // written, its backslash included.
    EXPECT_EQ("", texts.localizedString("ls00012", "x"));
    EXPECT_EQ("はい\\n", texts.localizedString("ls99999", "はい\\n"));
    texts.initLocalizedString(0);
}
