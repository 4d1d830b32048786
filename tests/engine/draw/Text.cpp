/*
 * Checks how marked text is parsed and then laid out in lines. MarkedText::Parse turns a text into
 * what is shown and the spans that style it; the TextLayout tests go through Lay and compare line
 * counts, sizes, bounds, carets and selections without drawing. Each of them creates its
 * TestClient before the first layout. Many expectations are relations between two results rather
 * than fixed numbers, so they depend little on the font.
 */
#include <algorithm>

#include <gtest/gtest.h>

#include "engine/draw/MarkedText.h"
#include "engine/draw/TextLayout.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

namespace {

// A width of 0 sets no limit, so lines then end only at breaks in the text. The height is 0 too,
// until a test sets a box of its own.
TextLayout Lay(const std::string& text, float width, TextFormat format = {}) {
    TextLayout layout;
    layout.SetFormat(format);
    layout.SetBox({0, 0, width, 0});
    layout.SetText(text);
    return layout;
}

TEST(MarkedText, KnownTagsVanishAndOthersAreShown) {
    struct Row {
        const char *Text, *Shown;
        size_t Spans;
    };
    // Names of tags ignore case, and a span needs no closing tag. Uppercase and noparse act on the
    // text and add no span. A tag with a value that it can't take, such as b=1 or color=red, stays
    // as text, while a closing tag without a partner still vanishes. Each sprite leaves one U+FFFC
    // in its place.
    const Row rows[] = {
        {"<b>Guard</B> and <I>Ward</i>", "Guard and Ward", 2},
        {"one<br>two", "one\ntwo", 0},
        {"<uppercase>für <b>dich</b></uppercase> da", "FÜR DICH da", 1},
        {"<noparse><b>as it is</noparse><b>!</b>", "<b>as it is!", 1},
        {"<color=#FF0000>red</color><color=\"#00FF0080\">green</color>", "redgreen", 2},
        {"<sprite name=coin><sprite name=\"gem\">", "\uFFFC\uFFFC", 2},
        {"<t>5 < 6</t> <color=red>", "<t>5 < 6</t> <color=red>", 0},
        {"<b=1>x</b> <sprite>", "<b=1>x <sprite>", 0},
        {"<b>never closed", "never closed", 1},
        {"<", "<", 0},
        {"", "", 0},
    };
    for (const Row& row : rows) {
        MarkedText parsed = MarkedText::Parse(row.Text);
        EXPECT_EQ(parsed.Shown, row.Shown);
        EXPECT_EQ(parsed.Spans.size(), row.Spans) << row.Text;
    }
}

// Such a text once took minutes.
TEST(MarkedText, IsReadInOneGo) {
    // This makes 15.5 million characters, full of tags left open and closing tags without a
    // partner. If each closing i searched through the open b tags, that alone would be 500,000 x
    // 500,000 steps.
    std::string text;
    for (const char* part : {"<b>", "</i>", "<b>x", "<s>", "</color>", "<noparse>"}) {
        for (int i = 0; i < 500'000; i++)
            text += part;
    }
    // Shown are each x, and each <noparse> after the first.
    EXPECT_EQ(MarkedText::Parse(text).Shown.size(), 500'000u * (1 + 9) - 9);
}

TEST(MarkedText, StrikeKeepsTheColourInForceWhereItOpened) {
    auto spans = MarkedText::Parse("<color=#102030><s><color=#00000000>mmm</color></s></color>").Spans;
    // Spans come in the order in which they opened, so 1 is the strike. It must not take the
    // transparent colour inside, or a line through hidden letters would vanish with them.
    ASSERT_EQ(spans.size(), 3u);
    EXPECT_EQ(spans[1].Mark, TextMark::Strike);
    EXPECT_EQ(spans[1].Colour, Colour::Parse("#102030"));
}

TEST(TextLayout, LinesAreCountedWithoutGraphics) {
    TestClient client;
    const std::string rules = "<b>Summon:</b> Give another creature in this lane +2/+2 and <b>Guard</b>.";
    EXPECT_EQ(Lay(rules, 0).LineCount(), 1);
    EXPECT_EQ(Lay(rules, 250).LineCount(), 3);
    EXPECT_EQ(Lay(rules, 160).LineCount(), 5);
    EXPECT_EQ(Lay("one<br>two\nthree", 0).LineCount(), 3);
    EXPECT_EQ(Lay("<nobr>" + rules + "</nobr>", 250).LineCount(), 1);
}

TEST(TextLayout, FitsTheWidthAndHeightThatItAsksFor) {
    TestClient client;
    // The margins, 1.5 times the size across, are part of the preferred width. A box of just that
    // width must keep the text on one line, so rounding mustn't push the last word over. The
    // preferred width is that of the unwrapped text and stays when the box gets narrower.
    for (float size : {0.03f, 11.f, 17.3f, 240.f}) {
        TextFormat format;
        format.Size = size;
        format.Margins = {size, 0, size / 2, size};
        TextLayout layout = Lay("Призыв: дайте существу <b>+2/+2</b>", 0, format);
        float width = layout.PreferredWidth(), height = layout.PreferredHeight();
        layout.SetBox({0, 0, width, 0});
        EXPECT_EQ(layout.LineCount(), 1) << size;
        EXPECT_FLOAT_EQ(layout.PreferredHeight(), height);
        layout.SetBox({0, 0, width * 0.9f, 0});
        EXPECT_EQ(layout.LineCount(), 2) << size;
        EXPECT_FLOAT_EQ(layout.PreferredWidth(), width);
    }
}

TEST(TextLayout, AutomaticSizeIsTheLargestThatFits) {
    TestClient client;
    TextFormat format;
    format.SmallestSize = 10;
    format.LargestSize = 40;
    TextLayout layout = Lay("Dragon of the Ninth Kettle", 0, format);
    auto sizeIn = [&](float width, float height) {
        layout.SetBox({0, 0, width, height});
        return layout.FontSize();
    };
    EXPECT_EQ(sizeIn(2000, 100), 40);
    EXPECT_EQ(sizeIn(20, 10), 10);
    float between = sizeIn(200, 60);
    EXPECT_GT(between, 15);
    EXPECT_LT(between, 30);
    EXPECT_LE(layout.PreferredHeight(), 60.1f);

    format.Wraps = false;
    layout.SetFormat(format);
    // Called for the box that it sets. The wanted width is measured while the text has its largest
    // size, and must not follow it when it shrinks in the small box.
    sizeIn(2000, 100);
    const float wanted = layout.PreferredWidth();
    sizeIn(100, 20);
    EXPECT_FLOAT_EQ(layout.PreferredWidth(), wanted) << "A box as wide as its shrunken text could never grow again.";
}

TEST(TextLayout, WordsThatWereMadeToFitStayWhole) {
    TestClient client;
    for (const std::string text :
         {"Blockieren", "Taschendiebhandschuh", "Herausforderung", "Заблокировать", "Amerikanische Jungferninseln"}) {
        // With a height of 0 only the width limits the size. Each word gets a line of its own, so
        // two for the last text, and is shrunk rather than split. Steps of 0.7 also try widths
        // that aren't whole numbers.
        for (float width = 40; width < 300; width += 0.7f) {
            TextLayout layout = Lay(text, width, {.SmallestSize = 1, .LargestSize = 200});
            ASSERT_EQ(layout.LineCount(), 1 + std::ranges::count(text, ' ')) << text << " in " << width;
        }
    }
}

TEST(TextLayout, EqualTextsInOtherBoxesHaveOtherLines) {
    TestClient client;
    const std::string rules = "Give another creature in this lane +2/+2 and Guard.";
    TextLayout one = Lay(rules, 250), other = Lay(rules, 250);
    const Rect bounds = one.TextBounds();
    EXPECT_EQ(other.TextBounds(), bounds);
    // Layouts of equal texts must not affect each other: a new box for one changes its own lines,
    // while the other's bounds stay.
    other.SetBox({0, 0, 100, 0});
    EXPECT_GT(other.LineCount(), one.LineCount());
    EXPECT_EQ(one.TextBounds(), bounds);
    one.SetBox({0, 0, 100, 0});
    EXPECT_EQ(one.TextBounds(), other.TextBounds());
}

TEST(TextLayout, TheLastLineIsNotMuchShorterThanTheOthers) {
    TestClient client;
    const std::string text = "Wait until all the others have had their turn, then go.";
    for (float width = 200; width < 550; width += 10) {
        TextLayout layout = Lay(text, width);
        const std::vector<Rect> lines = layout.Selection(0, layout.CharacterCount());
        EXPECT_GE(3 * lines.back().width, std::ranges::max(lines, {}, &Rect::width).width) << width;
        // A plain text fills each line before the next.
        EXPECT_EQ(layout.LineCount(), Lay(text, width, {.IsPlain = true}).LineCount()) << width;
    }
}

TEST(TextLayout, AlignmentPlacesTheTextInItsBox) {
    TestClient client;
    TextFormat format;
    format.Margins = {10, 20, 30, 40};
    TextLayout layout = Lay("Guard", 0, format);
    layout.SetBox({100, 100, 400, 200});
    // Margins are left, bottom, right, top, with y upwards: 100 + 10 and 100 + 20 give the corner,
    // 400 - 10 - 30 and 200 - 20 - 40 the size.
    Rect inner{110, 120, 360, 140};

    format.Alignment = TextAlignment::TopLeft;
    layout.SetFormat(format);
    EXPECT_FLOAT_EQ(layout.TextBounds().x, inner.x);
    EXPECT_FLOAT_EQ(layout.TextBounds().Max().y, inner.Max().y);
    format.Alignment = TextAlignment::Centre;
    layout.SetFormat(format);
    EXPECT_NEAR(layout.TextBounds().Centre().x, inner.Centre().x, 0.01f);
    EXPECT_NEAR(layout.TextBounds().Centre().y, inner.Centre().y, 0.01f);
    format.Alignment = TextAlignment::BottomRight;
    layout.SetFormat(format);
    EXPECT_FLOAT_EQ(layout.TextBounds().Max().x, inner.Max().x);
    EXPECT_FLOAT_EQ(layout.TextBounds().y, inner.y);
}

TEST(TextLayout, CaretAndPointAgree) {
    TestClient client;
    TextLayout layout = Lay("Łąka <b>jest</b> duża i zielona", 120);
    ASSERT_GT(layout.LineCount(), 1);
    // Only what is shown counts: the tags are left out, and Ł, ą and ż are one each though they
    // take two bytes. Position 24 is behind the last character, so there are 25 carets.
    EXPECT_EQ(layout.CharacterCount(), 24);
    for (int position = 0; position <= layout.CharacterCount(); ++position) {
        Rect caret = layout.CaretAt(position);
        int found = layout.PositionAt({caret.x + 0.01f, caret.Centre().y});
        // The end of a wrapped line and the start of the next are the same position.
        EXPECT_NEAR(found, position, 1);
    }
    EXPECT_EQ(layout.Selection(0, 24).size(), static_cast<size_t>(layout.LineCount()));
    EXPECT_EQ(layout.Selection(3, 3).size(), 0u);
}

TEST(TextLayout, FontsAreThereAlsoForOtherContent) {
    TestClient client;
    TestContent content;
    EXPECT_GT(Lay("Guard", 0).PreferredWidth(), 50);
}

TEST(TextLayout, TextOfOtherPlayersIsShownPlain) {
    TestClient client;
    TextFormat format;
    format.IsPlain = true;
    // Eight for the tags and the x, which are shown as they stand, and one for the byte 0xFF,
    // which is never valid in UTF-8.
    EXPECT_EQ(Lay("<b>x</b>\xFF", 0, format).CharacterCount(), 9);
}

}  // namespace
