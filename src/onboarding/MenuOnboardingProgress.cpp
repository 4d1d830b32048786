#include "onboarding/MenuOnboardingProgress.h"

#include "app/landing/MainMenu.h"
#include "app/landing/MainMenuLandingWin.h"
#include "config/GameManager.h"
#include "engine/Bound.h"
#include "engine/GameTime.h"
#include "menu/StateMachine.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "menu/overlay/MainMenuOverlayController.h"
#include "onboarding/menu/MenuOnboardingDoinkerManager.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Quests.h"
#include "ui/PubSubHandlerLifecycleHandler.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

using enum DoinkerClientEventType;

constexpr float MaxWaitForTargetStabilizeTime_ = 1.5f;
constexpr float GreetingDelay = 1;

DESCRIBE(MenuOnboardingProgress) {
    FIELD(MenuStateMachine);
}

// --- Flags and hints ---

bool MenuOnboardingProgress::Has(Flag flag) {
    auto services = ServicesManager::Instance();
    return services && services->Profile && services->Profile->HasOnboardingProgress(flag);
}

void MenuOnboardingProgress::Request(Flag flag) {
    ServicesManager::Instance()->Profile->SetOnboardingProgress(flag, [](const auto&) {});
}

bool MenuOnboardingProgress::IsOnboardingComplete() const {
    for (int32_t flag = 1; flag < int32_t(Flag::Count); flag++) {
        if (!Has(Flag(flag)))
            return false;
    }
    return true;
}

bool MenuOnboardingProgress::HasAnyVisibleDoinkers() const {
    return _doinkerManager->HasAnyVisibleDoinkers();
}

// A hint that still waits for its target would come after the one that is to end it.
void MenuOnboardingProgress::Raise(HintEvent event, std::initializer_list<Anchor> anchors) {
    _targetWait.Stop();
    _doinkerManager->HandleOnClientEvent(event, anchors);
}

bool MenuOnboardingProgress::RaiseOnce(Flag flag, HintEvent event, std::initializer_list<Anchor> anchors) {
    if (Has(flag))
        return false;
    Raise(event, anchors);
    Request(flag);
    return true;
}

Routine MenuOnboardingProgress::RaiseWhenAtRest(HintEvent event, Anchor anchor) {
    const Target& target = anchor.second;
    const float end = GameTime::Now() + MaxWaitForTargetStabilizeTime_;
    for (Vector3 last; target && target->Position() != last && GameTime::Now() < end;) {
        last = target->Position();
        co_await NextFrame();
    }
    if (target)
        Raise(event, {anchor});
}

// --- Life ---

void MenuOnboardingProgress::OnRegistration() {
    _doinkerManager = GetComponent<MenuOnboardingDoinkerManager>();
    MenuStateMachine->OnStateEntered.Add(this, &MenuOnboardingProgress::HandleOnStateEntered);
    MenuStateMachine->OnStateExited.Add(this, &MenuOnboardingProgress::HandleOnStateExited);
}

Routine MenuOnboardingProgress::SetUpTutorials() {
    co_await WaitUntil([] { return bool(ServicesManager::Instance()); });
    PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object())->RegisterHandler(
        "campaigns_refresh", Bound(this, &MenuOnboardingProgress::HandleOnCampaignsRefresh));
    co_await WaitUntil([] {
        auto services = ServicesManager::Instance();
        return services && services->Profile && services->Profile->IsReady() && GameManager::Instance().HasCards();
    });
    if (CheckProgres_IsShopTutorialComplete())
        _shopTutorialProgress.SkipAll();
    if (CheckProgres_IsPackOpenTutorialComplete())
        _packOpenTutorialProgress.SkipAll();
    if (CheckProgress_IsDeckBuilderNoviceComplete())
        _deckBuilderNoviceTutorialProgress.SkipAll();
    if (CheckProgress_IsDeckBuilderAdvancedComplete())
        _deckBuilderAdvancedTutorialProgress.SkipAll();
    if (!IsOnboardingComplete())
        _doinkerManager->Init(PopulateDoinkerEvents());
}

void MenuOnboardingProgress::HandleOnStateEntered(SceneObject& state) {
    if (auto menu = state.GetComponent<MainMenu>())
        _playWin = menu->GetPlayWin();
}

void MenuOnboardingProgress::HandleOnStateExited(SceneObject& state) {
    if (state.Name() == "DeckEditorState")
        ResetUnfinishedDeckBuilderTutorials();
    else if (state.Name() == "PackOpenState")
        Raise(Menu_ExitPackOpenState);
    _greeting.Stop();
    _targetWait.Stop();
    _doinkerManager->DeactivateAllActiveDoinkers();
}

bool MenuOnboardingProgress::IsInMainMenu() const {
    const Ref<SceneObject>& state = MenuStateMachine->CurrentState();
    return state && state->GetComponent<MainMenu>();
}

Routine MenuOnboardingProgress::WithLandingWin(std::function<void(MainMenuLandingWin&)> action) {
    auto find = [] { return WinManager::Instance()->GetWindow(MainMenu::GetLandingWinName()); };
    co_await WaitUntil([this, find] { return IsInMainMenu() && find(); });
    action(*find()->GetComponent<MainMenuLandingWin>());
}

// --- The first visit of the menu ---

void MenuOnboardingProgress::OnEnterMainMenuState() {
    const bool hasNewArena = Has(Flag::HasUnlockedVersusArena) && !Has(Flag::HasSeenVersusArenaUnlockMsg);
    if (!CheckProgress_IsMainMenuUnlocked() || (CheckProgress_HasSeenMainMenu() && !hasNewArena))
        return;
    _greeting.Stop();
    _greeting = StartRoutine(GreetInMainMenu());
}

Routine MenuOnboardingProgress::GreetInMainMenu() {
    co_await WaitSeconds(GreetingDelay);
    if (!IsInMainMenu())
        co_return;
    if (CheckProgress_HasSeenMainMenu()) {
        WinManager::Instance()->Popup()->Show({.TitleText = Localized("feature.unlockReward.title"),
                                               .BodyText = Localized("feature.unlockReward.description.versusArena"),
                                               .ConfirmBtnText = Localized("common.dialog.ok"),
                                               .HideCallback = [] { Request(Flag::HasSeenVersusArenaUnlockMsg); }});
        co_return;
    }
    auto modal = WinManager::Instance()->PreloadWin("MainMenuWelcomeModal");
    co_await modal;
    if (Ref<SceneObject> content = modal.Value())
        co_await WithLandingWin([&](const MainMenuLandingWin& landing) { ShowWelcomeModal(*content, landing); });
}

// The hint comes after the dialog, so that it lies in front of it.
void MenuOnboardingProgress::ShowWelcomeModal(SceneObject& content, const MainMenuLandingWin& landing) {
    Ref<UIPopupWindow> popup = WinManager::Instance()->Popup();
    popup->SetTitleText(Localized("tutorial.unlockMainMenu.title"));
    popup->SetConfirmButtonText(Localized("common.dialog.ok"));
    popup->SetConfirmCallback(Bound(this, [this] {
        Raise(Menu_MainMenuWelcomePopupClosed);
        TryStartDailyQuestTutorial();
    }));
    popup->AddChildContent(content);
    popup->Show(UIPopupWindow::Content{.Object = &content, .ShowConfirmBtn = true});

    Target profile = MainMenuNavManager::Instance()->GetMajorNavTabTransform(MainMenuNavData::Id::Profile);
    RaiseOnce(Flag::HasSeenMainMenu, Menu_EnterMainMenuState,
              {{TargetType::Menu_MainMenuState_ProfileButton, profile},
               {TargetType::Menu_PlayBtn, landing.GetMenuPlayBtnTransform()}});
}

bool MenuOnboardingProgress::TryStartDailyQuestTutorial() {
    if (Has(Flag::IsDailyQuestTutorialComplete))
        return false;
    auto overlay = MainMenuOverlayController::Instance();
    Raise(Menu_DailyQuestTutorialStarted,
          {{TargetType::Menu_DailyQuests, overlay ? overlay->GetDailyQuestTransform() : nullptr}});
    // Daily ones come only with the unlocked menu.
    ServicesManager::Instance()->Quests->Refresh();
    _greeting = StartRoutine(ShowQuestsAfterHints());
    return true;
}

Routine MenuOnboardingProgress::ShowQuestsAfterHints() {
    co_await WithLandingWin([](MainMenuLandingWin& landing) { landing.SetBtnsInteractable(true, true, true); });
    Answer<HTTPUtils::BaseResult> answered;
    ServicesManager::Instance()->Profile->SetOnboardingProgress(Flag::IsDailyQuestTutorialComplete, answered);
    co_await answered;
    co_await WaitUntil([this] { return !HasAnyVisibleDoinkers(); });
    Ref<SceneObject> landing = WinManager::Instance()->GetWindow(MainMenu::GetLandingWinName());
    if (landing && landing->IsActive())
        MainMenu::ShowQuestWin(true, nullptr);
}
