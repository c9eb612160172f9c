/*
 * Checks how text is measured, wrapped, shrunk and cut. Most tests change a Text and read its size
 * straight away, without running a frame, so measuring must not wait for drawing. Line breaking
 * and cutting by characters are also tested directly, through breakLines and firstCharacters, with
 * tables of input and expected result.
 */
#include "engine_test.h"

#include "engine/fonts.h"
#include "engine/text.h"
#include "engine/utf8.h"

using namespace engine;

using TextTest = EngineTest;

TEST_F(TextTest, SizeIsRightAtOnce)
{
    Text text("Hello", 20);
    const Size small = text.size();
    EXPECT_GT(small.width, 20);
    text.setText("Hello, world");
    EXPECT_GT(text.size().width, small.width);
    text.setFontSize(40);
    const float twice = text.size().width;
    text.setFontSize(20);
    // Glyph widths are rounded at each font size, so double the size gives only about double the
    // width.
    EXPECT_NEAR(twice, 2 * text.size().width, 6);

    Text fine("Brickhaven Brickhaven Brickhaven", 10.8f);
    // A size of 10.8 must lie between 10 and 11; rounding it to a whole number would make one of
    // the two checks fail.
    const float between = fine.size().width;
    fine.setFontSize(10);
    EXPECT_LT(fine.size().width, between);
    fine.setFontSize(11);
    EXPECT_GT(fine.size().width, between);

    text.setText("one\ntwo\n");
    // The line break at the end opens a third, empty line.
    EXPECT_EQ(text.lineCount(), 3);
    EXPECT_GT(text.size().height, 2 * small.height);
}

TEST_F(TextTest, WrapsInItsArea)
{
    Text text("The quick brown fox jumps over the lazy dog", 20);
    const float line = text.size().height;
    // A height of 0 leaves the height open: it grows with the number of lines.
    text.setArea({120, 0});
    EXPECT_EQ(text.size().width, 120);
    EXPECT_GT(text.size().height, 2 * line);
    text.setArea({120, 300});
    EXPECT_EQ(text.size(), (Size{120, 300}));
    // From here the area no longer counts, and the text goes back to a single line.
    text.setAdaptsToText(true);
    EXPECT_EQ(text.size().height, line);

    text.setText("one\ntwo");
    text.setLineHeight(text.lineHeight() + 30);
    // Two lines have one step between them, so the extra 30 is added once, not twice.
    EXPECT_NEAR(text.size().height, 2 * line + 30, 2);
}

TEST_F(TextTest, ShrinksUntilItFitsItsArea)
{
    Text text("Road", 24);
    text.setArea({120, 40});
    // The box of the lines themselves; size() would give the area, whatever the text.
    const float large = text.linesBox().height;
    for (const char* longer : {"A road with a bench and a lamp", "Brickhavenhousing"}) {
        text.setText(longer);
        const Rect lines = text.linesBox();
        EXPECT_LE(lines.width, 120) << longer;
        EXPECT_LE(lines.height, 40) << longer;
    }
    // Still the last string of the loop: a single long word gets a smaller font instead of a
    // break.
    EXPECT_EQ(text.lineCount(), 1); // a word stays whole
    text.setText("Road");
    // Shrinking starts from the font size that was set, not from the last shrunken one, so short
    // text grows back.
    EXPECT_EQ(text.linesBox().height, large);
}

TEST_F(TextTest, BreaksLinesWhereReadersExpectIt)
{
    TTF_Font* font = openFont("", 20);
    ASSERT_TRUE(font);
    struct Case
    {
        std::string text;
        float width;
        std::vector<std::string> lines;
    };
    // At this font size 42 holds two Japanese characters and 62 three. In the third case three
    // would fit, but the full stop would then begin a line, so the character before it moves down
    // as well. Spaces at a break belong to neither line.
    const Case cases[] = {
        {"aa bb", 30, {"aa", "bb"}},
        {"aa   bb", 30, {"aa", "bb"}},
        {"あいう。え", 62, {"あい", "う。え"}}, // a full stop begins no line
        {"あい「う」", 62, {"あい", "「う」"}}, // an opening bracket ends none
        {"あいうえお", 42, {"あい", "うえ", "お"}},
        {"町のサービス", 102, {"町の", "サービス"}}, // a word stays whole
        {"aa bb cc", 52, {"aa bb", "cc"}},
        {"a\n\nb", 100, {"a", "", "b"}},
        {"", 100, {""}},
        {"あ", 1, {"あ"}}, // too wide for the area, shown all the same
    };
    for (const Case& c : cases) {
        std::vector<std::string> lines;
        for (const TextLine& line : breakLines(font, c.text, c.width)) {
            // begin and end are byte offsets into the text, not counts of characters.
            lines.push_back(c.text.substr(line.begin, line.end - line.begin));
        }
        EXPECT_EQ(lines, c.lines) << c.text;
    }
}

TEST_F(TextTest, ControlCharactersAreNotShown)
{
    const Text plain("ab"), marked("\bab");
    // The string keeps its control character; only measuring and drawing pass over it.
    EXPECT_EQ(marked.text(), "\bab");
    EXPECT_EQ(marked.size(), plain.size());
    // FF never occurs in UTF-8, and E3 opens a character whose other bytes are missing.
    const Text broken("a\xFF\xE3"); // damaged bytes do no harm
    EXPECT_GT(broken.size().height, 0);
}

TEST_F(TextTest, LongTermsDraw)
{
    std::string terms;
    for (int i = 0; i < 1500; ++i) {
        terms += "利用規約の第" + std::to_string(i) + "条です。";
    }
    auto text = make<Text>(terms, 10.8f);
    text->setArea({400, 0});
    EXPECT_GT(text->size().height, 4096);
    text->setAnchor(0, 0);
    m_layer->add(text);
    // Anchored at its lower left corner, the text shows higher parts as it moves down. Being over
    // 4096 high, it still reaches into view at -4000.
    for (float y : {0.0f, -2000.0f, -4000.0f}) {
        text->setPosition(0, y);
        frames(1, true);
    }
}

TEST(Utf8, NoCharacterIsCutInHalf)
{
    const std::string flag = "\U0001F1EF\U0001F1F5", family = "\U0001F468\u200D\U0001F467";
    // The limit of 3 counts code points, but the cut falls only between whole characters. "a" and
    // the family make 1 + 3 = 4, so the family goes entirely; two flags make 2 + 2, so only the
    // first stays.
    const std::pair<std::string, std::string> cases[] = {{"いろは", "いろは"},
                                                         {"いろはに", "いろは"},
                                                         {"", ""},
                                                         {"a" + family, "a"},
                                                         {family + "a", family},
                                                         {"か\u3099か\u3099", "か\u3099"},
                                                         {"ab\U0001F44B\U0001F3FD", "ab"},
                                                         {"a" + flag + flag, "a" + flag},
                                                         {flag + flag, flag}};
    for (const auto& [text, first] : cases) {
        EXPECT_EQ(firstCharacters(text, 3), first) << text;
    }
}
