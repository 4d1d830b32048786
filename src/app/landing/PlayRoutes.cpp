/*
 * Leads the player from the landing page, quick play or a quest to a kind of match.
 * `ShowPlayFlowWin` opens the choice of a mode, whose buttons `ListenTo` ties to the handlers
 * here; these either open the play window through `OpenPlayWin` or change to another state. The
 * sub state and the last mode in the settings are updated along the way, and closing or cancelling
 * resets both. Loading and blackouts finish later, so the callbacks compare `_visit` with the
 * number they captured.
 */
#include <algorithm>

#include "app/landing/MainMenu.h"
#include "base/Format.h"
#include "base/Log.h"
#include "collection/DeckEditorState.h"
#include "config/match/MatchMode.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "menu/StateMachine.h"
#include "menu/hints/NewPlayer.h"
#include "menu/navigation/MainMenuNavData.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "menu/overlay/MainMenuOverlayController.h"
#include "modes/arena/SoloArena.h"
#include "modes/landing/VersusLandingState.h"
#include "modes/play/MatchSeekingWin.h"
#include "modes/play/PlayFlowWin.h"
#include "modes/play/PlayWin.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Arena.h"
#include "services/features/progress/Campaign.h"
#include "services/features/progress/CampaignService.h"
#include "services/features/progress/Profile.h"
#include "store/shop/PurchaseController.h"
#include "story/StoryState.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsData.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

namespace {

using MainMenuNavData::SlideStyle;
using Progress = Profile::OnboardingProgressType;

constexpr const char* PlayFlowWindow = "PlayFlowWin";

void SetLastMode(PlayModeType mode) {
    SettingsManager::Instance()->LastPlayModeTypeWithPlayWinVisible = mode;
}

bool Has(Progress progress) {
    return ServicesManager::Instance()->Profile->HasOnboardingProgress(progress);
}

}  // namespace

// --- From the landing page ---

void MainMenu::HandleOnPlay() {
    // The member function is handed over as an action, and is called on the window once that has
    // been loaded and is being shown.
    ShowPlayFlowWin(&PlayFlowWin::ShowPlayModeSelect, true);
}

void MainMenu::HandleOnSoloPlay() {
    MainMenuNavManager::Instance()->SetNavIds(NavId::Solo, NavId::Solo_Practice, SlideStyle::Normal);
}

void MainMenu::HandleOnVersusPlay() {
    SetLastMode(PlayModeType::CasualPlay);
    MainMenuNavManager::Instance()->SetNavIds(NavId::Versus, NavId::Vs_Casual, SlideStyle::Normal);
}

void MainMenu::HandleOnEventsWidget() {
    MainMenuNavManager::Instance()->SetNavIds(NavId::Events, NavId::Invalid, SlideStyle::Normal);
}

void MainMenu::HandleOnEventsWidgetReward() {
    MainMenuNavManager& navigation = *MainMenuNavManager::Instance();
    navigation.SetNavIds(NavId::Events, NavId::Invalid, SlideStyle::Normal);
    // That tab is there only while an event is on.
    if (navigation.MajorNavId() == NavId::Events)
        navigation.RefreshCurrentMajorSubNavList(NavId::Events_WinRewards, true);
}

// --- The choice of a mode ---

void MainMenu::ShowPlayFlowWin(PlayFlowAction onComplete, bool blackoutTransition) {
    // The number of the visit is captured with the callback. If the player opens the choice in
    // visit 3 and the answer comes in visit 4, it is dropped instead of opening a window nobody
    // asked for.
    auto show = Bound(this, [this, onComplete, visit = _visit] {
        // Looked up again rather than carried over from the load, because a blackout may lie
        // between, in which the window can have been destroyed.
        Ref<SceneObject> window = WinManager::Instance()->GetWindow(PlayFlowWindow);
        if (!window || visit != _visit)
            return;
        PlayFlowWin& playFlow = *window->GetComponent<PlayFlowWin>();
        ListenTo(playFlow);
        AnimationUtils::PlayFadeInAnimation(*window);
        // Without an action no step is chosen, and the window appears as it is. The way back from
        // the play window uses this.
        if (onComplete)
            onComplete(playFlow);
    });
    auto loaded = [this, show, blackoutTransition, visit = _visit](SceneObject&) {
        if (visit != _visit)
            return;
        // The sub state is set before the blackout, not after it, so listeners learn of the change
        // at once.
        OnSubStateChanged(PlayFlowWindow);
        if (blackoutTransition)
            LoadingScreenManager::Blackout(show);
        else
            show();
    };
    // A window that still exists takes the same path as a freshly loaded one, through `loaded`, so
    // sub state, blackout and listeners are treated alike.
    if (Ref<SceneObject> window = WinManager::Instance()->GetWindow(PlayFlowWindow)) {
        // It may be fading out to be destroyed.
        Tween::StopAll(*window);
        return loaded(*window);
    }
    WinManager::Instance()->PreloadWin(PlayFlowWindow, Bound(this, loaded));
}

void MainMenu::ListenTo(PlayFlowWin& window) {
    // The window may be shown many times before it is destroyed, and each showing comes through
    // here. Removing the old handlers first keeps one press from running a handler twice. It also
    // removes anybody else's handlers on these events.
    auto replace = [this](auto& event, auto handler) {
        event.RemoveAll();
        event.Add(this, handler);
    };
    replace(window.OnClose, &MainMenu::HandleOnPlayModeSelectCancel);
    replace(window.OnPracticeDifficultyPressed, &MainMenu::HandleOnPracticeDifficultySelected);
    replace(window.OnStoryPressed, &MainMenu::HandleOnStoryPicked);
    replace(window.OnPuzzlePressed, &MainMenu::HandleOnPuzzlePicked);
    replace(window.OnSoloArenaPressed, &MainMenu::HandleOnSoloArena);
    replace(window.OnCasualPressed, &MainMenu::HandleOnCasualPlayPressed);
    replace(window.OnRankedPressed, &MainMenu::HandleOnRankedPlay);
    replace(window.OnVersusArenaPressed, &MainMenu::HandleOnVsArena);
    replace(window.OnQuickplayPressed, &MainMenu::HandleOnQuickPlay);
}

void MainMenu::HidePlayFlowWin() {
    // Only hidden, so that `HandleOnPlayWinBack` can show it again. Cancelling destroys it
    // instead.
    WinManager::Instance()->HideWindow(PlayFlowWindow);
}

void MainMenu::HandleOnPlayModeSelectCancel() {
    WinManager::Instance()->HideAndDestroyWindow(PlayFlowWindow);
    OnSubStateChanged("");
    SetLastMode(PlayModeType::None);
}

void MainMenu::HandleOnQuickPlay() {
    using Mode = SettingsData::PlayMode;
    // A setting that fits no case is logged and nothing opens; the player stays where they are.
    auto refuse = [](const char* setting, auto value) {
        Log::Error(Format("HandleOnQuickplay() unsupported {0}:{1}", setting, value));
    };
    const Mode mode = SettingsManager::Instance()->GetValidQuickPlayMode();
    const SettingsData last = SettingsManager::Instance()->GetSettings();
    // The cases go through the same handlers as the buttons, so the demo's refusals, the versus
    // warning and the locks on the arenas hold for quick play too.
    switch (mode) {
        case Mode::Practice:
            // The range check relies on the order of the enum: every level must lie between
            // `Novice` and `Expert`.
            if (last._quickplayPracticeMode < SettingsData::PracticeMode::Novice ||
                last._quickplayPracticeMode > SettingsData::PracticeMode::Expert)
                return refuse("_quickplayPracticeMode", last._quickplayPracticeMode);
            return HandleOnPracticeDifficultySelected(last._quickplayPracticeMode);
        case Mode::Versus:
            if (last._quickplayVersusMode == SettingsData::VersusMode::Ranked)
                return HandleOnRankedPlay();
            if (last._quickplayVersusMode == SettingsData::VersusMode::Casual)
                return HandleOnCasualPlayPressed();
            return refuse("_quickplayVersusMode", last._quickplayVersusMode);
        case Mode::Arena:
            if (last._quickplayArenaMode == SettingsData::ArenaMode::Versus)
                return HandleOnVsArena();
            if (last._quickplayArenaMode == SettingsData::ArenaMode::Solo)
                return HandleOnSoloArena();
            return refuse("_quickplayArenaMode", last._quickplayArenaMode);
        case Mode::Campaign:
            return ContinueCampaign(last._quickplayCampaignId, last._quickplayCampaignActId);
        case Mode::Event:
            return HandleOnEventsWidget();
        default:
            return refuse("quickplayMode", mode);
    }
}

// --- Practice, casual and ranked ---

void MainMenu::OpenPlayWin(PlayModeType mode) {
    // This only prepares the change. The caller must then show `_playWin` for its mode, or the
    // player is left with neither window.
    HidePlayFlowWin();
    // `WatchMatchSeek` compares the sub state with this very name, so the two must stay the same.
    OnSubStateChanged("PlayWin");
    SetLastMode(mode);
}

void MainMenu::HandleOnPracticeDifficultySelected(SettingsData::PracticeMode difficulty) {
    OpenPlayWin(PlayModeType::Practice);
    _playWin->ShowForPracticeMode(difficulty);
}

void MainMenu::HandleOnRankedPlay() {
    // Ranked play is refused in the demo; casual play has no such check.
    if (!RefusesInDemo())
        OpenVersusPlayWin(PlayModeType::RankedPlay);
}

void MainMenu::HandleOnCasualPlayPressed() {
    OpenVersusPlayWin(PlayModeType::CasualPlay);
}

void MainMenu::OpenVersusPlayWin(PlayModeType mode) {
    // Wrapped up as an action because the warning may come first. It then runs only when the
    // player confirms.
    auto open = Bound(this, [this, mode] {
        OpenPlayWin(mode);
        if (mode == PlayModeType::RankedPlay)
            _playWin->ShowForRankedPlay();
        else
            _playWin->ShowForCasualPlay();
    });
    if (ShouldShowVersusWarning())
        ShowVersusWarning(open);
    else
        open();
}

bool MainMenu::ShouldShowVersusWarning() {
    ServicesManager& services = *ServicesManager::Instance();
    // Completion is asked for only when the campaign service is ready. Until then the campaign
    // counts as unfinished, and a player who hasn't seen the warning gets it.
    if (Has(Progress::HasSeenEarlyVsWarning) ||
        (services.Campaign->IsReady() &&
         CampaignService::IsCampaignComplete(NewPlayer::GetOnboardingCampaignId(), false)))
        return false;
    // The question has a side effect: the warning is marked as seen before it is shown, so a
    // player who declines counts as warned too. Call this only where a true answer really leads to
    // the warning.
    services.Profile->SetOnboardingProgress(Progress::HasSeenEarlyVsWarning, [](const auto&) {});
    return true;
}

void MainMenu::ShowVersusWarning(Action onLetsGo) {
    // No callback is given for cancelling, so declining starts nothing and leaves the choice of a
    // mode in place.
    WinManager::Instance()->Popup()->Show({.TitleText = Localized("early.versus.bumper.title"),
                                           .TopBodyText = Localized("early.versus.bumper.text"),
                                           .ImageType = UIPopupWindow::GenericImageType::NoImage,
                                           .ConfirmBtnText = Localized("early.versus.bumper.yes"),
                                           .CancelBtnText = Localized("early.versus.bumper.no"),
                                           .ConfirmCallback = std::move(onLetsGo)});
}

void MainMenu::TriggerSeasonRollover(State& currentState) {
    const auto& ratings = ServicesManager::Instance()->Profile->ProfileDescription().ratings;
    // Players without a rating for this mode stay where they are. The change is asked of the state
    // passed in, which needn't be the main menu.
    if (std::ranges::count(ratings, "rankedPvP", &ProfileRating::ratingMode) > 0)
        currentState.ChangeState("SeasonRolloverState");
}

// --- Arenas ---

void MainMenu::HandleOnSoloArena() {
    EnterArena("SoloArena", Has(Progress::HasUnlockedSoloArena), "mainMenu.message.unlockSoloArena");
}

void MainMenu::HandleOnVsArena() {
    EnterArena("VersusArena", Has(Progress::HasUnlockedVersusArena), "playModeSelect.unlock.versusArena");
}

void MainMenu::EnterArena(const std::string& state, bool isUnlocked, const char* lockedKey) {
    if (RefusesInDemo())
        return;
    // The check comes before anything is hidden, so after the message about the lock the player
    // still has the choice of a mode.
    if (!isUnlocked)
        return WinManager::Instance()->Popup()->Show(
            {.TitleText = Localized("adventure.choice.description.conquestError.title"),
             .BodyText = Localized(lockedKey),
             .ConfirmBtnText = Localized("common.dialog.ok"),
             .ShowCloseBtn = true,
             .ClickingBackgroundTriggersHide = true});
    HidePlayFlowWin();
    ServicesManager::Instance()->Arena->Refresh();
    ChangeState(state);
}

void MainMenu::HandleOnArena() {
    if (RefusesInDemo())
        return;
    const bool hasSolo = Has(Progress::HasUnlockedSoloArena), hasVersus = Has(Progress::HasUnlockedVersusArena);
    // This is the message for a player with neither arena. It has no callbacks, so confirming
    // leads nowhere; the blocks below turn it into a choice.
    UIPopupWindow::Message message{.TitleText = "Temp Arena Select",
                                   .BodyText = "Play more story to unlock Solo and Versus Arena.",
                                   .ConfirmBtnText = Localized("common.dialog.ok"),
                                   .ShowCloseBtn = true,
                                   .ClickingBackgroundTriggersHide = true};
    // With only Solo unlocked the text names Versus as still locked and the button reads "Solo";
    // with only Versus it is the other way round. With both, Solo gets the confirm button.
    if (hasSolo || hasVersus) {
        message.BodyText =
            Format("Select Arena Mode. Play more story to unlock {0} Arena.", hasSolo ? "Versus" : "Solo");
        message.ConfirmBtnText = hasSolo ? "Solo" : "Versus";
        message.ConfirmCallback = Bound(this, hasSolo ? &MainMenu::HandleOnSoloArena : &MainMenu::HandleOnVsArena);
    }
    // Must follow the block above, whose text would still call Versus locked. The confirm button
    // stays "Solo", and the cancel button becomes "Versus".
    if (hasSolo && hasVersus) {
        message.BodyText = "Select Arena Mode";
        message.CancelBtnText = "Versus";
        message.CancelCallback = Bound(this, &MainMenu::HandleOnVsArena);
    }
    WinManager::Instance()->Popup()->Show(message);
}

// --- The play window and the wait for a match ---

void MainMenu::HandleOnDeckFromPlayWin() {
    _playWin->CloseWindow(true);
    HandleOnDeck();
}

void MainMenu::HandleOnMatchSeek(MatchType matchType, MatchMode matchMode, const std::string& friendOuid) {
    // Campaign matches get no window for the wait.
    if (matchMode == MatchMode::Campaign)
        return;
    _matchSeekingWin->Show(matchType, friendOuid);
    // An inactive state can't start a routine. The window is shown all the same, only without the
    // watch over it.
    if (IsActiveAndEnabled())
        StartRoutine(WatchMatchSeek());
}

// A challenge that times out closes the window without a word, and would leave the menu empty.
Routine MainMenu::WatchMatchSeek() {
    // Gives the window a frame to become active; otherwise the wait below could end before it has
    // begun.
    co_await NextFrame();
    co_await WaitUntil([this] { return !_matchSeekingWin->IsActiveAndEnabled(); });
    // Cancels only when nothing else has taken over: the sub state is still that of the play
    // window, the menu isn't being left, and the play window itself isn't showing.
    if (SubState == "PlayWin" && !IsExiting && !_playWin->Object().IsActive())
        HandleOnMatchSeekCancel();
}

void MainMenu::HandleOnPlayWinBack() {
    // A challenge doesn't return to the choice of a mode, and neither does a play window closed
    // while another state is current.
    if (_playWin->GetPlayMode() != SettingsData::PlayMode::Challenge && CurrentStateName() == Name())
        ShowPlayFlowWin(nullptr, false);
}

void MainMenu::HandleOnPlayWinClosed(bool isClosedToEnterDeckEditorState) {
    // On the way to the deck editor the last mode and the sub state are kept.
    if (isClosedToEnterDeckEditorState)
        return;
    SetLastMode(PlayModeType::None);
    SetOwnSubState("");
}

// --- Quests that lead somewhere ---

void MainMenu::HandleOnOverlayQuestListEntry(int32_t questHash, const std::function<void(bool)>& callback) {
    using Route = void (*)(MainMenu& menu);
    // The routes capture nothing and take the menu as a parameter, so they convert to plain
    // function pointers and fit into a constant table.
    static constexpr Route SoloArena = [](MainMenu& menu) { menu.HandleOnSoloArena(); };
    static constexpr Route Story = [](MainMenu& menu) {
        // The campaign is selected first, so that the story state can find it when it is entered.
        StoryState::SetSelectedCampaignId(NewPlayer::GetOnboardingCampaignId());
        menu.HandleOnStoryPicked(NewPlayer::GetOnboardingCampaignId());
    };
    static constexpr Route NewDeck = [](MainMenu& menu) {
        // Set before the change of state, for the deck editor to find.
        DeckEditorState::SetPendingOpenToNewDeck(true);
        menu.HandleOnDeck();
    };
    static constexpr Route Collection = [](MainMenu& menu) { menu.HandleOnDeck(); };
    static constexpr Route Casual = [](MainMenu& menu) { menu.GoToCasualPlay(); };
    // The keys are signed, like `questHash`, so some are negative. Several quests may share a
    // route, as three do with `Story`.
    static constexpr std::pair<int32_t, Route> Routes[] = {
        {987417169, SoloArena}, {1557855573, Story},      {1602341736, Story},   {1696651308, Story},
        {-1937386372, NewDeck}, {-541632398, Collection}, {-1494800983, Casual}, {-538984374, Casual},
    };

    auto route = std::ranges::find(Routes, questHash, &std::pair<int32_t, Route>::first);
    // An unknown quest is answered with false before anything is closed or changed.
    if (route == std::end(Routes))
        return callback(false);
    PurchaseController::Instance()->ClosePurchasePicker();
    route->second(*this);
    // True means that the quest has a route, not that the player has arrived: a locked arena, for
    // example, only shows its message.
    callback(true);
}

void MainMenu::GoToCasualPlay() {
    if (auto overlay = MainMenuOverlayController::Instance())
        overlay->HideAllWidgetUi();
    // If the current state has the versus page, that page shows casual play itself and the main
    // menu isn't needed.
    if (auto versus = StateMachine()->CurrentState()->GetComponent<VersusLandingState>())
        return versus->ShowVersusCasualPlayUi();
    if (IsActiveAndEnabled())
        return ShowPlayFlowWin(&PlayFlowWin::ShowVersusModeSelect, true);
    // Another state is current, so the choice can't be shown yet. The flag keeps the wish, and is
    // set before the navigation because that may enable this state at once.
    _showPlayFlowVsOnEnable = true;
    MainMenuNavManager::Instance()->SetNavIds(NavId::Main, NavId::Invalid, SlideStyle::None);
}
