#include <gtest/gtest.h>

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/ui/TestTexts.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/loading/LoadingWin.h"

namespace {

class LoadingScreenTest : public testing::Test {
protected:
    void Ask(bool isActive, const char* requester, bool hasClearBg) {
        if (isActive)
            requests.try_emplace(requester, requester, LoadingScreenOptions{.HasClearBg = hasClearBg, .FgDelay = 0});
        else
            requests.erase(requester);
    }
    bool IsShown() const { return screen->LoadingWin()->Object().IsActive(); }
    float Background() const {
        return screen->Object().FindChild("_loadingWin/_backgroundImage")->GetComponent<Image>()->Colour().a;
    }

    TestClient client;
    Ref<LoadingScreenManager> screen =
        SceneObject::Copy(AssetCache::Load<ObjectTemplate>("LoadingScreen"), client.Canvas())
            ->GetComponent<LoadingScreenManager>();
    std::map<std::string, LoadingScreenRequest> requests;
};

}  // namespace

TEST_F(LoadingScreenTest, ShowsAsLongAsSomebodyAsks) {
    EXPECT_FALSE(IsShown());
    Ask(true, "deck", true);
    EXPECT_EQ(Background(), 0);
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
    client.Run(1);
    EXPECT_TRUE(IsShown());
    Ask(false, "shop", false);
    client.Run(1);
    EXPECT_FALSE(IsShown());
    EXPECT_EQ(client.TextOf(screen, "_label"), "");
}

TEST_F(LoadingScreenTest, CallsBackInTheDark) {
    bool isDark = false;
    screen->Blackout([&] { isDark = screen->Object().FindChild("_blackout")->IsActive(); });
    EXPECT_FALSE(isDark);
    client.Run(0.4);
    EXPECT_TRUE(isDark);
    client.Run(0.4);
    EXPECT_FALSE(screen->Object().FindChild("_blackout")->IsActive());
}
