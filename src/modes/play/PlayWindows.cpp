#include "modes/play/PlayWindows.h"

#include "menu/StateMachine.h"
#include "modes/play/MatchSeekingWin.h"
#include "modes/play/PlayRoutes.h"
#include "modes/play/PlayWin.h"
#include "social/friends/FriendsWin.h"
#include "store/shop/PurchaseController.h"
#include "store/shop/ShopRoutes.h"
#include "story/StoryState.h"
#include "ui/PlatformUtils.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(PlayWindows) {
    FIELD(_playWinDesktop);
    FIELD(_playWinMobile);
    FIELD(_matchSeekingWin);
}

void PlayWindows::OnRegistration() {
    const bool isMobile = PlatformUtils::IsMobileLayout();
    _playWin = isMobile ? _playWinMobile : _playWinDesktop;
    SceneObject::Destroy(&(isMobile ? _playWinDesktop : _playWinMobile)->Object());

    _playWin->OnEditDeck.Add(this, &PlayWindows::HandleOnDeckFromPlayWin);
    _playWin->OnCreateDeck.Add(this, &PlayWindows::HandleOnDeckFromPlayWin);
    _playWin->OnMatchSeek.Add(this, &PlayWindows::HandleOnMatchSeek);
    _playWin->OnBack.Add(this, &PlayWindows::HandleOnPlayWinBack);
    _playWin->OnClose.Add(this, &PlayWindows::HandleOnPlayWinClosed);
    _matchSeekingWin->OnMatchSeekCancel.Add(this, &PlayWindows::HandleOnMatchSeekCancel);
}

void PlayWindows::FirstFrame() {
    PurchaseController::Instance()->SetPlayWinToDisableIfActive(_playWin->Object());
    ::StateMachine& menus = *StateMachine::Instance();
    menus.StayWhileShown(&_matchSeekingWin->Object());
    ListenTo(*menus.Object().GetComponentInChildren<StoryState>(true));
}

void PlayWindows::ListenTo(StoryState& story) {
    story.OnMatchChosen.Add(this, [this](const StoryState::Match& match) {
        if (match.AsksForDeck)
            _playWin->ShowForCampaign(match.Place, match.Scenario, match.IntroChoice);
        else
            _playWin->LaunchCampaign(match.Place, match.Scenario, match.IntroChoice);
    });
    _playWin->OnClose.Add(&story, &StoryState::HandleMatchGivenUp);
    _playWin->OnMatchRequestError.Add(&story, &StoryState::HandleMatchGivenUp);
}

void PlayWindows::ListenTo(FriendsWin& friends) {
    friends.OnChallengeMatch.Add(this, [this](const FriendsWin::ChallengeMatch& match) {
        _playWin->ShowForChallenge(match.FriendOuid, match.UseTurnTimers, match.OnError);
    });
    friends.OnChallengeOver.Add(this, [this] {
        _playWin->CloseWindow(false);
        _matchSeekingWin->ExternalHide();
    });
}

// --- The play window ---

void PlayWindows::HandleOnDeckFromPlayWin() {
    _playWin->CloseWindow(true);
    ShopRoutes::HandleOnDeck();
}

void PlayWindows::HandleOnPlayWinBack() {
    if (_playWin->GetPlayMode() != SettingsData::PlayMode::Challenge && PlayRoutes::IsInMainMenu())
        PlayRoutes::ShowPlayFlowWin({}, false);
}

void PlayWindows::HandleOnPlayWinClosed(bool isClosedToEnterDeckEditorState) {
    if (isClosedToEnterDeckEditorState)
        return;
    SettingsManager::Instance()->LastPlayModeTypeWithPlayWinVisible = PlayModeType::None;
    HandleOnMatchSeekCancel();
}

// --- The wait for a match ---

void PlayWindows::HandleOnMatchSeek(MatchType matchType, MatchMode matchMode, const std::string& friendOuid) {
    if (matchMode == MatchMode::Campaign)
        return;
    _matchSeekingWin->Show(matchType, friendOuid);
    if (PlayRoutes::IsInMainMenu())
        StartRoutine(WatchMatchSeek());
}

// A challenge that times out closes the window without a word, and would leave the menu empty.
Routine PlayWindows::WatchMatchSeek() {
    co_await NextFrame();
    co_await WaitUntil([this] { return !_matchSeekingWin->IsActiveAndEnabled(); });
    if (auto menu = StateMachine::Current();
        menu && menu->IsCurrent() && menu->SubState == PlayRoutes::PlayWinSubState && !_playWin->Object().IsActive())
        HandleOnMatchSeekCancel();
}

// The page of the main menu comes back.
void PlayWindows::HandleOnMatchSeekCancel() {
    if (PlayRoutes::IsInMainMenu())
        StateMachine::Current()->OnSubStateChanged("");
}
