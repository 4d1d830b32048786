/*
 * Begins a chapter with its intro dialogue and ends it with its ending dialogue, film and rewards.
 * Each step starts the next through a callback or a routine: a dialogue closes, what was seen is
 * reported, and only then do the coins appear or does the story move on. The steps share
 * _currentChapterInfo, so it must name the right chapter before the first of them runs.
 */
#include <algorithm>

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Rewards.h"
#include "store/rewards/RewardsState.h"
#include "story/StoryReport.h"
#include "story/StoryState.h"
#include "story/map/StoryMap3dUI.h"
#include "story/map/StoryMapWin.h"
#include "ui/settings/SettingsManager.h"

// The films and dialogues with which a chapter on the map begins and ends.

using enum DialogueModalType;

// --- The beginning ---

void StoryState::ShowMap() {
    _loadingScreen.reset();
    _storyMap3dUI->SetEventCoinsVisibility(false);
    _storyMap3dUI->SetMapVisibility(true);
}

// A chapter without an intro dialogue takes the same completion at once, so its beginning is still
// reported and its coins still appear.
void StoryState::HandleMapShown() {
    if (CampaignService::HasChapterIntroBeenShown(_currentChapterInfo))
        return _storyMap3dUI->SetEventCoinsVisibility(true, true);
    auto complete = [this] { StartRoutine(OnChapterIntroModalComplete()); };
    if (!TryShowChapterModal(Intro, complete))
        complete();
}

// False means that nothing was shown and onDone will not run, so the caller has to go on by
// itself. The index of the answer is dropped, because no step after a chapter's dialogue depends
// on it.
bool StoryState::TryShowChapterModal(DialogueModalType type, std::function<void()> onDone) {
    Ptr<Chapter> chapter = _currentChapterInfo.FindChapter();
    if (!chapter) {
        Log::Error("Invalid data");
        return false;
    }
    const Ptr<StoryDialogueModal>& modal = type == Intro ? chapter->IntroModal : chapter->EndingModal;
    const bool isShown = _storyMapWin->TryShowModal(
        {.Modal = modal,
         .Type = type,
         .OnChosen = Bound(this, [onDone](int32_t) { onDone(); }),
         .OnBeginHide = Bound(_storyMap3dUI.Get(), &StoryMap3dUI::StartChapterCoinToOffScreenAnimation)});
    if (isShown)
        _storyMap3dUI->StartChapterCoinToModalAnimation(*modal);
    return isShown;
}

Routine StoryState::OnChapterIntroModalComplete() {
    _storyMapWin->HideModal();
    co_await WaitForDataRefresh(StoryReport::OfIntro(_currentChapterInfo, UniqueResourceId::InvalidResourceId_),
                                WaitForRefreshState::ChapterIntroModalShown);
    _loadingScreen.reset();
    _storyMapWin->UpdateReplayWidgets();
    _storyMap3dUI->SetEventCoinsVisibility(true, true);
}

// --- Films ---

Routine StoryState::DelayedRevealCinematic() {
    co_await WaitSeconds(0.5f);
    _loadingScreen.reset();
    _storyMapWin->HideCinematicLoadingWin();
}

// The map has to finish its movement and fade before the film starts. After an ending seen again,
// OnChapterEndingCinematicEnded() finds it already noted and only brings the map back.
Routine StoryState::Replay(DialogueModalType type, int32_t cinematicId) {
    _mapSelection->TrySelectQuorrinWin();
    _storyMapWin->ToggleReplayWidgetsVisibility(false);
    co_await _storyMap3dUI->WaitForAnimationToComplete();
    co_await _storyMap3dUI->PlayMapFadeOutAnimation();
    _storyMapWin->StartCinematic(type, cinematicId);
}

// --- The end ---

void StoryState::TryShowFirstTimeChapterEndingFlow() {
    // Hidden events get their turn here only when no new ending is due. An ending without a
    // dialogue goes straight on to its film.
    if (!CampaignService::IsChapterComplete(_currentChapterInfo) ||
        !CampaignService::ChapterHasNewEndingCinematicToShow(_currentChapterInfo))
        HandleIncompleteHiddenChapterEvents();
    else if (!TryShowChapterModal(Ending, [this] { OnChapterEndingModalComplete(); }))
        OnChapterEndingModalComplete();
}

// Starts the film only if FindEnding() has one that is not held back. A held-back ending starts
// nothing and logs nothing; the warning is for a chapter that has gated endings of which none
// matches.
void StoryState::OnChapterEndingModalComplete() {
    _storyMapWin->HideModal();
    const Chapter& chapter = *_currentChapterInfo.FindChapter();
    const GatedCinematic* ending = FindEnding();
    if (ending && !IsEndingHeldBack(chapter, *ending))
        _storyMapWin->StartCinematic(Ending);
    else if (!ending && !chapter.GatedEndingCinematics.empty())
        Log::Warning(
            Format("StoryState.OnChapterEndingModalComplete() failed to find gatedCinematicToShow. chapterContent:{0}, "
                   "cinematicIdToShow:{1}",
                   chapter.ResourceId.Id, UniqueResourceId::InvalidResourceId_));
}

// The one that the player's deeds lead to.
const GatedCinematic* StoryState::FindEnding() const {
    return Lists::Find(_currentChapterInfo.FindChapter()->GatedEndingCinematics,
                       CampaignService::GetChapterCinematicIdToLaunch(_currentChapterInfo, Ending),
                       [](const GatedCinematic& each) { return each.Cinematic.resourceId; });
}

// The player may have left before the ending. Only a film is noted as seen: an ending that has none to play now would
// come again at each visit, in place of hidden events.
bool StoryState::IsEndingMissed() const {
    // Counts only while no ending of the chapter has been seen. With one seen and a second one
    // open, the result is false.
    const GatedCinematic* ending = FindEnding();
    return ending && FindCinematic(ending->Cinematic.resourceId) &&
           !IsEndingHeldBack(*_currentChapterInfo.FindChapter(), *ending) &&
           CampaignService::GetSeenChapterCinematics(_currentChapterInfo, Ending).empty();
}

// An ending that a side match has opened waits until the player wins the chapter's own last match again.
bool StoryState::IsEndingHeldBack(const Chapter& chapter, const GatedCinematic& ending) const {
    // Holding back needs a single event that completes the chapter and an ending with required
    // outcomes. Say the finale is 7 and the ending asks for an outcome of 5: after match 5 it
    // waits, after match 7 it plays. If 7 is among the required outcomes, it does not wait.
    if (chapter.ChapterEventsToComplete.size() != 1 || ending.RequiredOutcomes.empty())
        return false;
    const int32_t finale = chapter.ChapterEventsToComplete.front().resourceId;
    if (std::ranges::any_of(ending.RequiredOutcomes,
                            [&](const auto& outcome) { return outcome.ChapterEvent.resourceId == finale; }))
        return false;
    Ptr<ChapterEvent> played =
        FindById(chapter.ChapterEvents, SettingsManager::Instance()->LastMatchCampaignDesc.ChapterEventId);
    return played && IsMatch(played) && played->ResourceId.Id != finale;
}

Routine StoryState::OnChapterEndingCinematicEnded(int32_t cinematicId) {
    if (CampaignService::HasChapterEndingBeenShown(_currentChapterInfo, cinematicId)) {
        ShowMap();
        co_return;
    }
    Ptr<StoryReport> report = StoryReport::OfEnding(_currentChapterInfo, cinematicId);
    const std::string what = Format("campaignId:{0}, chapterId:{1}, cinematicId:{2}", _currentChapterInfo.CampaignId,
                                    _currentChapterInfo.ChapterId, cinematicId);
    co_await WaitForDataRefresh(report, WaitForRefreshState::ChapterEndingCinematicEnded,
                                VitalStep{"OnChapterEndingCinematicEnded", what});
    if (report->Rewards().empty()) {
        OnChapterEndingComplete();
        co_return;
    }
    // The rewards of the ending are only in a new list.
    Answer<> refreshed;
    ServicesManager::Instance()->Rewards->Refresh(refreshed);
    co_await refreshed;
    // Noted before the state changes, since this member is kept while the player is at the rewards
    // and tells which chapter's ending has to go on.
    _waitForChapterEndingRewards = _currentChapterInfo;
    ChangeState(RewardsState::InfoFor(RewardsState::RewardDisplayMode::Standard, RewardsStateOrigin::StoryState));
}

// Right after a first ending one film is seen, so the highest unlocked chapter is opened if it is
// another one. With two seen, that step is skipped, and the player gets the puzzle map again or
// the episodes.
void StoryState::OnChapterEndingComplete() {
    // A player who has played the chapter again for another ending stays in its act.
    if (CampaignService::GetSeenChapterCinematics(_currentChapterInfo, Ending).size() <= 1 &&
        SelectHighestUnlockedEpisode())
        return;
    _loadingScreen.reset();
    if (_currentChapterInfo.FindCampaign()->IsPuzzle)
        HandleEpisodeSelected(_currentChapterInfo);
    else
        _transition = StartRoutine(GoBackToEpisodes());
}
