#include "onboarding/MenuOnboardingProgress.h"

#include "engine/Bound.h"
#include "engine/input/Mouse.h"
#include "engine/input/Touches.h"
#include "menu/StateMachine.h"
#include "menu/hints/MenuHints.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "menu/overlay/MainMenuOverlayController.h"
#include "onboarding/LandingPage.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Quests.h"
#include "social/quests/QuestWin.h"
#include "ui/PubSubHandlerLifecycleHandler.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

using enum DoinkerClientEventType;
using TargetType = DoinkerArrowTargetType;

constexpr float GreetingDelay = 1;

DESCRIBE(MenuOnboardingProgress, MenuStateMachine);

void MenuOnboardingProgress::OnRegistration() {
    MenuStateMachine->OnStateExited.Add(this, [this](SceneObject&) { _greeting.Stop(); });
}

Routine MenuOnboardingProgress::ListenForCampaigns() {
    co_await WaitUntil([] { return bool(ServicesManager::Instance()); });
    PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object())->RegisterHandler(
        "campaigns_refresh", Bound(this, &MenuOnboardingProgress::HandleOnCampaignsRefresh));
}

// --- The first visit of the menu ---

static bool HasNewArena() {
    using NewPlayer::Flag;
    return NewPlayer::Has(Flag::HasUnlockedVersusArena) && !NewPlayer::Has(Flag::HasSeenVersusArenaUnlockMsg);
}

void MenuOnboardingProgress::OnEnterMainMenuState() {
    const bool isFirstVisit = !NewPlayer::CheckProgress_HasSeenMainMenu();
    if (!NewPlayer::CheckProgress_IsMainMenuUnlocked() || !(isFirstVisit || HasNewArena()))
        return;
    _greeting.Stop();
    _greeting = StartRoutine(GreetInMainMenu());
}

// False as soon as the player begins to leave, although the page may stay a while.
static bool IsInMenu() {
    return LandingPage::IsOpen() && StateMachine::Current()->IsCurrent();
}

Routine MenuOnboardingProgress::GreetInMainMenu() {
    co_await WaitSeconds(GreetingDelay);
    // The backend may have confirmed the first visit only now.
    if (NewPlayer::CheckProgress_HasSeenMainMenu()) {
        if (HasNewArena())
            Notices::Insist({.TitleText = Localized("feature.unlockReward.title"),
                             .BodyText = Localized("feature.unlockReward.description.versusArena"),
                             .HideCallback = [] { NewPlayer::Request(Flag::HasSeenVersusArenaUnlockMsg); }});
        co_return;
    }
    co_await WaitUntil(&IsInMenu);
    auto show = [this](SceneObject& content) {
        // The player may have gone elsewhere while it was loaded.
        if (IsInMenu())
            ShowWelcomeModal(content);
        else
            content.SetActive(false);
    };
    WinManager::Instance()->ShowWindow("MainMenuWelcomeModal", Bound(this, show));
}

void MenuOnboardingProgress::ShowWelcomeModal(SceneObject& content) {
    Ref<UIPopupWindow> popup = WinManager::Instance()->Popup();
    popup->SetTitleText(Localized("tutorial.unlockMainMenu.title"));
    popup->SetConfirmButtonText(Localized("common.dialog.ok"));
    popup->SetHideCallback(Bound(this, [this] {
        MenuHints::Instance()->Raise(Menu_MainMenuWelcomePopupClosed);
        TryStartDailyQuestTutorial();
    }));
    popup->Show(UIPopupWindow::Content{.Object = &content, .ShowConfirmBtn = true});
    // After the dialog, so that the hint lies in front of it.
    MenuHints::Instance()->RaiseOnce(
        Flag::HasSeenMainMenu, Menu_EnterMainMenuState,
        {{TargetType::Menu_MainMenuState_ProfileButton,
          MainMenuNavManager::Instance()->GetMajorNavTabTransform(MainMenuNavData::Id::Profile)},
         {TargetType::Menu_PlayBtn, LandingPage::GetMenuPlayBtnTransform()}});
}

bool MenuOnboardingProgress::TryStartDailyQuestTutorial() {
    if (NewPlayer::Has(Flag::IsDailyQuestTutorialComplete))
        return false;
    auto overlay = MainMenuOverlayController::Instance();
    MenuHints::Instance()->Raise(
        Menu_DailyQuestTutorialStarted,
        {{TargetType::Menu_DailyQuests, overlay ? overlay->GetDailyQuestTransform() : nullptr}});
    // Daily quests come only with the unlocked menu.
    Services().Quests->Refresh();
    LandingPage::SetBtnsInteractable({.Misc = true, .Store = true, .Events = true});
    _greeting = StartRoutine(ShowQuestsAfterHints());
    return true;
}

Routine MenuOnboardingProgress::ShowQuestsAfterHints() {
    Answer<HTTPUtils::BaseResult> answered;
    Services().Profile->SetOnboardingProgress(Flag::IsDailyQuestTutorialComplete, answered);
    co_await answered;
    co_await WaitUntil([] { return !MenuHints::HasAnyVisibleDoinkers(); });
    // A new hint outlasts a press, which may have led on to a match.
    if (!LandingPage::IsInSight())
        co_return;
    // The press that ends the hint is also for the button below, which hears of it when it is let go.
    co_await WaitUntil([] { return !Mouse::IsHeld(MouseButton::Left) && Touches::Count() == 0; });
    // With an end, though an empty one: the window has come by itself, and Escape leaves it open.
    if (IsInMenu())
        QuestWin::ShowQuestWin(true, [] {});
}
