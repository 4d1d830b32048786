/*
 * Checks how a long text is cut into blocks and how LongScroll shows them. TextBlocks::Split wraps
 * lines to a width and gives blocks of at most twenty lines. LongScroll adds one child per block
 * over several frames, keeps the whole at alpha 0 until it is done, and fills just the blocks near
 * the view. The fixture's routines wait for SetText and then raise finished, which tells whether a
 * wait has ended.
 */
#include "ui/display/LongScroll.h"

#include <gtest/gtest.h>

#include "base/Text.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "tests/support/engine/TestClient.h"
#include "ui/display/TextBlocks.h"

namespace {

std::string Lines(int count, const std::string& line) {
    std::string text = line;
    for (int i = 1; i < count; i++)
        text += "\n" + line;
    return text;
}

TEST(TextBlocks, HaveFewLinesAndCharacters) {
    // Twenty lines of 60 letters break after the 16th, at 960 letters, as a 17th would make 1020.
    // Twenty lines of 49 two-byte letters stay together at 980, so letters count and not bytes.
    // The last row leaves its line counts open and is checked for the limit and for lost text.
    const struct {
        const char* Name;
        std::string Text;
        std::vector<size_t> LinesOfBlocks;
    } rows[] = {
        {"short lines", Lines(45, "word"), {20, 20, 5}},
        {"long lines", Lines(20, std::string(60, 'x')), {16, 4}},
        {"letters of two bytes", Lines(20, Text::Replace(std::string(49, 'x'), "x", "ж")), {20}},
        {"empty", "", {1}},
        {"one long line", Text::Replace(std::string(750, 'x'), "xx", "xx x "), {}},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.Name);
        auto blocks = TextBlocks::Split(row.Text, 1200);
        std::vector<size_t> lines;
        for (const std::string& block : blocks) {
            lines.push_back(Text::Split(block, '\n').size());
            EXPECT_LE(lines.back(), 20u);
        }
        if (!row.LinesOfBlocks.empty())
            EXPECT_EQ(lines, row.LinesOfBlocks);
        // Wrapping may turn a space into a line break but must lose nothing, so both sides are
        // compared with each break read as a space.
        EXPECT_EQ(Text::Replace(Text::Join(blocks, "\n"), "\n", " "), Text::Replace(row.Text, "\n", " "));
    }
    // 75 letters make a line of 1200 units.
    auto wrapped = Text::Split(
        TextBlocks::Split(Lines(1, std::string(1000, 'x') + " " + std::string(74, 'y') + " z"), 1200)[0], '\n');
    // A word too wide for the line stays whole. Behind 74 letters, a space and the z would make
    // 76, more than the 75 that fit, so the z goes down.
    EXPECT_EQ(wrapped, (std::vector<std::string>{std::string(1000, 'x'), std::string(74, 'y'), "z"}));
}

class LongScrollTest : public testing::Test {
protected:
    LongScrollTest() {
        auto object = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("LongText"), client.Canvas());
        scroll = object->GetComponent<LongScroll>();
        content = object->FindChild("viewport/content");
    }
    void Show(const std::string& text) { reader->StartRoutine(Read(text)); }
    Routine Read(std::string text) {
        co_await scroll->SetText(text);
        finished++;
    }
    // The first letter of each block that is filled, and a dot for each that is not.
    std::string Filled() const {
        std::string texts;
        for (const auto& block : content->Children())
            texts += block->IsActive() ? block->GetComponent<Label>()->Text().substr(0, 1) : ".";
        return texts;
    }
    float Alpha() const { return scroll->GetComponent<CanvasGroup>()->Alpha(); }

    TestClient client;
    // Somebody else, whose routine may end earlier.
    Ref<Component> reader = client.Add<Component>();
    Ref<LongScroll> scroll;
    Ref<SceneObject> content;
    int finished = 0;
    const std::string legal = Lines(20, "a") + "\n" + Lines(20, "b") + "\n" + Lines(20, "c") + "\n" + Lines(20, "d");
};

TEST_F(LongScrollTest, FillsOnlyWhatIsNearTheView) {
    Show(legal);
    for (int frame = 1; frame <= 3; frame++) {
        client.Step();
        EXPECT_EQ(content->ChildCount(), frame + 1);
        EXPECT_EQ(Alpha(), 0);
    }
    client.Run(0.1);
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(Alpha(), 1);
    EXPECT_EQ(Filled(), "a...");
    // Blocks that are not filled still take up their room, so the content is higher than 80 lines
    // of 30 although just one block has text.
    float height = Rectangle::Of(*content->GetComponent<Transform>()).Height();
    EXPECT_GT(height, 80 * 30);
    scroll->GetComponent<ScrollView>()->SetVerticalPosition(0.5f);
    client.Step();
    EXPECT_EQ(Filled(), ".bc.");
    scroll->GetComponent<ScrollView>()->SetVerticalPosition(0);
    client.Step();
    EXPECT_EQ(Filled(), "...d");

    // The same text is not laid out again.
    Show(legal);
    EXPECT_EQ(finished, 2);
    EXPECT_EQ(Filled(), "...d");
}

TEST_F(LongScrollTest, TheLatestTextWins) {
    Show(legal);
    client.Step();
    Show("terms");
    client.Run(0.2);
    // Both waits end, also the one whose text was replaced halfway.
    EXPECT_EQ(finished, 2);
    EXPECT_EQ(Filled(), "t");
    EXPECT_EQ(Alpha(), 1);
}

TEST_F(LongScrollTest, GoesOnWhenWhoeverAskedForTheTextIsGone) {
    Show(legal);
    // The routine belongs to the destroyed object, so the layout has to finish without the one who
    // waits for it.
    SceneObject::Destroy(Ref<SceneObject>(&reader->Object()));
    client.Run(0.2);
    EXPECT_EQ(Filled(), "a...");
}

TEST_F(LongScrollTest, ShowsTheSameTextAgainAfterItWasClosed) {
    Show(legal);
    client.Run(0.2);
    scroll->Object().SetActive(false);
    scroll->Object().SetActive(true);
    client.Step();
    // Closing throws the blocks away, so the shortcut for an unchanged text must not apply next
    // time.
    EXPECT_EQ(content->ChildCount(), 0);

    Show(legal);
    client.Run(0.2);
    EXPECT_EQ(Filled(), "a...");
}

}  // namespace
