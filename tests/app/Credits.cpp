/*
 * Checks that the credits roll, that they close on a click or at their end and can be opened again
 * while closing, and that the loader puts headings between names and gives no lines for damaged
 * files. The window tests get their window from Open, which shows it and lets half a second pass.
 * The loader tests do without a window: one arranges entries in memory, the other writes files and
 * loads them anew after each change.
 */
#include <gtest/gtest.h>

#include "app/information/CreditsLoader.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "tests/support/engine/TestContent.h"
#include "tests/support/ui/TestWindows.h"

namespace {

class CreditsTest : public TestWindows<> {
protected:
    Ref<CreditsWin> Open() {
        Manager().ShowWindow("CreditsWin", {}, {.IsFront = true});
        client.Run(0.5);
        return Manager().GetWindow("CreditsWin")->GetComponent<CreditsWin>();
    }
};

}  // namespace

TEST_F(CreditsTest, RollOnceOrUntilThePlayerHasSeenEnough) {
    auto window = Open();
    auto list = window->Object().FindChild("Theatre/_scrollRect")->GetComponent<ScrollView>();
    const SceneObject& lines = list->Content()->Object();
    // Three other children come first in the content, so the first line shown is child 3.
    constexpr int Templates = 3;
    // The shipped credits begin with the group `credits.game`.
    EXPECT_EQ(lines.Child(Templates)->GetComponentInChildren<Label>()->Text(), "<uppercase>The Game</uppercase>");
    float before = list->VerticalPosition();
    client.Run(1);
    // The position falls as the credits roll.
    EXPECT_LT(list->VerticalPosition(), before);
    client.Click(window);
    client.Run(0.5);
    EXPECT_FALSE(Manager().GetWindow("CreditsWin"));

    // The click has closed the first window; this one is left to end without a click.
    Open();
    // Longer than they take by themselves.
    client.Step(600);
    client.Run(0.5);
    EXPECT_FALSE(Manager().GetWindow("CreditsWin"));
}

TEST_F(CreditsTest, StayWhenTheyAreAskedForAgainWhileTheyGo) {
    Open()->Hide();
    // Shorter than the half second that the other test allows for closing, so the window is still
    // going when it is asked for again.
    client.Run(0.1);
    auto window = Open();
    ASSERT_TRUE(window);
    client.Click(window);
    client.Run(0.5);
    EXPECT_FALSE(Manager().GetWindow("CreditsWin"));
}

TEST(CreditsLoader, HeadingsStandWhereGroupsAndTitlesBegin) {
    // Of each entry the group, the title and the name; of each line its kind and its text.
    std::string text;
    for (const auto& line :
         CreditsLoader::Arrange({{"G", "T", "A"}, {"G", "T", "B"}, {"H", "T", "C"}, {"", "", "D"}, {"H", "U", "E"}}))
        text += ToString(line.Type)[0] + line.Text + " ";
    // A heading comes when its value differs from the last one. C opens group H but repeats no
    // title, as T still stands; D has neither and adds no heading; E is still in H, so only the
    // title U is new.
    EXPECT_EQ(text, "GG TT NA NB GH NC ND TU NE ");
}

TEST(CreditsLoader, DamagedFilesGiveNoLines) {
    TestClient client;
    TestContent content;
    content.Write("texts/Credits/credits_entries.json", R"([{"Name": "A"}])");
    content.Write("texts/Credits/credits_groups.json", "[]");
    // Shared, as the routine fills the lines while the test reads them afterwards.
    auto lines = std::make_shared<CreditsLoader::Lines>();
    auto load = [&] {
        client.Add<Component>()->StartRoutine(CreditsLoader::LoadCreditsForDisplay(lines));
        client.Run(0.5);
    };
    load();
    // The titles file has not been written yet, so it alone is reported.
    EXPECT_TRUE(client.HasLogged("got a null asset. entries:False, groups:False, titles:True"));
    content.Write("texts/Credits/credits_titles.json", "{");
    load();
    EXPECT_TRUE(client.HasLogged("failed to deserialize a json. entries:False, groups:False, titles:True"));
    EXPECT_TRUE(lines->empty());
    // Drops the damaged titles from the cache, so that the next load reads the mended file.
    AssetCache::UnloadUnused();
    content.Write("texts/Credits/credits_titles.json", "[]");
    load();
    // An entry with just a name gives a single line, without headings.
    EXPECT_EQ(lines->size(), 1u);
}
