#include "modes/play/PlayWindows.h"

#include "collection/DeckEditorState.h"
#include "engine/Bound.h"
#include "match/session/ChallengeFlow.h"
#include "menu/DemoMode.h"
#include "menu/StateMachine.h"
#include "modes/play/MatchSeekingWin.h"
#include "modes/play/PlayRoutes.h"
#include "modes/play/PlayWin.h"
#include "services/core/AccountWide.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Matching.h"
#include "store/shop/PurchaseController.h"
#include "story/StoryState.h"
#include "ui/PlatformUtils.h"
#include "ui/loading/LoadingScreenRequest.h"

DESCRIBE(PlayWindows, _playWinDesktop, _playWinMobile, _matchSeekingWin);

// Outlives the menus, whatever match they make room for.
static AccountWide<PlayModeType> lastPlayModeTypeWithPlayWinVisible;

void PlayWindows::OnRegistration() {
    _playWin = PlatformUtils::IsMobileLayout() ? _playWinMobile : _playWinDesktop;

    _playWin->OnEditDeck.Add(this, [this](int64_t deckId) {
        if (!RefusesInDemo())
            LeaveForDeck([deckId] { DeckEditorState::Open(deckId); });
    });
    _playWin->OnCreateDeck.Add(this, [this] {
        // A demonstration refuses a new deck only once the window has closed.
        LeaveForDeck([] {
            if (!RefusesInDemo())
                DeckEditorState::OpenNewDeck();
        });
    });
    _playWin->OnMatchSeek.Add(this, &PlayWindows::HandleOnMatchSeek);
    _playWin->OnBack.Add(this, &PlayWindows::HandleOnPlayWinBack);
    RememberWhatIsOpen();

    ChallengeFlow& challenges = *ChallengeFlow::Instance();
    challenges.OnChoosing.Add(this, [this] { _playWin->ShowForChallenge(); });
    challenges.OnEnded.Add(this, [this](const ChallengeFlow::Ending& ending) {
        const bool wasQuestion = ending.During == ChallengeFlow::Phase::Asked;
        if (wasQuestion && ending.ReasonKey.empty())
            return;
        // A challenge that its sender withdraws closes the window, whatever that is open for. One that has made room
        // for the deck editor doesn't open again.
        if (!wasQuestion || _playWin->IsOpen())
            _playWin->CloseWindow();
        else
            LeaveOpen(PlayModeType::None);
    });
}

void PlayWindows::FirstFrame() {
    SceneObject& otherWin = (_playWin == _playWinMobile ? _playWinDesktop : _playWinMobile)->Object();
    PurchaseController::Instance()->SetPlayWinToDisableIfActive(&_playWin->Object(), &otherWin);
    SceneObject::Destroy(&otherWin);
    ::StateMachine& menus = *StateMachine::Instance();
    menus.OnStateEntered.Add(this, &PlayWindows::HandleStateEntered);
    menus.StayWhileShown(&_matchSeekingWin->Object());
    ListenTo(*menus.Object().GetComponentInChildren<StoryState>(Inactive::Include));
}

bool PlayWindows::IsAnyOpen() const {
    return _playWin->IsOpen() || _matchSeekingWin->IsOpen();
}

void PlayWindows::ListenTo(StoryState& story) {
    OnStoryMatchLost.Add(&story, &StoryState::HandleMatchGivenUp);
    story.OnMatchChosen.Add(this, [this](const StoryState::Match& match) {
        if (match.AsksForDeck)
            _playWin->ShowForCampaign(match.Place, match.Scenario, match.IntroChoice);
        else
            _playWin->LaunchCampaign(match.Place, match.Scenario, match.IntroChoice);
    });
    // When the player leaves for a friend's challenge, the dialogue of the story stays open.
    _playWin->OnMatchSeek.Add(&story, [&story](MatchType, MatchMode mode, const std::string&) {
        if (mode == MatchMode::Campaign)
            story.HideDialogue();
    });
    // Where a demonstration refuses the editor, the story goes on.
    _playWin->OnClose.Add(&story, [&story](bool isClosedToEnterDeckEditorState) {
        if (isClosedToEnterDeckEditorState)
            story.HideDialogue();
        story.HandleMatchGivenUp();
    });
    _playWin->OnMatchRequestError.Add(&story, &StoryState::HandleMatchGivenUp);
}

// Editing a deck is part of the choice for a challenge, which opens again on the screen that follows, because a friend
// may be waiting. The main menu opens it itself, after its greetings.
void PlayWindows::HandleStateEntered(const SceneObject& state) {
    const bool isBusy = _playWin->Object().IsActive() || _matchSeekingWin->Object().IsActive();
    if (!isBusy && !PlayRoutes::IsInMainMenu() && !state.GetComponent<DeckEditorState>())
        ChallengeFlow::Instance()->ReEnterChallengePlayWin();
}

// --- The play window ---

bool PlayWindows::TakeLeftOpen(PlayModeType mode) {
    const bool isLeftOpen = LeftOpen() == mode;
    if (isLeftOpen)
        LeaveOpen(PlayModeType::None);
    return isLeftOpen;
}

PlayModeType PlayWindows::LeftOpen() {
    return *lastPlayModeTypeWithPlayWinVisible;
}

void PlayWindows::LeaveOpen(PlayModeType mode) {
    *lastPlayModeTypeWithPlayWinVisible = mode;
}

void PlayWindows::RememberWhatIsOpen() {
    _playWin->OnOpen.Add(this, [this] {
        if (const PlayModeType mode = _playWin->ModeToReopen(); mode != PlayModeType::None)
            LeaveOpen(mode);
    });
    _playWin->OnClose.Add(this, [](bool isClosedToEnterDeckEditorState) {
        if (!isClosedToEnterDeckEditorState)
            LeaveOpen(PlayModeType::None);
    });
    _matchSeekingWin->OnMatchSeekCancel.Add(this, [] { LeaveOpen(PlayModeType::None); });
}

// While the menus are locked the window stays open, because a friend may be waiting for the player.
void PlayWindows::LeaveForDeck(const std::function<void()>& open) {
    if (!StateMachine::IsWayFree())
        return;
    _playWin->CloseWindow(true);
    open();
}

void PlayWindows::HandleOnPlayWinBack() {
    if (_playWin->GetPlayMode() != SettingsData::PlayMode::Challenge && PlayRoutes::IsInMainMenu())
        PlayRoutes::ShowPlayFlowWin();
}

// --- The wait for a match ---

void PlayWindows::HandleOnMatchSeek(MatchType matchType, MatchMode matchMode, const std::string& friendOuid) {
    if (matchMode == MatchMode::Campaign) {
        _storyWait = StartRoutine(WaitForStoryMatch());
        return;
    }
    _matchSeekingWin->Show(matchType, friendOuid);
}

// Takes all presses, because a player on another screen would be pulled into the match from there.
Routine PlayWindows::WaitForStoryMatch() {
    const Ref<Matching> matching = Services().Matching;
    // Most matches begin at once, so a visible loading screen would only flash.
    const LoadingScreenRequest loadingScreen("PlayWindows", {.HasClearBg = true});
    loadingScreen.SetWayBack(Bound(this, [this, matching] {
        matching->MatchRequestCancel();
        _storyWait.Stop();
        OnStoryMatchLost();
    }));
    co_await WaitUntil([matching] { return !matching->IsLocalPlayerMatching() && !matching->CurrentMatchReady(); });
    OnStoryMatchLost();
}
