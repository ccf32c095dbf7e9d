/*
 * Measures a text under changing width, wrapping, fit and script, and reads rich text without any
 * scene object. The fixture's tests set fields and measure at once, so each result has to follow
 * the fields as they are at that moment. Many widths are taken from the text itself, which keeps
 * the tests free of the font's own measures. Only the broken lines of Hebrew are compared as drawn
 * pictures.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

class TextTest : public testing::Test {
protected:
    Application application;
    Text& text = SceneObject::Create("text").Add<Text>();
    Rectangle& rectangle = text.rectangle();
};

TEST_F(TextTest, BreaksIntoLinesThatKeepToItsWidth) {
    text.text = "one two three";
    const float whole = text.renderedSize().x;
    text.text = "one two";
    const float part = text.renderedSize().x;
    text.text = "one two three";
    text.wraps = true;
    // One more than "one two" needs leaves no room for "three", which goes to a second line.
    rectangle.SetSize({part + 1, 100});
    EXPECT_FLOAT_EQ(text.renderedSize().x, part);
    EXPECT_FLOAT_EQ(text.preferredSize().y, 2 * text.size * text.lineDistance);
    rectangle.SetSize({whole + 1, 100});
    EXPECT_FLOAT_EQ(text.renderedSize().x, whole);
    EXPECT_FLOAT_EQ(text.preferredSize().y, text.size * text.lineDistance);

    text.text = "\u00C4rger\n\nunbreakable";
    rectangle.SetSize({30, 100});
    EXPECT_LE(text.renderedSize().x, 30);
    // One line for the first word, one for the empty line and at least three for the long word,
    // which has to be cut since it offers no place to break.
    EXPECT_GE(text.preferredSize().y, 5 * text.size * text.lineDistance);
}

TEST_F(TextTest, FitsIntoTheRoomThatItWants) {
    text.text = "one two three";
    text.wraps = true;
    for (const float size : {18.f, 20.3f, 22.7f, 46.1f}) {
        text.size = size;
        // The preferred width must not depend on the present one, here far too narrow. Were it
        // only slightly less than wrapping needs, "three" would fall to a second line.
        rectangle.SetSize({10, 100});
        rectangle.SetWidth(text.preferredSize().x);
        EXPECT_FLOAT_EQ(text.preferredSize().y, size * text.lineDistance);
    }
}

TEST_F(TextTest, ShrinksOrEndsInDotsWhereThereIsNoRoom) {
    text.text = "A name that is much too long";
    rectangle.SetSize({120, 40});
    text.fit = Text::Fit::Ellipsis;
    EXPECT_LE(text.renderedSize().x, 120);
    EXPECT_GT(text.renderedSize().x, 90);

    text.text = "slightly long";
    text.fit = Text::Fit::Overflow;
    rectangle.SetSize({text.renderedSize().x * 0.9f, 40});
    text.fit = Text::Fit::Shrink;
    EXPECT_LE(text.renderedSize().x, rectangle.size().x + 0.5f);
    EXPECT_GT(text.renderedSize().x, rectangle.size().x * 0.9f);
    // With no smaller size allowed, rich text on one line runs over, while plain text, and then
    // wrapped text, still keeps to the width.
    text.leastSize = text.size;
    EXPECT_GT(text.renderedSize().x, rectangle.size().x);
    text.isRich = false;  // a player's name
    EXPECT_LE(text.renderedSize().x, rectangle.size().x);
    text.wraps = text.isRich = true;
    EXPECT_LE(text.renderedSize().x, rectangle.size().x);
}

TEST_F(TextTest, MakesAWordSmallerRatherThanBreakIt) {
    text.text = "Popcornmaskinen";
    rectangle.SetSize({text.renderedSize().x * 0.95f, 100});
    text.wraps = true;
    text.fit = Text::Fit::Shrink;
    EXPECT_LT(text.renderedSize().y, text.size);  // of one line
}

TEST_F(TextTest, BreaksAPathBetweenItsFolders) {
    text.text = "folders/";
    const float folder = text.renderedSize().x;
    text.text = "folders/game";
    // One less than the whole forces a break, and the widest piece left is "folders/" together
    // with its slash.
    rectangle.SetSize({text.renderedSize().x - 1, 100});
    text.wraps = true;
    EXPECT_NEAR(text.renderedSize().x, folder, 1);
}

TEST_F(TextTest, RunningDigitsDoNotJump) {
    text.text = "1:11.1";
    const float narrow = text.renderedSize().x;
    text.hasEqualDigits = true;
    const float equal = text.renderedSize().x;
    EXPECT_GT(equal, narrow);
    text.text = "8:08.9";
    EXPECT_FLOAT_EQ(text.renderedSize().x, equal);
}

TEST_F(TextTest, TellsWhereACursorStands) {
    text.text = "word";
    rectangle.SetSize({300, 40});
    EXPECT_FLOAT_EQ(text.PlaceOf(0), 0);
    EXPECT_FLOAT_EQ(text.PlaceOf(4), text.renderedSize().x);
    EXPECT_EQ(text.CharacterAt(text.PlaceOf(2) + 1), 2u);
    EXPECT_EQ(text.CharacterAt(1000), 4u);
}

TEST_F(TextTest, HebrewWordsFollowEachOtherToTheLeft) {
    text.text = "\u05D0\u05D1 \u05D2\u05D3";
    rectangle.SetSize({300, 40});
    // Places count from the left, so the first character begins at the full width and the end,
    // index 5, is at 0. A point far to the right therefore means character 0.
    EXPECT_FLOAT_EQ(text.PlaceOf(0), text.renderedSize().x);
    EXPECT_GT(text.PlaceOf(2), text.PlaceOf(3));
    EXPECT_FLOAT_EQ(text.PlaceOf(5), 0);
    EXPECT_EQ(text.CharacterAt(text.PlaceOf(3) + 1), 3u);
    EXPECT_EQ(text.CharacterAt(1000), 0u);

    text.text = "by \u05D0\u05D1 \u05D2\u05D3 and me";
    EXPECT_FLOAT_EQ(text.PlaceOf(0), 0);
    EXPECT_GT(text.PlaceOf(4), text.PlaceOf(7));
    EXPECT_GT(text.PlaceOf(9), text.PlaceOf(4));
    EXPECT_FLOAT_EQ(text.PlaceOf(15), text.renderedSize().x);
}

TEST_F(TextTest, NamesAndNumbersStandWhereAHebrewReaderLooksForThem) {
    text.text = "\u05D0\u05D1 Tom \u05D2\u05D3 12!";
    rectangle.SetSize({300, 40});
    float before = text.renderedSize().x + 1;
    // The characters as they follow from right to left. "Tom" (3 to 5) and "12" (10 and 11) read
    // left to right within themselves, so their last characters come first here; 13 is the end of
    // the text.
    for (const size_t character : {0, 1, 5, 4, 3, 7, 8, 11, 10, 13}) {
        EXPECT_LT(text.PlaceOf(character), before) << character;
        before = text.PlaceOf(character);
    }
    EXPECT_FLOAT_EQ(before, 0);

    text.fit = Text::Fit::Ellipsis;
    rectangle.SetWidth(text.renderedSize().x / 2);
    EXPECT_EQ(text.CharacterAt(1000), 0u);  // the dots are at its end
}

TEST_F(TextTest, LinesOfHebrewAreBrokenInTheOrderOfReading) {
    text.object().SetParent(&SceneObject::Create("Canvas").Add<Canvas>().object());
    text.wraps = true;
    rectangle.SetSize({400, 200});
    text.text = "\u05E9\u05DC\u05D5\u05DD Tom 12 \u05D0\u05D1\n\u05D2\u05D3\u05D4\u05D5\u05D6\u05D7 345";
    // As wide as the widest line and no wider: when a space replaces the line break below,
    // wrapping has to break at the same place and draw the same picture.
    rectangle.SetWidth(text.renderedSize().x);
    application.RunFrame();
    const auto broken = Screen::Capture().data();
    std::ranges::replace(text.text, '\n', ' ');
    application.RunFrame();
    EXPECT_EQ(Screen::Capture().data(), broken);
}

TEST(RichTextTest, ReadsTagsAndLeavesTheRest) {
    Application application;
    struct Case {
        std::string text;
        std::u32string shown;
        std::vector<float> sizes;
    };
    // Sizes are those of the runs, starting from 40; no empty run is kept. A signed size is added
    // to the base, but -30 ends at 18 and not at 10. A percentage is of the base too, not of the
    // size around it: 200% within 50% gives 80. Tags that are not understood stay as text, and
    // bytes that are no UTF-8 become U+FFFD.
    const Case cases[] = {
        {"plain", U"plain", {40}},
        {"a<size=30>b</size>c", U"abc", {40, 30, 40}},
        {"<size=-4>b", U"b", {36}},
        {"<size=-30>b", U"b", {18}},
        {"<size=+4>b</size>", U"b", {44}},
        {"a<size=50%>b<size=200%>c", U"abc", {40, 20, 80}},
        {"1 < 2 <unknown> </size>", U"1 < 2 <unknown> ", {40}},
        {"a<br>b<", U"a\nb<", {40}},
        {"10<sprite name=\"xp\">", U"10\uFFFC", {40, 40}},
        {"<sprite name=none>", U"<sprite name=none>", {40}},
        {"<sprite name=../Grain>", U"<sprite name=../Grain>", {40}},
        {RichText::Literal("<size=99>\x02<br>") + "<br>", U"<size=99><br>\n", {40}},
        {"\xC3\xA5\xFF\xE2\x82", U"\u00E5\uFFFD\uFFFD\uFFFD", {40}},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.text);
        RichText rich;
        rich.Read(expected.text, true, TextStyle::Body, 40);
        EXPECT_EQ(rich.characters, expected.shown);
        std::vector<float> sizes;
        for (const RichText::Run& run : rich.runs) sizes.push_back(run.size);
        EXPECT_EQ(sizes, expected.sizes);
        EXPECT_EQ(rich.runs.back().end, rich.characters.size());
    }
    RichText rich;
    rich.Read("<color=#F00>a", true, TextStyle::Body, 20);
    EXPECT_EQ(rich.runs.back().colour, (Colour{1, 0, 0, 1}));
}

}  // namespace
