/*
 * Decides what a new player does next and carries it out. GoToNextState checks the profile's
 * flags, the last match's result and the story's progress from the top each time, and does the
 * first step that is missing. Steps that take time run in _step, which keeps a second one from
 * starting; once a backend step is through, EndStep leads back to GoToNextState. _campaignWait
 * bridges the time until the story's progress arrives, and _loadingScreen covers the gaps between
 * screens. Failed requests and lost matches are tried again after a dialog.
 */
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "base/Text.h"
#include "cinematics/CinematicPlayer.h"
#include "config/GameManager.h"
#include "engine/Bound.h"
#include "menu/StateMachine.h"
#include "modes/play/PlayRoutes.h"
#include "modes/play/PlayWin.h"
#include "modes/play/PlayWindows.h"
#include "onboarding/MenuOnboardingProgress.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/StoryPlace.h"
#include "services/features/shop/Shop.h"
#include "store/rewards/RewardsState.h"
#include "story/StoryState.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/WinManager.h"

namespace {

using EndGameType = SettingsData::EndGameType;

constexpr int32_t _onboardingPrologueActId = -1493538784;
constexpr int32_t _onboardingPrologueChapterId = 780347380;
// One chapter unlocks both.
constexpr int32_t _onboardingChapterToUnlockMainMenuId = NewPlayer::MenuUnlockChapterId;
constexpr int32_t _onboardingChapterToUnlockSoloArenaId = NewPlayer::MenuUnlockChapterId;
// Turned into a resource id by UniqueResourceId::FromName, so it must match the name in the
// content exactly.
constexpr const char* StartingTheatricsCinematicName_ = "cinematic_starting_theatrics";
constexpr int MaxCampaignDataWaitSec_ = 10;
constexpr auto ChapterRewards = RewardsState::RewardDisplayMode::Standard;
// Three tries with a pause after the first and the second make two seconds of pauses before the
// player sees the failure.
constexpr int FlagTries = 3;
constexpr float SecondsBetweenTries = 1;

const GameConfiguration& Content() {
    return *GameManager::Instance().Config;
}

struct Failure {
    std::string Top;
    std::string Body = {};
    const char* ButtonKey = "common.dialog.ok";
    std::function<void()> OnHidden = {};
};

void Show(const Failure& failure) {
    Notices::Tell({.TitleText = Localized("error.generic.title"),
                   .TopBodyText = failure.Top,
                   .BodyText = failure.Body,
                   .ConfirmBtnText = Localized(failure.ButtonKey),
                   .HideCallback = failure.OnHidden});
}

struct FirstMatch {
    MatchCampaignDesc Place;
    // None when the first act has no match.
    Ptr<::Scenario> Scenario;
};

// Searches the first act only, and of each chapter event only the first gated scenario. An event
// without one, or whose scenario isn't found, is passed over. If nothing is found, Place still
// names the campaign and, if there is one, the act, which the error messages use.
FirstMatch FindFirstMatch(const Campaign& campaign) {
    FirstMatch match{{.CampaignId = campaign.ResourceId.Id}, nullptr};
    if (campaign.Acts.empty())
        return match;
    match.Place.ActId = campaign.Acts.front()->ResourceId.Id;
    for (const Ptr<Chapter>& chapter : campaign.Acts.front()->Chapters) {
        for (const Ptr<ChapterEvent>& event : chapter->ChapterEvents) {
            if (!event->GatedScenarios.empty())
                match.Scenario = GameManager::Instance().FindScenario(event->GatedScenarios[0].Scenario.resourceId);
            if (match.Scenario) {
                match.Place.ChapterId = chapter->ResourceId.Id;
                match.Place.ChapterEventId = event->ResourceId.Id;
                return match;
            }
        }
    }
    return match;
}

// None if the act, the chapter, its intro or the film itself is missing from the content. Only the
// chapter's first intro counts.
Ptr<CinematicData> FindPrologueCinematic(const Campaign& campaign) {
    Ptr<Act> act = FindById(campaign.Acts, _onboardingPrologueActId);
    Ptr<Chapter> chapter = act ? FindById(act->Chapters, _onboardingPrologueChapterId) : nullptr;
    if (!chapter || chapter->GatedIntroCinematics.empty())
        return nullptr;
    return FindById(Content().Cinematics, chapter->GatedIntroCinematics.front().Cinematic.resourceId);
}

// The caller knows only the chapter, but the service wants the act as well, so the act that holds
// the chapter is looked up first. A chapter that is in no act counts as not complete.
bool IsChapterComplete(const Campaign& campaign, int32_t chapterId) {
    return std::ranges::any_of(campaign.Acts, [&](const Ptr<Act>& act) {
        return FindById(act->Chapters, chapterId) &&
               CampaignService::IsChapterComplete({campaign.ResourceId.Id, act->ResourceId.Id, chapterId});
    });
}

}  // namespace

// --- The steps ---

void MenuOnboardingProgress::EndStep() {
    // The routine that calls this is itself the running step. Unless its handle is dropped first,
    // GoToNextState would find a step running and return at once.
    _step = {};
    GoToNextState();
}

void MenuOnboardingProgress::GoToNextState() {
    if (_step.IsRunning())
        return;
    // Whoever calls, the old wait is over. Left running, its timeout would lead here a second
    // time.
    _campaignWait.Stop();
    if (!Services().Campaign->IsReady()) {
        _campaignWait = StartRoutine(WaitForCampaignDataThenGoToNextState());
        return;
    }
    // After a match the progress is fetched once while the menu is locked. The exchange returns
    // false on the first pass, which begins the refresh, and true when EndStep leads back here, so
    // the second pass goes on. It is reached only if the two conditions before it hold, so the
    // mark isn't used up without need.
    const EndGameType lastMatch = SettingsManager::Instance()->GameCompletionType;
    if (lastMatch != EndGameType::None && !NewPlayer::Has(Flag::HasUnlockedMenu) &&
        !std::exchange(_hasFreshCampaignData, true))
        return BeginStep(RefreshCampaignAndGoOn());
    // After a win with both unlocks in place the search for missing flags is left out. In every
    // other case an earned flag is requested before any screen is chosen, because the choices
    // below depend on the flags.
    const bool isAllOpen = NewPlayer::Has(Flag::HasUnlockedMenu) && NewPlayer::Has(Flag::HasUnlockedSoloArena);
    if (auto flag = lastMatch == EndGameType::Win && isAllOpen ? std::nullopt : FindFlagToCatchUp())
        return BeginStep(RequestFlagAndGoOn(*flag));

    // From here on a screen or a dialog comes next, so the cover of the previous step goes. Steps
    // that need one show it again themselves.
    _loadingScreen.reset();
    if (!NewPlayer::Has(Flag::HasSeenIntroVideo))
        return GoToState("IntroOnboardingState");
    if (!NewPlayer::Has(Flag::HasSelectedAvatar)) {
        if (!Profile::ShouldSkipAvatarOnboarding())
            return GoToState("AvatarPickerState");
        // Not waited for: the checks below go on in the same call.
        NewPlayer::Request(Flag::HasSelectedAvatar);
    }
    // Only without a match behind the player. After a lost first match the flag is still missing,
    // but the way leads on to the welcome popup and the story instead of straight back into that
    // match.
    if (lastMatch == EndGameType::None && !NewPlayer::Has(Flag::HasWonFirstMatch))
        return TryStartFirstMatchFlow();
    if (!NewPlayer::Has(Flag::HasSeenWelcomePopup))
        return ShowWelcomePopup();
    if (!NewPlayer::Has(Flag::HasUnlockedMenu))
        return GoToStory();
    // All steps are done. In the menu there is no state to change to, so listeners are told
    // instead.
    if (PlayRoutes::IsInMainMenu())
        OnMainMenuUnlocked();
    else if (IsInStory() && RewardsState::ShouldEnterRewardsState(Services().Rewards, ChapterRewards))
        // Handed over now, so that these rewards don't seem to come with the pack that the player is told to buy next.
        MenuStateMachine->ChangeState(RewardsState::InfoFor(ChapterRewards));
    else
        GoToState("MainMenu");
}

bool MenuOnboardingProgress::IsInStory() const {
    const Ref<SceneObject>& state = MenuStateMachine->CurrentState();
    return state && state->GetComponent<StoryState>();
}

void MenuOnboardingProgress::GoToState(const std::string& state) {
    MenuStateMachine->ChangeState(state, "");
}

void MenuOnboardingProgress::ShowLoadingScreen() {
    // A cover that is already up stays as it is, here and in ShowClearLoadingScreen. So when a
    // film ends and a flag is requested next, the screen put up after the film isn't exchanged for
    // the clear one.
    if (!_loadingScreen)
        _loadingScreen.emplace("MenuOnboardingProgress", LoadingScreenOptions{.IsImmediate = true});
}

// Keeps the old screen in sight, but takes its presses while the next step waits.
void MenuOnboardingProgress::ShowClearLoadingScreen() {
    if (!_loadingScreen)
        _loadingScreen.emplace("MenuOnboardingProgress", LoadingScreenOptions{.HasClearBg = true});
}

// Tries to save the flag up to three times and goes on only when the backend has confirmed it.
// After the last failure the step ends without EndStep, and closing the dialog begins a new step
// with three fresh tries.
Routine MenuOnboardingProgress::RequestFlagAndGoOn(Flag flag) {
    ShowClearLoadingScreen();
    for (int tries = 1; tries <= FlagTries; tries++) {
        Answer<HTTPUtils::BaseResult> answered;
        Services().Profile->SetOnboardingProgress(flag, answered);
        co_await answered;
        if (answered.Value().resultCode == ResultCode::Ok) {
            // Once the menu is open, the shop may make a personal offer.
            if (flag == Flag::HasUnlockedMenu)
                Services().Shop->Refresh();
            // The next step may lie in the same state.
            if (flag == Flag::HasSelectedAvatar)
                WinManager::Instance()->HideWindow("AvatarPickerWin");
            co_return EndStep();
        }
        if (tries < FlagTries)
            co_await WaitSeconds(SecondsBetweenTries);
    }
    // The cover takes the player's presses, so it must go before the dialog asks for one.
    _loadingScreen.reset();
    Show({.Top = Localized("onboarding.error.failSaveProgress"),
          .ButtonKey = "options.buttons.retry",
          .OnHidden = Bound(this, [this, flag] { BeginStep(RequestFlagAndGoOn(flag)); })});
}

// --- The story's progress ---

Ptr<Campaign> MenuOnboardingProgress::GetOnboardingCampaign() {
    // Readiness is checked first, so the user's data is asked for only once the service has it.
    const bool isOwned =
        Services().Campaign->IsReady() && CampaignService::GetUserCampaignData(NewPlayer::GetOnboardingCampaignId());
    return isOwned ? FindById(Content().Campaigns, NewPlayer::GetOnboardingCampaignId()) : nullptr;
}

// Needed after a match, since the service still holds the progress from before.
Routine MenuOnboardingProgress::RefreshCampaignAndGoOn() {
    ShowClearLoadingScreen();
    Answer<> refreshed;
    Services().Campaign->Refresh(refreshed);
    co_await refreshed;
    // Goes on whatever came of the refresh, since the answer carries no result.
    // _hasFreshCampaignData is already set, so this can't loop.
    EndStep();
}

auto MenuOnboardingProgress::FindFlagToCatchUp() -> std::optional<Flag> {
    // Runs parallel to the chapters below: the flag at an index is earned by the chapter at the
    // same index. The order is also the order of the requests. When the unlocking chapter is
    // complete and the first match is recorded, HasUnlockedMenu comes first, and
    // HasUnlockedSoloArena on the next call.
    constexpr Flag Earned[] = {Flag::HasWonFirstMatch, Flag::HasUnlockedMenu, Flag::HasUnlockedSoloArena};
    if (!Services().Campaign->IsReady() || !Services().Profile->IsReady())
        return std::nullopt;
    Ptr<Campaign> campaign = GetOnboardingCampaign();
    if (!campaign) {
        const int32_t id = NewPlayer::GetOnboardingCampaignId();
        Log::Error(
            Format("Failed to find user campaign data and/or campaign content for _onboardingCampaignId:{0}, "
                   "campaignContent:{1}, campaignUserData:{2}",
                   id, bool(FindById(Content().Campaigns, id)), bool(CampaignService::GetUserCampaignData(id))));
        return std::nullopt;
    }
    const int32_t chapters[] = {FindFirstMatch(*campaign).Place.ChapterId, _onboardingChapterToUnlockMainMenuId,
                                _onboardingChapterToUnlockSoloArenaId};
    for (size_t i = 0; i < std::size(Earned); i++) {
        if (!NewPlayer::Has(Earned[i]) && IsChapterComplete(*campaign, chapters[i]))
            return Earned[i];
    }
    return std::nullopt;
}

// Runs beside the steps, in a handle of its own, so it neither blocks GoToNextState nor shows a
// loading screen. A call while it runs does nothing.
void MenuOnboardingProgress::CatchUp() {
    if (!_catchingUp.IsRunning())
        _catchingUp = StartRoutine(RequestMissingFlags());
}

Routine MenuOnboardingProgress::RequestMissingFlags() {
    co_await WaitUntil([] { return Services().Campaign->IsReady() && Services().Profile->IsReady(); });
    // Each confirmed flag leads to the next search, until none is left. A refusal ends the routine
    // without a message.
    while (const std::optional<Flag> flag = FindFlagToCatchUp()) {
        Answer<HTTPUtils::BaseResult> answered;
        Services().Profile->SetOnboardingProgress(*flag, answered);
        co_await answered;
        // The flag is asked for again on the next visit of the menu.
        if (answered.Value().resultCode != ResultCode::Ok)
            co_return;
    }
}

// The time limit for the wait. If the data comes earlier, HandleOnCampaignsRefresh calls
// GoToNextState, which stops this routine.
Routine MenuOnboardingProgress::WaitForCampaignDataThenGoToNextState() {
    ShowLoadingScreen();
    co_await WaitSeconds(MaxCampaignDataWaitSec_);
    Log::Info(Format("MenuOnboardingProgress.WaitForCampaignDataThenGoToNextState() finished waiting {0} seconds",
                     MaxCampaignDataWaitSec_));
    // GoToNextState stops _campaignWait, which is this very routine, so the handle is given up
    // first.
    _campaignWait = {};
    _loadingScreen.reset();
    if (Services().Campaign->IsReady())
        co_return GoToNextState();
    Show({.Top = Localized("onboarding.error.campaign.dataTimeout", MaxCampaignDataWaitSec_),
          .OnHidden = Bound(this, [this] {
              // The refresh isn't awaited. If the data is still missing, GoToNextState begins
              // another wait of the same length.
              Services().Campaign->Refresh();
              GoToNextState();
          })});
}

void MenuOnboardingProgress::HandleOnCampaignsRefresh() {
    // Also ends the wait of WaitForPrologue, which uses the same handle.
    if (_campaignWait.IsRunning()) {
        Log::Info("MenuOnboardingProgress.HandleOnCampaignsRefresh() got campaign data while waiting for a refresh");
        return GoToNextState();
    }
    // A chapter may end without a match, and while the menu is locked the player could not leave the story.
    if (IsLeadingOn() && !_step.IsRunning()) {
        ShowClearLoadingScreen();
        GoToNextState();
    }
}

// True while a step runs in the story, or when the unlock of the menu is the very next flag to
// request. If HasWonFirstMatch is earned but still missing, FindFlagToCatchUp returns that one and
// the second case doesn't apply.
bool MenuOnboardingProgress::IsLeadingOn() const {
    return IsInStory() && (_step.IsRunning() ||
                           (!NewPlayer::Has(Flag::HasUnlockedMenu) && FindFlagToCatchUp() == Flag::HasUnlockedMenu));
}

// --- Films ---

Routine MenuOnboardingProgress::PlayCinematic(Ptr<CinematicData> cinematic, std::function<void()> onEnded) {
    auto window = WinManager::Instance()->ShowWindow("CinematicPlayer");
    co_await window;
    if (!window.Value())
        co_return onEnded();
    Ref<CinematicPlayer> player = window.Value()->GetComponent<CinematicPlayer>();
    Answer<int32_t> ended;
    // Listening begins before Initialize, so that the end can't be missed.
    player->OnVideoEnded.Add(ended);
    const EventToken started = player->OnPlaybackStarted.Add(this, [this] { _loadingScreen.reset(); });
    const EventToken failed = player->OnVideoError.Add(
        this, [] { Log::Warning("MenuOnboardingProgress goes on although its film has failed."); });
    WinManager::Instance()->MoveToFront(player->Object());
    ShowLoadingScreen();
    co_await player->Initialize(cinematic, {.UseClearLoadingBg = false});
    co_await ended;
    // Covers the change from the film to what onEnded starts. The earlier cover was dropped when
    // playback began.
    ShowLoadingScreen();
    player->OnPlaybackStarted.Remove(started);
    player->OnVideoError.Remove(failed);
    player->Hide();
    onEnded();
}

void MenuOnboardingProgress::TransitionToIntroCinematic() {
    // Shared by both cases: with the film in the content the flag is requested after it, without
    // the film at once.
    auto goOn = [this] { BeginStep(RequestFlagAndGoOn(Flag::HasSeenIntroVideo)); };
    const int32_t cinematicId = UniqueResourceId::FromName(StartingTheatricsCinematicName_).Id;
    if (Ptr<CinematicData> cinematic = FindById(Content().Cinematics, cinematicId))
        BeginStep(PlayCinematic(cinematic, goOn));
    else
        goOn();
    // Doesn't wait for the film or the request, which go on in the step begun above.
    Services().Campaign->CheckCampaignProgress(NewPlayer::GetOnboardingCampaignId());
}

// --- The avatar, the first match, and what follows it ---

void MenuOnboardingProgress::OnAvatarSelected() {
    // A second press while the request runs, or a change of avatar later on, must not begin the
    // step again.
    if (_step.IsRunning() || NewPlayer::CheckProgress_HasSelectedAvatar())
        return;
    BeginStep(RequestFlagAndGoOn(Flag::HasSelectedAvatar));
}

// Gets the player into the first match in up to two passes. If the prologue's intro isn't recorded
// yet, the first pass reports it and waits; the campaign refresh then leads back here through
// GoToNextState. The next pass plays the film and launches the match. Without the campaign or a
// scenario it ends with an error dialog.
void MenuOnboardingProgress::TryStartFirstMatchFlow() {
    const int32_t campaignId = NewPlayer::GetOnboardingCampaignId();
    Ptr<Campaign> campaign = GetOnboardingCampaign();
    if (!campaign) {
        return Show({Localized("onboarding.error.topBody.failFirstMatch"),
                     Localized("onboarding.error.body.failFirstMatch", campaignId,
                               bool(FindById(Content().Campaigns, campaignId)),
                               bool(CampaignService::GetUserCampaignData(campaignId)))});
    }
    const StoryPlace prologue{campaignId, _onboardingPrologueActId, _onboardingPrologueChapterId};
    Ptr<CinematicData> cinematic = FindPrologueCinematic(*campaign);
    if (!CampaignService::HasChapterIntroBeenShown(prologue))
        return WaitForPrologue(prologue, cinematic ? cinematic->ResourceId.Id : 0);

    const FirstMatch match = FindFirstMatch(*campaign);
    if (!match.Scenario) {
        Log::Error(Format(
            "MenuOnboardingProgress Failed to find the first match scenario from content. CampaignId:{0}, ActId:{1}, "
            "ChapterId:{2}",
            campaignId, match.Place.ActId, match.Place.ChapterId));
        return Show({Localized("onboarding.error.topBody.failFindScenario"),
                     Localized("onboarding.error.body.failFindScenario", campaignId, match.Place.ActId,
                               match.Place.ChapterId)});
    }
    // Holds a copy of the match, because it runs only after the film or the dialog. The listeners
    // are added before the launch, so that a refusal that comes at once is heard too.
    auto launch = Bound(this, [this, match] {
        ShowLoadingScreen();
        for (Event<>* lost : MatchLostEvents())
            lost->Add(this, &MenuOnboardingProgress::HandleMatchLost);
        PlayWindows::Instance()->GetPlayWin()->LaunchCampaign(match.Place, match.Scenario->ResourceId,
                                                              IUserCampaignChoice::First);
    });
    if (cinematic) {
        ShowLoadingScreen();
        return BeginStep(PlayCinematic(cinematic, launch));
    }
    Log::Error(
        Format("MenuOnboardingProgress Failed to find prologueCinematicData, going to launch match after user "
               "confirms popup. ActId: {0}, ChapterId: {1}",
               prologue.ActId, prologue.ChapterId));
    Show({.Top = Localized("onboarding.error.topBody.failFindCinematic"),
          .Body = Localized("onboarding.error.body.failFindCinematic", prologue.ActId, prologue.ChapterId),
          .OnHidden = launch});
}

void MenuOnboardingProgress::WaitForPrologue(const StoryPlace& prologue, int32_t cinematicId) {
    Log::Info(
        "MenuOnboardingProgress.TryStartFirstMatchFlow() waiting for Campaign to acknowledge we've seen Prologue "
        "chapter intro...");
    // Begun before the report is sent, so that HandleOnCampaignsRefresh finds a wait running
    // however soon the refresh comes.
    _campaignWait = StartRoutine(WaitForCampaignDataThenGoToNextState());
    // The service tells the player about the failure itself.
    auto refused = [this](ResultCode) {
        // Otherwise the timeout's dialog could follow the one about the refusal.
        _campaignWait.Stop();
        StartRoutine(RetryAfterDialog());
    };
    CampaignService::OnChapterIntroShown(prologue, cinematicId, nullptr, Bound(this, refused));
}

std::array<Event<>*, 2> MenuOnboardingProgress::MatchLostEvents() {
    PlayWindows& windows = *PlayWindows::Instance();
    return {&windows.GetPlayWin()->OnMatchRequestError, &windows.OnStoryMatchLost};
}

void MenuOnboardingProgress::HandleMatchLost() {
    // A refused request raises both events, but is handled once.
    for (Event<>* lost : MatchLostEvents())
        lost->RemoveAll(this);
    StartRoutine(RetryAfterDialog());
}

// Behind the dialog of a failure there is no screen to go back to, so the step is tried again when it closes.
Routine MenuOnboardingProgress::RetryAfterDialog() {
    _loadingScreen.reset();
    // The dialog comes after the callback that leads here.
    co_await WaitSeconds(SecondsBetweenTries);
    // Without the pause above, the count could still be 0 before the dialog is there, and the
    // retry would run at once.
    co_await WaitUntil([] { return WinManager::Instance()->PopupCount() == 0; });
    GoToNextState();
}

void MenuOnboardingProgress::ShowWelcomePopup() {
    std::vector<std::string> bullets;
    // Each topic completes a localisation key, as in campaign.welcome.message.bullets.dailyquests,
    // and becomes one line of the body.
    for (const char* topic : {"dailyquests", "soloandversus", "practicemode", "rankedplayl", "andlotsmore"})
        bullets.push_back(Localized(std::string("campaign.welcome.message.bullets.") + topic));
    // The flag is requested only when the popup closes, so a player who quits before that sees it
    // again.
    auto goOn = [this] { BeginStep(RequestFlagAndGoOn(Flag::HasSeenWelcomePopup)); };
    Notices::Insist({.TitleText = Localized("campaign.welcome.title"),
                     .TopBodyText = Localized("campaign.welcome.message"),
                     .BodyText = Text::Join(bullets, "\n"),
                     .HideCallback = Bound(this, goOn)});
}

// Without the campaign the player gets a dialog and stays on the current screen. Otherwise the
// campaign is selected before the change of state, so that the story state finds it set.
void MenuOnboardingProgress::GoToStory() {
    if (!GetOnboardingCampaign())
        return Show({Localized("onboarding.error.failFindCampaign", NewPlayer::GetOnboardingCampaignId())});
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::MainMenuState);
    StoryState::SetSelectedCampaignId(NewPlayer::GetOnboardingCampaignId());
    GoToState("StoryState");
}
