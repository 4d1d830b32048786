/*
 * Tests the loading window, the darkening between screens and the tips of the splash window.
 * Several requesters can hold the loading window open at once, each with its own wish for the
 * background, and it closes when the last has let go. Time is run by hand to look into the middle
 * of a fade.
 */
#include <gtest/gtest.h>

#include "app/LoadingScreenManager.h"
#include "app/LoadingWin.h"
#include "app/SplashWin.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/ui/TestTexts.h"

namespace {

class LoadingScreenTest : public testing::Test {
protected:
    void Ask(bool isActive, const char* requester, bool hasClearBg) {
        screen->SetLoadingWinActive(isActive, requester, false, hasClearBg, false, 0);
    }
    bool IsShown() const { return screen->LoadingWin()->Object().IsActive(); }
    float Background() const {
        return screen->Object().FindChild("_loadingWin/_backgroundImage")->GetComponent<Image>()->Colour().a;
    }

    TestClient client;
    // Stands after the client because its canvas is needed to build the screen.
    Ref<LoadingScreenManager> screen =
        SceneObject::Copy(AssetCache::Load<ObjectTemplate>("LoadingScreen"), client.Canvas())
            ->GetComponent<LoadingScreenManager>();
};

}  // namespace

TEST_F(LoadingScreenTest, ShowsAsLongAsSomebodyAsks) {
    EXPECT_FALSE(IsShown());
    Ask(true, "deck", true);
    EXPECT_EQ(Background(), 0);
    // The later request wants a solid background and gets it; once it is withdrawn, the wish of
    // "deck" for a clear one holds again.
    Ask(true, "shop", false);
    EXPECT_EQ(Background(), 1);
    screen->LoadingWin()->SetLabelText("Wait");
    Ask(false, "shop", false);
    EXPECT_EQ(Background(), 0);
    client.Run(1);
    EXPECT_TRUE(IsShown());
    EXPECT_EQ(client.TextOf(screen, "_label"), "Wait");

    Ask(false, "deck", true);
    client.Run(0.1);
    // Somebody else asks while it fades out.
    Ask(true, "shop", false);
    // Long enough for the old fade to finish, had the new request not stopped it.
    client.Run(1);
    EXPECT_TRUE(IsShown());
    Ask(false, "shop", false);
    client.Run(1);
    EXPECT_FALSE(IsShown());
    EXPECT_EQ(client.TextOf(screen, "_label"), "");
}

TEST_F(LoadingScreenTest, GoesDarkBetweenFlatMenusAndTheWorld) {
    struct {
        const char *From, *To;
        bool GoesDark;
    } cases[] = {{"MainMenu", "StoreState", true},
                 {"StoreState", "PackOpenState", false},
                 {"MainMenu", "DeckEditorState", true},
                 {"MainMenu", "EventsState", false}};
    for (const auto& [from, to, goesDark] : cases)
        EXPECT_EQ(LoadingScreenManager::ShouldBlackout(from, to), goesDark) << from << " " << to;

    bool isDark = false;
    // The callback notes whether the screen is dark at the moment it is called. That must not be
    // at once but within 0.4 seconds, and by 0.8 the darkness is over.
    screen->Blackout([&] { isDark = screen->Object().FindChild("_blackout")->IsActive(); });
    EXPECT_FALSE(isDark);
    client.Run(0.4);
    EXPECT_TRUE(isDark);
    client.Run(0.4);
    EXPECT_FALSE(screen->Object().FindChild("_blackout")->IsActive());
}

TEST(SplashWin, ShowsTipsThatThereAre) {
    TestClient client;
    LoadTexts();
    auto splash = client.Open<SplashWin>();
    client.Step();
    std::string first = client.TextOf(splash, "_tipsLbl");
    EXPECT_FALSE(first.empty());
    EXPECT_EQ(client.TextOf(splash, "_copyrightLbl"), "All rights reserved.");
    // Waits for a tip that differs from the first.
    EXPECT_TRUE(client.RunUntil([&] { return client.TextOf(splash, "_tipsLbl") != first; }));

    splash->SetDownloadMessage("Downloading ", 3, 12);
    client.Run(6);
    EXPECT_EQ(client.TextOf(splash, "_tipsLbl"), "Downloading 3/12");
}
