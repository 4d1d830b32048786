/*
 * Exercises the window manager and what hangs on it: windows opened by name, passing notices,
 * dialogs about lost services, and the way Escape and Return find their receiver. Tests act on a
 * loaded scene and move time on with client.Run() or client.Step(), since loading, fading and
 * closing take frames. The Escape tests add listeners that write their names into one shared list,
 * so the list shows who was asked and in what order. A disconnect is remembered beyond its scene,
 * so tests that cause one end by calling ServiceDialogs::ForgetDisconnect().
 */
#include "ui/windows/WinManager.h"

#include "base/ClassWide.h"
#include "engine/GameTime.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/device/Device.h"
#include "engine/draw/Screen.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "services/core/PubSub.h"
#include "services/core/ServicesManager.h"
#include "tests/support/ui/TestWindows.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/loading/LoadingWin.h"
#include "ui/windows/EscapableWindow.h"
#include "ui/windows/PassingNotices.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/ServiceDialogs.h"
#include "ui/windows/UiInputController.h"

namespace {

using Names = std::vector<std::string>;

class WinManagerTest : public TestWindows<> {
protected:
    Ref<QuorrinWindow> AddWindow(const char* name, SceneObject& parent) {
        return client.Add<QuorrinWindow>(name, &parent);
    }
};

TEST_F(WinManagerTest, WindowsOpenByNameFadeAndStayLoaded) {
    Names shown;
    auto note = [&](SceneObject& window) { shown.push_back(window.Name()); };
    Manager().ShowWindow("WelcomeWin", note);
    // The second press of an impatient player.
    Manager().ShowWindow("WelcomeWin", note);
    // Active already counts a window that is still loading, while visible waits until it is there.
    EXPECT_TRUE(Manager().IsWindowActive("WelcomeWin"));
    EXPECT_FALSE(Manager().IsWindowVisible("WelcomeWin"));
    // Both calls get their callback, yet the root holds one window: the second request joined the
    // first instead of loading again.
    ASSERT_TRUE(client.RunUntil([&] { return shown.size() == 2; }));
    EXPECT_EQ(Find("_dynamicUiRoot")->ChildCount(), 1);

    // Part of the name is enough here; the window is called "WelcomeWin".
    Ref<SceneObject> window = Manager().GetWindow("Welcome");
    auto itsState = [&] { return window->GetComponent<QuorrinWindow>()->AnimState(); };
    EXPECT_EQ(itsState(), QuorrinWindow::AnimationState::FadeIn);
    client.Run(0.4);
    EXPECT_EQ(itsState(), QuorrinWindow::AnimationState::Idle);

    Manager().HideWindow("WelcomeWin");
    // A window that is fading out still counts as visible until the fade has ended.
    EXPECT_TRUE(Manager().IsWindowVisible("WelcomeWin"));
    client.Run(0.4);
    EXPECT_FALSE(Manager().IsWindowVisible("WelcomeWin"));
    Manager().ShowWindow("WelcomeWin", note);
    // No frame has run since ShowWindow(): a window that stayed loaded is shown, and its callback
    // called, within the call.
    EXPECT_EQ(shown.size(), 3u);
    EXPECT_EQ(Manager().GetWindow("WelcomeWin"), window);
}

TEST_F(WinManagerTest, AWindowThatClosesForGoodOpensAnew) {
    int timesShown = 0;
    auto note = [&](SceneObject&) { timesShown++; };
    Manager().ShowWindow("WelcomeWin", note);
    ASSERT_TRUE(client.RunUntil([&] { return timesShown == 1; }));
    Ref<SceneObject> window = Manager().GetWindow("WelcomeWin");
    Manager().HideAndDestroyWindow("WelcomeWin");
    // Stops in the middle of the closing, which is over after 0.4 seconds, so the next call meets
    // a window on its way out.
    client.Run(0.1);
    // It has put away what it showed, so a new one opens.
    Manager().ShowWindow("WelcomeWin", note);
    EXPECT_TRUE(client.RunUntil([&] { return timesShown == 2; }));
    // A Ref turns false once its object is destroyed, so the second showing came from a new
    // object.
    EXPECT_FALSE(window);
    client.Run(0.4);
    // By now the old window's closing time has passed too; its end must not take away the new
    // window of the same name.
    EXPECT_TRUE(Manager().IsWindowVisible("WelcomeWin"));
    Manager().HideAndDestroyWindow("WelcomeWin");
    client.Run(0.4);
    EXPECT_FALSE(Manager().GetWindow("WelcomeWin"));
}

TEST_F(WinManagerTest, PreloadedWindowWaitsHidden) {
    // Asked for twice on purpose: the single child counted at the end shows that both preloads and
    // the later showing share one window.
    Manager().PreloadWin("WelcomeWin");
    Manager().PreloadWin("WelcomeWin");
    // The callback renames the window, so finding it under the new name also proves that the
    // callback ran on the preloaded copy.
    Manager().ShowWindow("WelcomeWin", [](SceneObject& window) { window.SetName("WelcomeWin of the player"); });
    // The start of a name is enough.
    EXPECT_TRUE(client.RunUntil([&] { return Manager().IsWindowVisible("WelcomeWin of"); }));
    EXPECT_EQ(Find("_dynamicUiRoot")->ChildCount(), 1);
}

TEST_F(WinManagerTest, LoadedWindowOpensWithinOneFrame) {
    // The loading screen is put into the canvas so that the last line has one to ask.
    SceneObject::Copy(AssetCache::Load<ObjectTemplate>("LoadingScreen"), Manager().GetCanvasTransform().Get());
    // Loaded ahead and held in a variable, so that ShowWindow() finds the template ready and one
    // step is enough.
    auto loaded = AssetCache::Load<ObjectTemplate>("WelcomeWin");
    Manager().ShowWindow("WelcomeWin");
    client.Step();
    EXPECT_TRUE(Manager().IsWindowVisible("WelcomeWin"));
    EXPECT_FALSE(LoadingScreenManager::Instance()->IsShown());
}

TEST_F(WinManagerTest, MissingWindowLeavesNothingBehind) {
    // The callback fails the test if it is called. The returned value identifies this request and
    // is what WhenMissing() needs to tell the caller that no window will come.
    auto shown = Manager().ShowWindow("NowhereWin", [](SceneObject&) { ADD_FAILURE(); });
    bool goesOn = false;
    Manager().WhenMissing(shown, [&] { goesOn = true; });
    EXPECT_TRUE(client.RunUntil([&] { return goesOn; }));
    // The name must not stay marked as loading, or the manager would go on calling the window
    // active.
    EXPECT_FALSE(Manager().IsWindowActive("NowhereWin"));
    EXPECT_EQ(client.TakeErrors(), Names{"There is no window \"NowhereWin\"; nothing is shown."});
}

TEST_F(WinManagerTest, FrontWindowIsTheOneDrawnLast) {
    SceneObject& root = *Find("_dynamicUiRoot");
    auto shop = AddWindow("Shop", root);
    auto deck = AddWindow("Deck", root);
    EXPECT_EQ(Manager().GetForegroundWindow(), deck);
    // Cards is a window inside Shop, with a plain object between them. Shop lies behind Deck, and
    // so does all it contains.
    auto cardsInShop = AddWindow("Cards", *SceneObject::Make("Page", &shop->Object()));
    EXPECT_EQ(Manager().GetForegroundWindow(), deck);
    Manager().SetWindowAsLastSibling(shop->Object());
    // With Shop moved to the end, the answer is the inner window Cards and not Shop, because
    // children are drawn over their parent.
    EXPECT_EQ(Manager().GetForegroundWindow(), cardsInShop);
    Manager().SetWindowSiblingIndex(shop->Object(), 0);
    EXPECT_EQ(Manager().GetForegroundWindow(), deck);

    // Deeper in the tree, but in front.
    auto detail = AddWindow("Detail", *SceneObject::Make("Frame", &root));
    EXPECT_EQ(Manager().GetForegroundWindow(), detail);
    // Windows that are fading out or switched off are passed over. Detail and Deck drop out this
    // way, which leaves Cards in Shop.
    detail->SetAnimState(QuorrinWindow::AnimationState::FadeOut);
    deck->Object().SetActive(false);
    EXPECT_EQ(Manager().GetForegroundWindow(), cardsInShop);

    // This window lies outside the canvas, so there is no common ancestor whose order of children
    // could decide, and the manager logs that.
    client.Add<QuorrinWindow>("Elsewhere");
    EXPECT_TRUE(client.HasLogged("curWin:Elsewhere and foregroundWin:Cards don't have common ancestor."));
}

TEST_F(WinManagerTest, NoticesFollowEachOther) {
    PassingNotices& notices = *PassingNotices::Instance();
    // The returned text is the key for IsQueued(), which holds true while a notice waits and while
    // it is on show.
    std::string first = notices.QueueFadeOutPopup("Deck saved");
    std::string second = notices.QueueFadeOutPopup("Deck copied");
    EXPECT_EQ(client.TextOf(Ref(&Manager()), "Notice"), "Deck saved");
    // A notice is still there at 1.15 seconds and gone at 1.25. The second one starts when the
    // first ends, so it is over by about 2.5 seconds, and the last check comes at 2.55.
    client.Run(1.15);
    EXPECT_TRUE(notices.IsQueued(first));
    client.Run(0.1);
    EXPECT_FALSE(notices.IsQueued(first));
    EXPECT_EQ(client.TextOf(Ref(&Manager()), "Notice"), "Deck copied");
    client.Run(1.3);
    EXPECT_FALSE(notices.IsQueued(second));
    EXPECT_FALSE(Find("Notice")->IsActive());
}

TEST_F(WinManagerTest, BannerComesAndGoes) {
    PassingNotices& notices = *PassingNotices::Instance();
    // Takes the key of a text, not the text itself; the banner shows what the key stands for.
    notices.ShowStinger("campaign.welcome.title");
    client.Run(0.1);
    EXPECT_EQ(client.TextOf(Ref(&Manager()), "_stinger"), "Welcome");
    // The banner is still up 0.6 seconds after the call and must be gone at 1.9.
    client.Run(0.5);
    EXPECT_TRUE(Find("_stinger")->IsActive());
    client.Run(1.3);
    EXPECT_FALSE(Find("_stinger")->IsActive());
}

TEST_F(WinManagerTest, TheDemoNoticeGoesAlthoughItWasAskedForTwice) {
    PassingNotices& notices = *PassingNotices::Instance();
    notices.ShowDemoPopup();
    client.Run(0.5);
    EXPECT_TRUE(Find("_disabledForE3")->IsActive());
    // The second request comes while the notice is up. It must not leave the notice standing: 1.3
    // seconds later it has to be gone.
    notices.ShowDemoPopup();
    client.Run(1.3);
    EXPECT_FALSE(Find("_disabledForE3")->IsActive());
}

TEST_F(WinManagerTest, ResizeIsToldOnce) {
    int calls = 0;
    Manager().OnResize.Add([&] { calls++; });
    // A frame without a change of size must tell nobody.
    client.Step();
    EXPECT_EQ(calls, 0);
    Screen::SetSize(1600, 900);
    // Runs on for a while after the change, so that a repeated call would be counted.
    client.Run(0.1);
    EXPECT_EQ(calls, 1);
}

TEST_F(WinManagerTest, LostConnectionIsExplained) {
    constexpr struct {
        DisconnectReason Reason;
        const char* Text;
        bool OffersExit;
    } rows[] = {
        {DisconnectReason::IdleDisconnect, "You were away for a while, so we put out the lamp.", true},
        {DisconnectReason::LoggedInElsewhere, "Your account was opened on another device.", true},
        {DisconnectReason::ServicesDown,
         "We can't reach the game's servers. Please check your connection and try again.", false},
    };
    for (const auto& row : rows) {
        LoadScene();
        // The first reason decides the text. The second call brings another reason in two of the
        // rows and must neither change the dialog nor open one more.
        ServicesManager::Handlers->Disconnect(ServiceEnum::Friends, row.Reason, 0);
        // Several services lose the connection at once.
        ServicesManager::Handlers->Disconnect(ServiceEnum::Count, DisconnectReason::ServicesDown, 0);
        Ref<UIPopupWindow> popup = SceneObject::FindAll<UIPopupWindow>().front();
        EXPECT_EQ(client.TextOf(popup, "_genericBodyText"), row.Text);
        // The cancel button serves as the way out of the game and is missing when the servers
        // cannot be reached.
        EXPECT_EQ(Button(popup, "_buttonCancel")->IsActive(), row.OffersExit);
        client.PressKey(Key::Escape);
        EXPECT_EQ(Manager().PopupCount(), 1) << "There is no way round the restart.";
        // Without this the remembered disconnect would follow into the scene of the next row and
        // hide that row's reason.
        ServiceDialogs::ForgetDisconnect();
    }
}

TEST_F(WinManagerTest, ReconnectStartsTheClientAnew) {
    ServicesManager::Handlers->Disconnect(ServiceEnum::General, DisconnectReason::IdleDisconnect, 0);
    client.Run(2);
    client.Click(Button(SceneObject::FindAll<UIPopupWindow>().front(), "_buttonConfirm"));
    client.Run(1);
    EXPECT_EQ(Scenes::Active(), "RebootScene");
    ServiceDialogs::ForgetDisconnect();
}

TEST_F(WinManagerTest, EachFailedCallIsToldAtOnce) {
    for (int calls = 1; calls <= 2; calls++) {
        ServicesManager::Handlers->ServiceUnavailable(ServiceEnum::Shop);
        // Unlike disconnects, which share one dialog, failed calls open one each: the count is 1
        // after the first and 2 after the second.
        EXPECT_EQ(Manager().PopupCount(), calls);
    }
}

TEST_F(WinManagerTest, UnansweredDisconnectFollowsIntoTheNextScene) {
    client.Add<ServicesManager>();
    // The message arrives before the scene is loaded anew, and nobody answers its dialog. The new
    // scene has to show it again by itself.
    PubSub::CreatePushNotification("logged_in_elsewhere");
    LoadScene();
    client.Run(0.1);
    EXPECT_EQ(Manager().PopupCount(), 1);

    // Once forgotten, the disconnect must not come back with the next scene.
    ServiceDialogs::ForgetDisconnect();
    LoadScene();
    client.Run(0.1);
    EXPECT_EQ(Manager().PopupCount(), 0);
}

// --- Escape ---

class EscapeListener : public UiInputController::EscHandler {
public:
    // A listener takes part from its construction until its destruction, so the scope of the
    // variable decides how long it is asked. It keeps a reference to the list, which therefore has
    // to outlive it.
    EscapeListener(std::string name, Names& asked, bool takesIt = true)
        : _name(std::move(name)), _takesIt(takesIt), _asked(asked) {}
    // Returning false passes the key on to the next older listener; returning true ends the round.
    bool HandleEscape() override {
        _asked.push_back(_name);
        return _takesIt;
    }

private:
    std::string _name;
    bool _takesIt;
    Names& _asked;
};

class EscapeTest : public WinManagerTest {
protected:
    EscapeTest() {
        // The start menu would open its window, which wants Escape too.
        controller.OnOptions.RemoveAll();
        controller.OnOptions.Add([this] { heard.push_back("options"); });
    }
    // Who hears of it, in that order.
    Names Escape() {
        // Emptied before the press, so that the result holds the names of this one press.
        heard.clear();
        client.PressKey(Key::Escape);
        return heard;
    }

    UiInputController& controller = *Manager().GetUiInputController();
    Names heard;
};

TEST_F(EscapeTest, GoesToTheNewestThatWantsIt) {
    EXPECT_EQ(Escape(), Names{"options"});
    EscapeListener menu("menu", heard);
    {
        // The newest is asked first and declines, then the menu takes the key, and the options are
        // not reached. After the block the overlay is gone and the menu is asked first.
        EscapeListener overlay("overlay", heard, /*takesIt=*/false);
        EXPECT_EQ(Escape(), (Names{"overlay", "menu"}));
    }
    EXPECT_EQ(Escape(), Names{"menu"});
}

TEST_F(EscapeTest, StopsAtAQuestion) {
    EscapeListener menu("menu", heard);
    auto question = client.Add<EscapableWindow>("Question", Find("_dynamicUiRoot").Get());
    {
        // Even a listener newer than the question is left out, so the press ends at the options.
        EscapeListener late("late", heard);
        EXPECT_EQ(Escape(), Names{"options"}) << "A question stays, and nothing behind it is asked.";
    }
    EXPECT_TRUE(controller.IsCovered(*Find("Screen")) && !controller.IsCovered(question->Object()));
    // Switching the question off is enough to let the listeners hear again; it need not be
    // destroyed.
    question->Object().SetActive(false);
    EXPECT_EQ(Escape(), Names{"menu"});
}

TEST_F(EscapeTest, IsOnlyForTheDialogUntilThatHasClosed) {
    EscapeListener menu("menu", heard);
    Ref<UIPopupWindow> popup = Manager().Popup();
    popup->Show({.ConfirmBtnText = "OK"});
    // Escape does not close a dialog with a single "OK". The press goes to the options, and the
    // menu behind stays unasked.
    EXPECT_EQ(Escape(), Names{"options"});
    popup->Hide();
    EXPECT_EQ(Escape(), Names{"options"}) << "Also while the dialog is closing.";
    client.Run(0.4);

    popup = Manager().Popup();
    int hides = 0;
    popup->Show({.ClickingBackgroundTriggersHide = true, .HideCallback = [&] { hides++; }});
    // This dialog may be closed by Escape and uses the press up, so neither the options nor the
    // menu hear of it. The second press must not hide it again, which the count of 1 confirms.
    EXPECT_EQ(Escape(), Names{});
    EXPECT_EQ(Escape(), Names{}) << "The dialog is still closing.";
    client.Run(0.4);
    EXPECT_EQ(hides, 1);
    EXPECT_EQ(Escape(), Names{"menu"});
}

TEST_F(EscapeTest, ReachesNothingBehindTheLoadingScreen) {
    EscapeListener menu("menu", heard);
    SceneObject::Copy(AssetCache::Load<ObjectTemplate>("LoadingScreen"), Manager().GetCanvasTransform().Get());
    // Shows the loading screen directly, with no real loading behind it. Even the options must
    // stay silent then.
    LoadingScreenManager::Instance()->LoadingWin()->Object().SetActive(true);
    EXPECT_EQ(Escape(), Names{}) << "A match begins behind the loading screen.";
}

TEST_F(WinManagerTest, AFieldKeepsReturnButNotEscape) {
    int options = 0, enters = 0;
    Manager().GetUiInputController()->OnOptions.Add([&] { options++; });
    Manager().GetUiInputController()->OnEnter.Add([&] { enters++; });
    auto field = client.Add<TextField>("Chat", Find("_dynamicUiRoot").Get());
    field->Focus();
    client.Step();
    client.PressKey(Key::Return);
    EXPECT_EQ(enters, 0);
    // Focused again, so that the check of Escape starts from a focused field whatever Return did
    // to it.
    field->Focus();
    client.Step();
    client.PressKey(Key::Escape);
    EXPECT_EQ(options, 1);
    field->Unfocus();
    // OnEnter stays silent for the Enter key of the number pad, even with no field focused. Only
    // the Return that follows raises the count.
    client.PressKey(Key::KeypadEnter);
    EXPECT_EQ(enters, 0);
    client.PressKey(Key::Return);
    EXPECT_EQ(enters, 1);
}

TEST_F(WinManagerTest, PressedButtonIsNotSelectedAnyMore) {
    client.Click(Find("Screen/StartMenu/_exitButton"));
    EXPECT_EQ(Manager().PopupCount(), 1);
    // If the exit button had kept the selection, Return would press it again and open a second
    // dialog.
    client.PressKey(Key::Return);
    EXPECT_EQ(Manager().PopupCount(), 1);
}

TEST_F(WinManagerTest, ReturnIsOnlyForTheDialogThatCoversASelectedToggle) {
    auto toggle = client.Add<Toggle>("Agree", Find("_dynamicUiRoot").Get());
    // A selected toggle would flip on Return, which is how the test notices a key that gets past
    // the dialog.
    toggle->Select();
    int enters = 0;
    Manager().GetUiInputController()->OnEnter.Add([&] { enters++; });
    Manager().Popup()->Show({.ConfirmBtnText = "OK"});
    client.Run(0.5);
    client.PressKey(Key::Return);
    client.Run(0.5);
    EXPECT_EQ(Manager().PopupCount(), 0);
    // The one press confirms the dialog and is announced through OnEnter a single time.
    EXPECT_EQ(enters, 1);
    EXPECT_FALSE(toggle->IsOn());
}

}  // namespace
