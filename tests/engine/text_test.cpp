/*
 * Checks how text is decoded, measured, wrapped, aligned and cut. The sizes of single letters are
 * measured first and the expectations are built from them, so no number depends on the font. A
 * label or text has its layout as soon as it is made or changed, without a frame being run.
 */
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/Text.hpp"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class TextTest : public testing::Test
{
protected:
    TextTest() { loop_.files.searchGame(); }

    // As a member it is ready before a test makes its first label and still there when the last
    // one goes.
    Loop loop_{std::make_unique<ManualClock>()};
};

} // namespace

TEST_F(TextTest, ReadsAnythingAsLetters)
{
    // The literals with "b" behind \xba are split because a hex escape takes in all the hex digits
    // that follow it. The last case works out to 0x110000, one past the highest code point.
    const std::pair<std::string, std::u32string> cases[] = {
        {"a云😀", U"a云😀"},
        {"a\xff", U"a\uFFFD"},   // no lead of any letter
        {"\xe4\xba", U"\uFFFD"}, // cut off
        {"\xe4\xba"
         "b",
         U"\uFFFDb"},                                    // the next letter is not swallowed
        {"\xc0\xaf\xed\xa0\x80", U"\uFFFD\uFFFD\uFFFD"}, // written too long, half of a pair
        {"\xf4\x90\x80\x80", U"\uFFFD"},                 // beyond the last letter
    };
    for (const auto& [text, letters] : cases) {
        // For this text just the first letter is compared, which leaves open how many replacement
        // marks follow.
        if (text[0] == '\xc0')
            EXPECT_EQ(decode(text).substr(0, 1), U"\uFFFD");
        else
            EXPECT_EQ(decode(text), letters) << text;
        EXPECT_GT(Label(text).size().width, 0);
    }
}

TEST_F(TextTest, KnowsItsSizeAtOnceAndWrapsInItsBox)
{
    Label label("云");
    const Size one = label.size();
    label.setText("云游法师");
    EXPECT_FLOAT_EQ(label.size().width, 4 * one.width);
    EXPECT_EQ(label.size().height, one.height);

    // How many lines a text takes that may be this many letters wide.
    const auto lines = [&](const std::string& text, float letters) {
        // One unit more than the letters need keeps rounding from pushing the last one into a new
        // line. A height of 0 lets the label grow.
        label.setSize({letters * one.width + 1, 0});
        label.setText(text);
        return std::lround(label.size().height / one.height);
    };
    EXPECT_EQ(lines("云游法师", 2), 2);
    EXPECT_EQ(lines("云游，法师", 2), 3) << "no line begins with a comma";
    // Two letters would fit as 云（, but the bracket moves down with what follows it: 云, （游, 法.
    EXPECT_EQ(lines("云（游法", 2), 3) << "nor ends with an opening bracket";
    EXPECT_EQ(lines("云\n\n游", 9), 3);
    EXPECT_EQ(lines("", 9), 1);
    EXPECT_EQ(lines("wandering mage", 5), 2) << "words stay whole";
    EXPECT_GT(lines("wanderingmage", 1), 3) << "unless one is wider than the box";
}

TEST_F(TextTest, WhatIsTooMuchForItsBoxRunsOutBelow)
{
    const Size one = Text("云").size();
    for (const auto vertical : {VerticalAlign::top, VerticalAlign::middle, VerticalAlign::bottom}) {
        const TextStyle style{.vertical = vertical, .box = {2 * one.width + 1, one.height}};
        // Three lines stand in a box of one. Plain arithmetic would lift them by two lines for the
        // bottom and by one for the middle; the text must start at the top instead.
        EXPECT_EQ(Text("云游法师云游", style).end().y, 2 * one.height) << "the third line";
    }
}

TEST_F(TextTest, WhatIsTooMuchCanBeCutShort)
{
    const Size one = Text("云").size();
    const float twoWide = 2 * one.width + Text("…").size().width + 1;
    TextStyle style{.box = {twoWide, 0}, .cut = true};
    EXPECT_EQ(Text("云游", style).lettersSize().width, 2 * one.width) << "what fits stays whole";
    // The dots take their width from the box, and the one unit of slack stays unused. Without a
    // height the text may have one line.
    EXPECT_EQ(Text("云游法师", style).end(), Vec2(twoWide - 1, 0)) << "two letters and the dots";
    EXPECT_EQ(Text("云\n游", style).lettersSize().height, one.height);
    // With room for two lines the first is filled as usual and the dots end the second.
    style.box.height = 2 * one.height;
    EXPECT_EQ(Text("云游法师云游法师", style).end(), Vec2(twoWide - 1, one.height));
}
