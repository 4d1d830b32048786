/*
 * Leads the player through a story, into its matches and back. Enabled sets the starting place,
 * and Enter, at once or after a refresh, picks the first screen: chapters for a linear story,
 * episodes or the map for others. Matches start in OnChapterEventScenarioSelected; _lastLaunch and
 * the last match in the settings tell a later Enabled where to resume. Steps reported to the
 * backend are awaited in WaitForDataRefresh, which leaves the state when progress cannot be had.
 * _transition marks a running change of screen, during which going back and replays are ignored.
 */
#include "story/StoryState.h"

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "config/match/Scenario.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "match/session/ChallengeFlow.h"
#include "menu/StateLoading.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/CampaignService.h"
#include "story/StoryReport.h"
#include "story/chapters/ChapterSelectWin.h"
#include "story/episodes/EpisodeSelectWin.h"
#include "story/map/StoryMap3dUI.h"
#include "story/map/StoryMapWin.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

// Static, so the selection outlasts a single state object. Enabled and Look start from it, while
// _currentChapterInfo follows the player within the story.
AccountWide<int32_t> StoryState::_selectedCampaignId;
AccountWide<int32_t> StoryState::_selectedActId;

// Set just before a match is handed over. Enabled keeps _lastLaunch only if it finds this
// sub-state again.
static constexpr const char* PlayWinSubState = "PlayWin";

DESCRIBE(StoryState, _storyMap3dUI, _chapterSelectWin, _storyMapWin);

void StoryState::Created() {
    State::Created();
    StoryMapWin& window = *_storyMapWin;
    StoryMap3dUI& map = *_storyMap3dUI;
    // Must exist before the coins come to rest, because the handler for landing coins below uses
    // it without a check.
    _mapSelection.emplace(_storyMap3dUI, _storyMapWin);
    window.QuorrinWin()->AddAllowedSelectableParent(map.GetEventCoinContainerTransform());
    _chapterSelectWin->OnPlayPressed.Add(this, &StoryState::HandleChapterPlayPressed);

    // These two events go straight from the window to the map, which moves the coin along with the
    // dialogue without this state taking part.
    window.OnModalCoinHolderReady.Add(&map, &StoryMap3dUI::UpdateModalCoinHolderTransform);
    window.OnModalDialogueUpdated.Add(&map, &StoryMap3dUI::UpdateModalCoin);
    window.OnCinematicStarted.Add(this, [this] { StartRoutine(DelayedRevealCinematic()); });
    window.OnIntroCinematicEnded.Add(this, &StoryState::ShowMap);
    window.OnEndingCinematicEnded.Add(this,
                                      [this](int32_t film) { StartRoutine(OnChapterEndingCinematicEnded(film)); });
    // A request that comes during a transition or while the window is busy is dropped, not queued.
    window.OnCinematicReplayRequested.Add(this, [this](DialogueModalType type, int32_t film) {
        if (!_transition.IsRunning() && !_storyMapWin->IsBusy())
            _transition = StartRoutine(Replay(type, film));
    });

    map.OnMapShowComplete.Add(this, &StoryState::HandleMapShown);
    map.OnEventCoinLandOnMap.Add(this, [this] { _mapSelection->SelectDefaultOnceCoinsRest(); });
    map.OnEventCoinShowComplete.Add(this, &StoryState::HandleCoinsShown);
    map.OnEventCoinPressed.Add(this, &StoryState::OnEventCoinPressed);
}

// Makes both ways into a match usable again, the play button of a linear story and the choice on
// the map. It runs when no scenario was found and when the error popup closes.
void StoryState::HandleMatchGivenUp() {
    _chapterSelectWin->TogglePlayButtonInteractable(true);
    _storyMapWin->OfferChoiceAgain();
}

void StoryState::HideDialogue() {
    _storyMapWin->HideModal();
}

// --- Entering ---

ScreenLook StoryState::Look() const {
    ScreenLook look = State::Look();
    // Asks for the selected campaign, because _currentChapterInfo is empty between Disabled and
    // Enabled. An unknown campaign keeps the look of the base class.
    Ptr<Campaign> campaign = StoryPlace{*_selectedCampaignId}.FindCampaign();
    if (campaign && !campaign->IsLinear) {
        look.Backdrop = BackgroundType::Scroll_Background;
        look.IsLit = true;
    }
    return look;
}

void StoryState::Enabled() {
    _hasFadedByItself = _goesBackFromPuzzle = false;
    if (Ref<Matching> matching = ServicesManager::Instance()->Matching)
        matching->MatchRequestCancel();
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::StoryState);
    // Only the campaign is known so far: act and chapter are 0 and the difficulty is the normal
    // one until a screen or a past match sets them.
    _currentChapterInfo = {*_selectedCampaignId};
    // Coins and map stay hidden until the chosen way in shows them; a linear story does without
    // them.
    _storyMap3dUI->SetEventCoinsVisibility(false);
    _storyMap3dUI->SetMapVisibility(false);
    // A friend who waits for the player's deck comes before the match of the story.
    if (SubState != PlayWinSubState || ChallengeFlow::Instance()->CurrentPhase() == ChallengeFlow::Phase::Choosing ||
        (_lastLaunch && _lastLaunch->Place.CampaignId != *_selectedCampaignId))
        _lastLaunch.reset();
    // This must be asked before Enter, which can mark the return from the match as handled.
    if (IsBackFromVictory())
        _transition = StartRoutine(EnterWithNews());
    else
        Enter();
}

// The progress from before the match knows nothing of the victory, and would ask for it again.
Routine StoryState::EnterWithNews() {
    // Lives as long as this routine, so the loading screen covers both the refresh and the first
    // steps of Enter.
    const StateLoading loadingScreen(*this);
    Answer<> refreshed;
    ServicesManager::Instance()->Campaign->Refresh(refreshed);
    co_await refreshed;
    Enter();
}

// Missing data is ruled out first, since the branches below rely on both the content and the
// player's progress. A kept launch comes before the plain list of chapters, so that a player who
// was choosing a deck gets back to that match.
void StoryState::Enter() {
    Ptr<Campaign> campaign = _currentChapterInfo.FindCampaign();
    if (!campaign || !_currentChapterInfo.UserCampaign()) {
        ShowCampaignMissing();
    } else if (!campaign->IsLinear) {
        EnterMapStory(*campaign);
    } else if (_lastLaunch) {
        _chapterSelectWin->Resume(_lastLaunch->Place);
        _chapterSelectWin->HandlePlayPressed();
    } else {
        // A map whose match was the last one still waits for the player.
        _isReturnFromMatchFlowHandled |=
            SettingsManager::Instance()->LastMatchCampaignDesc.CampaignId == *_selectedCampaignId;
        // The flag now stands if the last match was from this story. While it is set,
        // IsBackFromVictory is false and no further refresh is made for that victory.
        _chapterSelectWin->Show(*_selectedCampaignId);
    }
}

// A lost match or one from another story does not count, and neither does a return that was
// already handled.
bool StoryState::IsBackFromVictory() const {
    const SettingsManager& settings = *SettingsManager::Instance();
    return !_isReturnFromMatchFlowHandled && settings.LastMatchCampaignDesc.CampaignId == *_selectedCampaignId &&
           settings.GameCompletionType == SettingsData::EndGameType::Win;
}

// The order of the cases is their priority: rewards of a finished ending, the return from a match,
// a kept launch, and then the normal way in through episodes or the puzzle map.
void StoryState::EnterMapStory(const Campaign& campaign) {
    const int32_t id = campaign.ResourceId.Id;
    // The exchange empties the field even if the ending belongs to another story. With an ending
    // of campaign 3 stored, entering campaign 5 drops it and goes on below.
    if (std::optional<StoryPlace> ended = std::exchange(_waitForChapterEndingRewards, {});
        ended && ended->CampaignId == id) {
        _currentChapterInfo = *ended;
        return OnChapterEndingComplete();
    }
    const MatchCampaignDesc& match = SettingsManager::Instance()->LastMatchCampaignDesc;
    const StoryPlace played{match.CampaignId, match.ActId, match.ChapterId, match.IsMastery};
    // The difficulty of the last match carries over within the same story; after a match from
    // another one it falls back to normal.
    _currentChapterInfo.IsMastery = played.CampaignId == id && played.IsMastery;
    // The player's record of the chapter is required too, because the map is about to open at that
    // place.
    const bool isBackFromMatch = !_isReturnFromMatchFlowHandled && played.CampaignId == id && played.UserChapter();
    if (isBackFromMatch) {
        HandleEpisodeSelected(played);
    } else if (_lastLaunch) {
        HandleEpisodeSelected(_lastLaunch->Place);
        // The episode has to be selected first, so that the map stands behind the match that is
        // launched again.
        OnChapterEventScenarioSelected(*_lastLaunch);
    } else if (!campaign.IsPuzzle) {
        _transition = StartRoutine(ShowEpisodeSelectWindow(false));
    } else if (!TryGoToPuzzleMap()) {
        HandleOnBack();
    }
}

void StoryState::ShowCampaignMissing() {
    // The player's progress is named first and the content second. A known story without progress
    // therefore reads "null", "found".
    auto state = [](bool isFound) { return isFound ? "found" : "null"; };
    Notices::Insist({.TitleText = Localized("error.generic.title"),
                     .TopBodyText = Localized("storyState.error.topBody.findCampaign"),
                     .BodyText = Localized("storyState.error.body.findCampaign",
                                           state(_currentChapterInfo.UserCampaign() != nullptr),
                                           state(_currentChapterInfo.FindCampaign() != nullptr))});
    Log::Error(
        Format("Story state invalid campaign data _currentChapterInfo.cmapaignId:{0}", _currentChapterInfo.CampaignId));
    HandleOnBack();
}

// --- Waiting ---

void StoryState::ShowLoadingScreen(const LoadingScreenOptions& options) {
    // The new screen is built before the assignment destroys the old one, so replacing one leaves
    // no gap between them.
    _loadingScreen = std::make_unique<StateLoading>(*this, options);
}

// Returns to the caller when the story can go on: the step is confirmed, or it was refused but is
// not vital, and progress exists. A loading screen opened here is still up then, and the caller
// has to remove it. In the other cases the state is left and the caller does not continue.
Routine StoryState::WaitForDataRefresh(Ptr<StoryReport> report, WaitForRefreshState waitingState,
                                       std::optional<VitalStep> vitalStep) {
    if (!report->IsDone()) {
        // After the last film the screen is empty, so the loading screen comes at once.
        const bool isImmediate = waitingState == WaitForRefreshState::ChapterEndingCinematicEnded;
        ShowLoadingScreen({.IsImmediate = isImmediate, .FgDelay = isImmediate ? 0.f : 1.f});
        StartRoutine(RefreshWhenLate(report, waitingState));
        co_await report;
    }
    // An answer without a new list is a failure even for a step that is not vital, because the
    // progress at hand may be out of date. A plain refusal leaves that progress valid.
    if ((report->IsConfirmed() || (report->IsRefused() && !vitalStep)) && _currentChapterInfo.UserCampaign())
        co_return;
    if (report->IsRefused() && vitalStep)
        Log::Error(Format("StoryState.{0}() failure:{1}, {2}", vitalStep->Who, report->Failure(), vitalStep->What));
    else
        Log::Error(Format("StoryState leaves for the main menu. {0} failure:{1}, campaignId:{2}, chapterId:{3}",
                          ToString(waitingState), report->IsConfirmed() ? "no progress" : report->Failure(),
                          _currentChapterInfo.CampaignId, _currentChapterInfo.ChapterId));
    _loadingScreen.reset();
    // The routine that waits here is stopped, too, and so does not go on without the data.
    StopAllRoutines();
    HandleOnBack();
    // Without this wait the routine would finish and hand control back to its caller before the
    // stop takes effect.
    co_await NextFrame();
}

// Asks for the progress one more time if the report is still waiting after a second. It does not
// end the report, whose stage changes solely in its own callbacks.
Routine StoryState::RefreshWhenLate(Ptr<StoryReport> report, WaitForRefreshState waitingState) {
    constexpr float Patience = 1;
    co_await WaitSeconds(Patience);
    if (report->IsDone())
        co_return;
    Log::Warning(
        Format("StoryState waiting for refresh never got one after waiting {0} second(s), _waitForRefreshState:{1}, "
               "calling manual refresh.",
               Patience, ToString(waitingState)));
    ServicesManager::Instance()->Campaign->Refresh();
}

// --- Matches ---

void StoryState::HandleChapterPlayPressed(const StoryPlace& chapter) {
    // Stored before the checks, because the popup and the log below name the chapter from here.
    _currentChapterInfo = chapter;
    Ptr<Chapter> content = chapter.FindChapter();
    // The match of a linear story counts as begun with the first answer, though nothing was asked.
    if (content && !content->ChapterEvents.empty() && IsMatch(content->ChapterEvents.front()))
        return OnChapterEventScenarioSelected({chapter, content->ChapterEvents.front(), 0});
    ShowScenarioMissing();
    LogErrorsChapterSelectWinOnPlay();
}

// Takes the launch by value on purpose: EnterMapStory passes *_lastLaunch, which is reset below
// while place and event are still needed.
void StoryState::OnChapterEventScenarioSelected(Launch launch) {
    const auto& [place, event, choiceIndex] = launch;
    const ChapterEventOutcome pending = place.IntroChoice(*event, choiceIndex);
    // The answer is not in the player's records yet, so it is passed along as pending. A negative
    // index means that no answer was given, and then nothing is passed.
    Ptr<Scenario> scenario = GameManager::Instance().FindScenario(CampaignService::GetScenarioIdToLaunch(
        place.CampaignId, place.IsMastery, *event, choiceIndex >= 0 ? &pending : nullptr));
    if (!scenario)
        return HandleMatchGivenUp();
    const bool asksForDeck = scenario->ScenarioAllowsUserDeckSelection();
    // A launch is kept only for a match that asks for a deck. For other matches an older one must
    // go, or Enabled would start it again.
    _lastLaunch.reset();
    if (asksForDeck) {
        _storyMapWin->PutModalBehind();
        _lastLaunch = launch;
    }
    // Has to come before the match is handed over, so that a later Enabled finds the sub-state
    // that lets it keep the launch.
    OnSubStateChanged(PlayWinSubState);
    const MatchCampaignDesc desc{place.CampaignId, place.ActId, place.ChapterId, event->ResourceId.Id, place.IsMastery};
    // Shifts the index by one, so that no answer becomes 0: -1 gives 0, the first answer 0 gives 1
    // and the second gives 2.
    OnMatchChosen({desc, scenario->ResourceId, static_cast<IUserCampaignChoice>(choiceIndex + 1), asksForDeck});
}

// Giving up the match hangs on the hiding of the popup, so the play button comes back whether the
// player uses the close button or the background.
void StoryState::ShowScenarioMissing() {
    WinManager::Instance()->Popup()->Show(
        {.TitleText = Localized("error.generic.title"),
         .TopBodyText = Localized("storyState.error.topBody.findScenario"),
         .BodyText = Localized("storyState.error.body.findScenario", _currentChapterInfo.ChapterId,
                               _currentChapterInfo.CampaignId),
         .ShowCloseBtn = true,
         .ClickingBackgroundTriggersHide = true,
         .HideCallback = Bound(this, &StoryState::HandleMatchGivenUp)});
}

// Goes from the story inwards to the events and stops at the first thing that is missing, so the
// last line in the log shows where the chain breaks.
void StoryState::LogErrorsChapterSelectWinOnPlay() const {
    const StoryPlace& place = _currentChapterInfo;
    auto tell = [](const std::string& fact) { Log::Error("StoryState _chapterSelectWin.OnPlayPressed() " + fact); };
    auto tellOfPlace = [&](const std::string& fact) {
        tell(Format("{0}. _currentChapterInfo.CampaignId:{1}, chapterId:{2}", fact, place.CampaignId, place.ChapterId));
    };
    tell(
        Format("_chapterSelectWin - SelectedCampaignId:{0}, SelectedActId:{1}, SelectedChapterId:{2}, "
               "VisibleActId:{3}, IsMastery:{4}",
               place.CampaignId, place.ActId, place.ChapterId, _chapterSelectWin->VisibleActId(), place.IsMastery));
    // Can be asked before the null checks, since it yields act 0 and chapter 0 when data is
    // missing.
    const StoryPlace highest = place.HighestUnlocked();
    if (place.UserCampaign())
        tell(Format("userCampaignData - highestUnlockedActId:{0}, highestUnlockedChapterId:{1}", highest.ActId,
                    highest.ChapterId));
    else
        tellOfPlace("found null user campaign data");
    if (!place.FindCampaign())
        return tellOfPlace("found null Campaign content");
    Ptr<Chapter> chapter = place.FindChapter();
    if (!chapter)
        return tellOfPlace("failed to find Act content");
    const size_t events = chapter->ChapterEvents.size();
    // The missing scenarios are concluded, not checked: with events present, the caller gets here
    // only if the first one has no match.
    tellOfPlace(Format("selected chapter has {0} ChapterEvents", events) +
                (events > 0 ? ", but 0th event has 0 GatedScenarios" : ""));
    // Ends without a word because the missing progress was already logged above.
    if (!place.UserCampaign())
        return;
    if (!place.UserAct())
        return tellOfPlace("found null user Act data");
    if (!place.UserChapter())
        return tellOfPlace("found null user Chapter data");
    tell(Format("userChapterData.chapterEventData.Length:{0}", place.UserChapter()->chapterEventData.size()));
    for (const IUserChapterEventData& event : place.UserChapter()->chapterEventData)
        tell(Format("userChapterEventData - {0}, isComplete:{1}", event.chapterEventId, event.isComplete));
}

// --- Leaving ---

bool StoryState::IsMapActive() const {
    return _storyMap3dUI->Object().IsActive();
}

bool StoryState::IsEpisodeSelectWinActive() const {
    return _episodeSelectWin && _episodeSelectWin->Object().IsActive();
}

// True means that the press is used up here, false that the state itself is to be left. A press
// during an animation or transition is swallowed. Only the map of a story with episodes leads back
// one step; a puzzle map has no episode list behind it.
bool StoryState::OnBack() {
    if (_storyMap3dUI->IsAnimating() || _storyMapWin->IsAnimating() || _transition.IsRunning() || IsExiting)
        return true;
    Ptr<Campaign> campaign = _currentChapterInfo.FindCampaign();
    _goesBackFromPuzzle = campaign && campaign->IsPuzzle;
    if (!campaign || campaign->IsPuzzle || !_currentChapterInfo.UserCampaign() || IsEpisodeSelectWinActive() ||
        !IsMapActive())
        return false;
    // Old routines are stopped before the way back begins, or it would be stopped along with them.
    StopAllRoutines();
    _loadingScreen.reset();
    _transition = StartRoutine(GoBackToEpisodes());
    return true;
}

Routine StoryState::StartExiting(std::string) {
    // Stops everything that waits, because it would lead on in the story.
    StopAllRoutines();
    _chapterSelectWin->Hide();
    // Worked out before the fade, which hides the map and would turn the answer to false. A puzzle
    // map fades as well but is not counted.
    _hasFadedByItself = (IsMapActive() || IsEpisodeSelectWinActive()) && !_goesBackFromPuzzle;
    if (IsMapActive())
        co_await FadeOutMap();
    if (_episodeSelectWin)
        co_await _episodeSelectWin->Hide();
}

// The window goes at once, but the map is hidden only after its animation, because hiding it
// earlier would cut the fade short.
Routine StoryState::FadeOutMap() {
    _storyMapWin->Hide();
    co_await _storyMap3dUI->PlayMapFadeOutAnimation();
    _storyMap3dUI->Hide();
}

// Leaves _lastLaunch alone, since the state is also disabled on the way to a match. The next
// Enabled decides whether it still holds.
void StoryState::Disabled() {
    _loadingScreen.reset();
    _currentChapterInfo = {};
    // The windows go before this state when the scene is destroyed.
    if (!_chapterSelectWin || !_storyMapWin || !_storyMap3dUI || !WinManager::Instance())
        return;
    _chapterSelectWin->Hide();
    _storyMapWin->Hide();
    _storyMap3dUI->Hide();
    // Switched off directly, because Hide of this window is a routine to be awaited and Disabled
    // cannot wait.
    if (_episodeSelectWin)
        _episodeSelectWin->Object().SetActive(false);
}
