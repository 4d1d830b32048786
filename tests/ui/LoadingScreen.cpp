/*
 * Checks the loading screen from the first request to the end of its fading. A request is an
 * object: the screen stays while at least one lives, and destroying the last one starts the way
 * out. The first tests put requests into a map by name and watch background, lamp, sound and
 * presses. The later ones keep a request alive for longer than twenty seconds and check the dialog
 * that then offers a way out, so their run times are chosen around that limit.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "engine/sound/PlayingSound.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Selection.h"
#include "engine/ui/Slider.h"
#include "tests/support/engine/FakeHttp.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/ui/TestTexts.h"
#include "tests/support/ui/TestWindows.h"
#include "ui/loading/Afterglow.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/loading/LoadingWin.h"

namespace {

class LoadingScreenTest : public testing::Test {
protected:
    void Ask(const char* requester, bool hasClearBg = false) {
        // A second call for the same requester changes nothing while the first request is still
        // there, because try_emplace keeps what it finds.
        requests.try_emplace(requester, requester, LoadingScreenOptions{.HasClearBg = hasClearBg, .FgDelay = 0});
    }
    // Destroying the request is what ends it; there is no separate call.
    void Withdraw(const char* requester) { requests.erase(requester); }
    bool IsShown() const { return screen->LoadingWin()->Object().IsActive(); }
    float Background() const {
        return screen->Object().FindChild("_loadingWin/View/_backgroundImage")->GetComponent<Image>()->Colour().a;
    }

    // Members are destroyed from the last to the first, so the requests end while the screen and
    // the client still exist.
    TestClient client;
    Ref<LoadingScreenManager> screen =
        SceneObject::Copy(AssetCache::Load<ObjectTemplate>("LoadingScreen"), client.Canvas())
            ->GetComponent<LoadingScreenManager>();
    std::map<std::string, LoadingScreenRequest> requests;
};

}  // namespace

TEST_F(LoadingScreenTest, ShowsAsLongAsSomebodyAsks) {
    EXPECT_FALSE(IsShown());
    Ask("deck", /*hasClearBg=*/true);
    EXPECT_EQ(Background(), 0);
    Ask("shop");
    // One request for a solid background outweighs another for a clear one, and only as long as it
    // lasts.
    EXPECT_EQ(Background(), 1);
    screen->LoadingWin()->SetLabelText("Wait");
    Withdraw("shop");
    EXPECT_EQ(Background(), 0);
    client.Run(1);
    EXPECT_TRUE(IsShown());
    EXPECT_EQ(client.TextOf(screen, "_label"), "Wait");

    Withdraw("deck");
    client.Run(0.1);
    // Somebody else asks while it fades out.
    Ask("shop");
    // The new request catches the screen before it has faded fully, and a second later it must
    // still be there.
    EXPECT_GT(screen->LoadingWin()->GetComponent<CanvasGroup>()->Alpha(), 0);
    client.Run(1);
    EXPECT_TRUE(IsShown());
    Withdraw("shop");
    client.Run(1);
    EXPECT_FALSE(IsShown());
    // The text survived a change of requesters above, but goes once the screen itself has gone.
    EXPECT_EQ(client.TextOf(screen, "_label"), "");
}

TEST_F(LoadingScreenTest, MayBeAskedForByName) {
    screen->SetLoadingWinActive(true, "deck", {.HasClearBg = true});
    screen->SetLoadingWinActive(true, "deck");
    EXPECT_EQ(Background(), 1) << "The later wish of one requester counts.";
    // Somebody who never asked withdraws, which must not end the request of "deck".
    screen->SetLoadingWinActive(false, "shop");
    EXPECT_EQ(screen->Requesters(), std::vector<std::string>{"deck"});
    // Immediate means without fading, so the screen is gone before any step is run.
    screen->SetLoadingWinActive(false, "deck", {.IsImmediate = true});
    EXPECT_FALSE(IsShown());
}

TEST_F(LoadingScreenTest, LightsItsLampSlowlyEvenWhenItComesAtOnce) {
    const auto light = [this] {
        return screen->LoadingWin()->Object().FindChild("_foreground/Lantern")->GetComponent<CanvasGroup>()->Alpha();
    };
    const LoadingScreenRequest start("start", {.IsImmediate = true, .FgDelay = 0});
    // Only the screen comes at once. Its lamp starts dark, is still on its way after 0.25 seconds
    // and fully lit by 0.55.
    EXPECT_EQ(light(), 0);
    client.Run(0.25);
    EXPECT_LT(light(), 1);
    client.Run(0.3);
    EXPECT_EQ(light(), 1);
}

TEST_F(LoadingScreenTest, TheNightIsHeardAsFarAsItIsSeen) {
    // Steps once first, so that the volume can follow the background. No sound at all counts as 0.
    auto loudness = [this] {
        client.Step();
        return PlayingSound::All().empty() ? 0 : PlayingSound::All().front().Volume;
    };
    Ask("deck", /*hasClearBg=*/true);
    client.Run(1);
    EXPECT_EQ(loudness(), 0);
    Ask("shop");
    const float whole = loudness();
    EXPECT_GT(whole, 0);
    Withdraw("deck");
    Withdraw("shop");
    // Short enough to fall into the fading, where the sound must be quieter than before but not
    // yet gone.
    client.Run(0.15);
    EXPECT_GT(loudness(), 0);
    EXPECT_LT(loudness(), whole);
}

TEST_F(LoadingScreenTest, KeepsPressesFromWhatComesUntilThatCanBeSeen) {
    const auto takesPresses = [this] { return screen->LoadingWin()->GetComponent<CanvasGroup>()->BlocksPointer(); };
    Ask("film");
    client.Run(1);
    Withdraw("film");
    client.Step();
    // One step after the last request has ended the screen still takes presses, as what lies
    // behind it can hardly be seen yet.
    EXPECT_TRUE(takesPresses());
    ASSERT_TRUE(client.RunUntil([&] { return !takesPresses(); }));
    // The presses must be let through before the fading is over, not only once the screen has
    // gone.
    EXPECT_TRUE(IsShown());
}

TEST_F(LoadingScreenTest, ShowsTheEndOfAMatchUntilItsResultOpensOutOfIt) {
    auto shows = [&](const char* part) {
        return screen->Object().FindChild("_loadingWin")->FindChild(part)->IsActive();
    };
    Afterglow::Keep({640, 120}, 60);
    Ask("scene");
    // The kept end of the match takes the place of the usual view.
    EXPECT_TRUE(shows("_afterglow") && !shows("View"));
    client.Run(0.6);
    EXPECT_TRUE(Pointer::HitAt({100, 100}).Object) << "The board behind it would take the press.";
    EXPECT_EQ(screen->Object().FindChild("_loadingWin/_foreground/Lantern")->GetComponent<CanvasGroup>()->Alpha(), 1);
    Withdraw("scene");
    // Asks before any step is run, so the screen passes from one requester to the next without
    // starting to leave.
    Ask("result");
    client.Run(2);
    EXPECT_TRUE(shows("_afterglow"));
    Withdraw("result");
    client.Run(0.4);
    // The picture is used up once the screen has gone, so the request after it gets the usual view
    // again.
    EXPECT_FALSE(IsShown() || Afterglow::IsKept());
    Ask("shop");
    EXPECT_TRUE(shows("View") && !shows("_afterglow"));
}

TEST_F(LoadingScreenTest, CallsBackInTheDark) {
    const Ref<SceneObject> black = screen->Object().FindChild("_blackout");
    bool isCalled = false;
    screen->Blackout([&] { isCalled = true; });
    // The callback has to wait until the screen is fully dark.
    EXPECT_FALSE(isCalled);
    // On a slow machine.
    for (int i = 0; i < 20 && !isCalled; i++)
        client.Step(0.05);
    EXPECT_TRUE(isCalled);
    // The loop stops at the step in which the callback ran, so this looks at that very frame; a
    // later one might already be fading.
    EXPECT_EQ(black->GetComponent<CanvasGroup>()->Alpha(), 1) << "This frame shows what the callback has changed.";
    client.Run(0.4);
    EXPECT_FALSE(black->IsActive());
}

namespace {

// A window manager with a loading screen on top and the ordinary screen switched off, for requests
// that do not end in time.
class StuckLoadingScreen : public TestWindows<> {
protected:
    StuckLoadingScreen() {
        SceneObject::Copy(AssetCache::Load<ObjectTemplate>("LoadingScreen"), Manager().GetCanvasTransform().Get());
        Find("Screen")->SetActive(false);
    }
    // Presses a button of the dialog that offers a way out.
    void Press(const char* button) {
        // Takes the last popup found, so at least one must be open.
        client.Click(Button(Manager().Object().GetComponentsInChildren<UIPopupWindow>().back(), button));
        client.Run(1);
    }
};

}  // namespace

TEST_F(StuckLoadingScreen, OffersAWayOutAfterTwentySeconds) {
    int timesGoneBack = 0;
    LoadingScreenRequest request("Quest");
    request.SetWayBack([&] { timesGoneBack++; });
    // 19 seconds are just short of the limit; two more go past it.
    client.Run(19);
    EXPECT_EQ(Manager().PopupCount(), 0);
    client.Run(2);
    EXPECT_EQ(Manager().PopupCount(), 1);
    EXPECT_TRUE(client.HasLogged("The loading screen of Quest #"));
    Press("_buttonCancel");
    // The dialog's cancel button runs the way back that the request was given, and only once.
    EXPECT_EQ(timesGoneBack, 1);
}

TEST_F(StuckLoadingScreen, WhoeverClosesTheOfferWaitsOn) {
    LoadingScreenRequest request("Quest");
    client.Run(21);
    EXPECT_EQ(Manager().PopupCount(), 1);
    client.PressKey(Key::Escape);
    // Closing the offer starts the count again: nothing after 19 seconds, a new offer after 22.
    client.Run(19);
    EXPECT_EQ(Manager().PopupCount(), 0);
    client.Run(3);
    EXPECT_EQ(Manager().PopupCount(), 1);
}

TEST_F(StuckLoadingScreen, TheOfferGoesWhenTheWaitEnds) {
    // Optional, so that the test can end the request while the offer is open.
    std::optional<LoadingScreenRequest> request;
    request.emplace("Quest");
    client.Run(21);
    EXPECT_EQ(Manager().PopupCount(), 1);
    request.reset();
    client.Run(1);
    EXPECT_EQ(Manager().PopupCount(), 0);
}

TEST_F(StuckLoadingScreen, EscapeCancelsNothingBehindIt) {
    Ref<UIPopupWindow> settings = Manager().Popup();
    Ref<SceneObject> volume = SceneObject::Make("Volume");
    volume->AddComponent<Slider>();
    settings->AddChildContent(*volume);
    settings->Show({.Object = volume, .ShowCancelBtn = true});
    client.Run(0.4);
    // The slider in the popup behind is selected, so Escape could reach that popup through it if
    // the loading screen did not hold it back.
    Selection::Set(volume);
    LoadingScreenRequest request("Language");
    client.Run(0.4);
    client.PressKey(Key::Escape);
    client.Run(0.4);
    EXPECT_EQ(Manager().PopupCount(), 1);
}

TEST_F(StuckLoadingScreen, WaitsForDownloads) {
    FakeHttp http;
    // The answer takes 60 seconds, three times the limit for an ordinary wait.
    http.Answer("GET", "/film", {.Body = std::string(10'000, 'x'), .Delay = 60});
    auto film =
        HttpRequest::Send({.Url = "http://any/film", .Timeout = 0, .File = Files::Join(Files::CacheFolder(), "film")});
    LoadingScreenRequest request("Film");
    client.Run(59);
    EXPECT_EQ(Manager().PopupCount(), 0);
    // The count starts when the download is done: 59 + 22 = 81 seconds, which is 21 after the
    // answer at 60.
    client.Run(22);
    EXPECT_EQ(Manager().PopupCount(), 1);
}
