/*
 * Turns presses, quests and the return from a match into the next window, tab or screen. The
 * choice of a mode opens in a routine owned by the current screen, and its events are bound here
 * to the handlers that carry them out. Practice, ranked and casual play end in the play window,
 * while arenas change the state of the state machine. Gates stand in front of some routes: the
 * demonstration, the onboarding progress and a single warning for beginners. What must survive a
 * change of screen is kept in PlayWindows and read again by AttemptLastModeRestore.
 */
#include "modes/play/PlayRoutes.h"

#include <algorithm>
#include <utility>

#include "base/ClassWide.h"
#include "base/Format.h"
#include "collection/DeckEditorState.h"
#include "engine/Answer.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "match/session/ChallengeFlow.h"
#include "menu/DemoMode.h"
#include "menu/StateMachine.h"
#include "menu/hints/NewPlayer.h"
#include "menu/hints/NewPlayerQuests.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "menu/overlay/MainMenuOverlayController.h"
#include "modes/landing/VersusLandingState.h"
#include "modes/play/PlayFlowWin.h"
#include "modes/play/PlayWin.h"
#include "modes/play/PlayWindows.h"
#include "modes/play/QuickPlay.h"
#include "modes/play/StoryRoutes.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Arena.h"
#include "services/features/progress/CampaignService.h"
#include "store/shop/PurchaseController.h"
#include "store/shop/ShopRoutes.h"
#include "story/StoryState.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"
#include "ui/windows/WindowUtils.h"

using MainMenuNavData::SlideStyle;
using NavId = MainMenuNavData::Id;
using Progress = Profile::OnboardingProgressType;

// The window manager finds the window by this name, so opening, hiding and the check for an open
// window must all use the same one.
constexpr const char* PlayFlowWindow = "PlayFlowWin";

static bool Has(Progress progress) {
    return Services().Profile->HasOnboardingProgress(progress);
}

static void GoToTab(NavId major, NavId minor) {
    MainMenuNavManager::Instance()->SetNavIds(major, minor, SlideStyle::Normal);
}

bool PlayRoutes::IsInMainMenu() {
    // There may be no current screen, which counts as not being in the main menu.
    auto screen = StateMachine::Current();
    return screen && screen->Look().Tab == NavId::Main;
}

bool PlayRoutes::IsUnderWay() {
    return IsPlayFlowOpen() || PlayWindows::Instance()->IsAnyOpen();
}

// --- From the landing page ---

void PlayRoutes::HandleOnPlay() {
    ShowPlayFlowWin(&PlayFlowWin::ShowPlayModeSelect, PlayFlowEntrance::ThroughBlack);
}

void PlayRoutes::HandleOnSoloPlay() {
    GoToTab(NavId::Solo, NavId::Solo_Practice);
}

void PlayRoutes::HandleOnVersusPlay() {
    // Leaves the note that AttemptLastModeRestore looks for when it opens casual play again.
    PlayWindows::LeaveOpen(PlayModeType::CasualPlay);
    GoToTab(NavId::Versus, NavId::Vs_Casual);
}

void PlayRoutes::HandleOnEventsWidget() {
    GoToTab(NavId::Events, NavId::Invalid);
}

void PlayRoutes::HandleOnEventsWidgetReward() {
    GoToTab(NavId::Events, NavId::Invalid);
    // The tab of rewards is there only while an event is on.
    MainMenuNavManager& navigation = *MainMenuNavManager::Instance();
    // The switch of tabs may not have taken place, so the tab is checked before the rewards are
    // shown.
    if (navigation.MajorNavId() == NavId::Events)
        navigation.ShowInactiveTabs(NavId::Events_WinRewards);
}

// --- The choice of a mode ---

static ClassWide<RoutineHandle> openingPlayFlow;

// Clears the note of a mode left open, so that a cancelled choice isn't restored later. Unlike
// HidePlayFlowWin, this also destroys the window, and the next opening has to load it again.
static void HandleOnPlayModeSelectCancel() {
    PlayWindows::LeaveOpen(PlayModeType::None);
    WinManager::Instance()->HideAndDestroyWindow(PlayFlowWindow);
}

static void ListenTo(PlayFlowWin& window) {
    // The window can be reused from an earlier opening. Without the removal, each opening would
    // add another handler and one press would act several times. It also removes listeners that
    // others have added to these events.
    auto replace = [](auto& event, auto handler) {
        event.RemoveAll();
        event.Add(handler);
    };
    replace(window.OnClose, &HandleOnPlayModeSelectCancel);
    replace(window.OnPracticeDifficultyPressed, &PlayRoutes::HandleOnPracticeDifficultySelected);
    replace(window.OnStoryPressed, &StoryRoutes::HandleOnStoryPicked);
    replace(window.OnPuzzlePressed, &StoryRoutes::HandleOnPuzzlePicked);
    replace(window.OnSoloArenaPressed, &PlayRoutes::HandleOnSoloArena);
    replace(window.OnCasualPressed, &PlayRoutes::HandleOnCasualPlayPressed);
    replace(window.OnRankedPressed, &PlayRoutes::HandleOnRankedPlay);
    replace(window.OnVersusArenaPressed, &PlayRoutes::HandleOnVsArena);
    replace(window.OnQuickplayPressed, &PlayRoutes::HandleOnQuickPlay);
}

// Finds or loads the window, waits for black if asked to, then binds the events and fades the
// window in. Both waits give the player time to leave, so the window and the screen are checked
// again after each, and the routine ends quietly if either is gone.
static Routine OpenPlayFlowWin(Ref<State> screen, PlayRoutes::PlayFlowAction onComplete,
                               PlayRoutes::PlayFlowEntrance entrance) {
    Ref<SceneObject> window = WinManager::Instance()->GetWindow(PlayFlowWindow);
    if (window) {
        // Keeps the window, which may be fading out and would be destroyed then.
        Tween::StopAll(*window);
    } else {
        auto loaded = WinManager::Instance()->PreloadWin(PlayFlowWindow);
        co_await loaded;
        window = loaded.Value();
    }
    if (!window || !screen->IsCurrent())
        co_return;
    if (entrance == PlayRoutes::PlayFlowEntrance::ThroughBlack) {
        Answer<> isBlack;
        LoadingScreenManager::Blackout(isBlack);
        co_await isBlack;
    }
    if (!window || !screen->IsCurrent())
        co_return;
    PlayFlowWin& playFlow = *window->GetComponent<PlayFlowWin>();
    // Bound before the fade begins, so that a press during the fade already has its handler.
    ListenTo(playFlow);
    AnimationUtils::PlayFadeInAnimation(*window);
    // The action picks the panel to show, such as ShowPlayModeSelect. It is left out when the
    // window should keep its last panel.
    if (onComplete)
        onComplete(playFlow);
}

void PlayRoutes::ShowPlayFlowWin(PlayFlowAction onComplete, PlayFlowEntrance entrance) {
    // The handle is kept so that IsPlayFlowOpen can tell that an opening is still going on.
    // Without a current screen nothing opens.
    if (auto screen = StateMachine::Current())
        *openingPlayFlow = screen->StartRoutine(OpenPlayFlowWin(screen, std::move(onComplete), entrance));
}

bool PlayRoutes::IsPlayFlowOpen() {
    const Ref<SceneObject> window = WinManager::Instance()->GetWindow(PlayFlowWindow);
    // The window must exist in either case, so the answer is false while it is still being loaded
    // for the first time. After that, a running routine is enough, even before anything can be
    // seen.
    return window && (openingPlayFlow->IsRunning() || WindowUtils::IsThere(*window));
}

void PlayRoutes::HidePlayFlowWin() {
    WinManager::Instance()->HideWindow(PlayFlowWindow);
}

void PlayRoutes::HandleOnQuickPlay() {
    SettingsManager& settings = *SettingsManager::Instance();
    // A campaign is handled apart because it needs the ids of campaign and act from the settings,
    // which the switch below doesn't use.
    if (settings.GetValidQuickPlayMode() == SettingsData::PlayMode::Campaign) {
        const SettingsData last = settings.GetSettings();
        return StoryRoutes::ContinueCampaign(last._quickplayCampaignId, last._quickplayCampaignActId);
    }
    const QuickPlay last = QuickPlay::Find("HandleOnQuickplay", "quickplayMode");
    switch (last.Mode) {
        case PlayModeType::Practice:
            return HandleOnPracticeDifficultySelected(last.Difficulty);
        case PlayModeType::RankedPlay:
            return HandleOnRankedPlay();
        case PlayModeType::CasualPlay:
            return HandleOnCasualPlayPressed();
        case PlayModeType::VersusArena:
            return HandleOnVsArena();
        case PlayModeType::SoloArena:
            return HandleOnSoloArena();
        case PlayModeType::Event:
            return HandleOnEventsWidget();
        default:
            return;
    }
}

// --- Practice, casual and ranked ---

static PlayWin& OpenPlayWin() {
    // The choice of a mode goes first, so that it doesn't stay over the play window.
    PlayRoutes::HidePlayFlowWin();
    return *PlayWindows::Instance()->GetPlayWin();
}

void PlayRoutes::HandleOnPracticeDifficultySelected(SettingsData::PracticeMode difficulty) {
    OpenPlayWin().ShowForPracticeMode(difficulty);
}

void PlayRoutes::HandleOnRankedPlay() {
    // The demonstration is checked before the warning. The other way round, a refused press would
    // use up the warning, which is shown only once.
    if (!RefusesInDemo())
        ShowVersusWarning([] { OpenPlayWin().ShowForRankedPlay(); });
}

// Unlike ranked matches, casual ones are open in a demonstration.
void PlayRoutes::HandleOnCasualPlayPressed() {
    ShowVersusWarning([] { OpenPlayWin().ShowForCasualPlay(); });
}

// Answers true only once, because it notes the warning as seen.
static bool ShouldShowVersusWarning() {
    // Either the warning was seen or the onboarding campaign is finished. Completion is asked only
    // when the campaign service is ready; until then the player counts as a beginner.
    if (Has(Progress::HasSeenEarlyVsWarning) ||
        (Services().Campaign->IsReady() && CampaignService::IsCampaignComplete(NewPlayer::GetOnboardingCampaignId())))
        return false;
    // Noted before the player answers, so cancelling the notice uses it up too.
    Services().Profile->SetOnboardingProgress(Progress::HasSeenEarlyVsWarning, [](const auto&) {});
    return true;
}

// The action runs at once if no warning is due, otherwise only on confirming. Cancelling has no
// callback, so the way to the match ends there.
void PlayRoutes::ShowVersusWarning(std::function<void()> onLetsGo) {
    if (!ShouldShowVersusWarning())
        return onLetsGo();
    Notices::Ask({.TitleText = Localized("early.versus.bumper.title"),
                  .TopBodyText = Localized("early.versus.bumper.text"),
                  .ImageType = UIPopupWindow::GenericImageType::NoImage,
                  .ConfirmBtnText = Localized("early.versus.bumper.yes"),
                  .CancelBtnText = Localized("early.versus.bumper.no"),
                  .ConfirmCallback = std::move(onLetsGo)});
}

void PlayRoutes::AttemptLastModeRestore() {
    // What the menu showed when the player left it is over.
    StateMachine::Current()->SubState.clear();
    // The first mode found left open wins, in the order ranked, casual, practice. Each returns at
    // once, so neither the challenge nor the versus choice below is looked at in that case.
    if (PlayWindows::TakeLeftOpen(PlayModeType::RankedPlay))
        return HandleOnRankedPlay();
    if (PlayWindows::TakeLeftOpen(PlayModeType::CasualPlay))
        return HandleOnCasualPlayPressed();
    // The note holds only the mode, so the difficulty comes from the settings.
    if (PlayWindows::TakeLeftOpen(PlayModeType::Practice))
        return HandleOnPracticeDifficultySelected(SettingsManager::Instance()->GetSettings()._practiceMode);
    // If a friend still waits for an answer to a challenge, that window comes first.
    ChallengeFlow::Instance()->ReEnterChallengePlayWin();
    // Reads and clears the flag in one step, so that the choice opens once and not on each return.
    // GoToCasualPlay sets it.
    if (std::exchange(PlayWindows::Instance()->ShowPlayFlowVsOnEnable, false))
        ShowPlayFlowWin(&PlayFlowWin::ShowVersusModeSelect, PlayFlowEntrance::ThroughBlack);
}

// --- Arenas ---

static bool RefusesUntil(Progress unlocking, const char* lockedKey) {
    // A true result means that the caller must stop, and the player has been told why if it is a
    // matter of progress. The demonstration refuses first, whatever has been unlocked.
    if (RefusesInDemo())
        return true;
    if (Has(unlocking))
        return false;
    Notices::Tell("adventure.choice.description.conquestError.title", Localized(lockedKey));
    return true;
}

static void EnterArena(const char* state) {
    // Asks for fresh arena data before the screen changes.
    Services().Arena->Refresh();
    StateMachine::GoTo({state});
}

bool PlayRoutes::RefusesSoloArena() {
    return RefusesUntil(Progress::HasUnlockedSoloArena, "mainMenu.message.unlockSoloArena");
}

void PlayRoutes::HandleOnSoloArena() {
    // The gate is checked here and not only at the buttons, because quick play and quests call
    // this directly.
    if (!RefusesSoloArena())
        EnterArena("SoloArena");
}

void PlayRoutes::HandleOnVsArena() {
    if (!RefusesUntil(Progress::HasUnlockedVersusArena, "playModeSelect.unlock.versusArena"))
        EnterArena("VersusArena");
}

void PlayRoutes::HandleOnArena() {
    if (RefusesInDemo())
        return;
    const bool hasSolo = Has(Progress::HasUnlockedSoloArena), hasVersus = Has(Progress::HasUnlockedVersusArena);
    // With neither arena open, this message goes out as it is and its button leads nowhere.
    UIPopupWindow::Message message{.TitleText = "Temp Arena Select",
                                   .BodyText = "Play more story to unlock Solo and Versus Arena."};
    // With solo alone, the text asks for more story to unlock Versus Arena and the confirm button
    // says Solo. With versus alone it is the reverse.
    if (hasSolo || hasVersus) {
        message.BodyText =
            Format("Select Arena Mode. Play more story to unlock {0} Arena.", hasSolo ? "Versus" : "Solo");
        message.ConfirmBtnText = hasSolo ? "Solo" : "Versus";
        message.ConfirmCallback = hasSolo ? &HandleOnSoloArena : &HandleOnVsArena;
    }
    // Builds on the block above: with both open, confirm already leads to solo, so only the text
    // changes and the cancel button becomes the way to versus.
    if (hasSolo && hasVersus) {
        message.BodyText = "Select Arena Mode";
        message.CancelBtnText = "Versus";
        message.CancelCallback = &HandleOnVsArena;
    }
    Notices::Tell(message);
}

// --- Quests that lead somewhere ---

static void GoToStory() {
    // The campaign is selected first, so that the story route finds it as the current choice.
    StoryState::SetSelectedCampaignId(NewPlayer::GetOnboardingCampaignId());
    StoryRoutes::HandleOnStoryPicked(NewPlayer::GetOnboardingCampaignId());
}

static void GoToNewDeck() {
    if (!RefusesInDemo())
        DeckEditorState::OpenNewDeck();
}

// Takes the shortest way from where the player is. On the versus landing the casual view opens in
// place, in the main menu the choice of a mode opens over it, and from elsewhere the main menu has
// to come first.
static void GoToCasualPlay() {
    if (auto overlay = MainMenuOverlayController::Instance())
        overlay->HideAllWidgetUi();
    if (auto versus = StateMachine::Current()->GetComponent<VersusLandingState>())
        return versus->ShowVersusCasualPlayUi();
    if (PlayRoutes::IsInMainMenu())
        return PlayRoutes::ShowPlayFlowWin(&PlayFlowWin::ShowVersusModeSelect,
                                           PlayRoutes::PlayFlowEntrance::ThroughBlack);
    // Set before leaving, because this function can't wait for the main menu.
    // AttemptLastModeRestore picks it up there.
    PlayWindows::Instance()->ShowPlayFlowVsOnEnable = true;
    StateMachine::GoTo({"MainMenu"});
}

void PlayRoutes::HandleOnOverlayQuestListEntry(int32_t questHash, const std::function<void(bool)>& callback) {
    using Route = void (*)();
    // Several quests may share a route: the three acts all lead to the onboarding campaign, and
    // two quests lead to casual play.
    static constexpr std::pair<int32_t, Route> Routes[] = {
        {NewPlayerQuests::SoloArena, &HandleOnSoloArena}, {NewPlayerQuests::CompleteAct2, &GoToStory},
        {NewPlayerQuests::CompleteAct1, &GoToStory},      {NewPlayerQuests::CompleteAct3, &GoToStory},
        {NewPlayerQuests::NewDeck, &GoToNewDeck},         {NewPlayerQuests::SoulSummon, &ShopRoutes::HandleOnDeck},
        {NewPlayerQuests::PlayMode, &GoToCasualPlay},     {NewPlayerQuests::PlayWithNewDeck, &GoToCasualPlay},
    };

    auto route = std::ranges::find(Routes, questHash, &std::pair<int32_t, Route>::first);
    // An unknown quest, or a state machine that isn't free to move, is answered with false before
    // anything is closed or changed.
    if (route == std::end(Routes) || !StateMachine::IsWayFree())
        return callback(false);
    // Closed before the route runs, so that the picker doesn't stay over the place it leads to.
    PurchaseController::Instance()->ClosePurchasePicker();
    route->second();
    callback(true);
}
