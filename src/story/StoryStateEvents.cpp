/*
 * Takes an event from the press on its coin through its dialogue to a match or to its completion,
 * claims the rewards and then checks whether the chapter's ending is due. HandleCoinsShown() is
 * the other way in: it follows up the last match, a missed ending or a hidden event, and may reuse
 * OnEventCoinPressed() without a coin. The steps refer to the chapter in _currentChapterInfo.
 * Progress is read after a report has been awaited, because completion decides what comes next.
 */
#include <algorithm>
#include <tuple>

#include "base/Format.h"
#include "base/Log.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "engine/ui/Selectable.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/Inventory.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/Rewards.h"
#include "story/StoryReport.h"
#include "story/StoryState.h"
#include "story/map/ChapterEventRewardsWin.h"
#include "story/map/StoryMap3dUI.h"
#include "story/map/StoryMapWin.h"
#include "ui/settings/SettingsManager.h"

// An event on the map, from the press on its coin to its rewards.

using enum DialogueModalType;

void StoryState::OnEventCoinPressed(const Ptr<ChapterEvent>& event, const Ref<Selectable>& coin) {
    if (Ref<Matching> matching = ServicesManager::Instance()->Matching;
        matching && !matching->CurrentMatchRequestId().empty())
        return Log::Info(
            "StoryState.OnEventCoinPressed() ignoring coin press because Matching is CurrentMatchRequestId null:False");
    if (_storyMapWin->IsBusy() || _transition.IsRunning())
        return Log::Info("StoryState.OnEventCoinPressed() ignoring coin press because StoryMapWin is animating.");
    _mapSelection->TrySelectQuorrinWin();
    // A return from a match and a hidden event pass no coin, so the default selection stays as it
    // is here.
    if (coin)
        _mapSelection->SetDefault(*coin);
    if (TryShowEventModal(event, Intro))
        return;
    if (IsMatch(event))
        OnChapterEventScenarioSelected({_currentChapterInfo, event});
    else
        StartRoutine(CompleteDialogueEvent(event, std::nullopt));
}

bool StoryState::TryShowEventModal(const Ptr<ChapterEvent>& event, DialogueModalType type) {
    // The callback holds its own Ptr to the event, because it runs after this call has returned.
    auto onChosen = [this, event, type](int32_t choiceIndex) {
        if (type == Intro)
            OnChapterEventIntroModalChoiceMade(event, choiceIndex);
        else
            StartRoutine(OnChapterEventEndingModalChoiceMade(event, choiceIndex));
    };
    // Only the intro of an event that lies on the map gets a close button. An ending dialogue and
    // the intro of a hidden event are shown without one.
    const bool isShown = _storyMapWin->TryShowModal(
        {.ChapterEventId = event->ResourceId.Id,
         .Modal = type == Intro ? event->IntroModal : event->EndingModal,
         .Type = type,
         .ShowsCloseButton = type == Intro && !event->IsHiddenFromMap,
         .OnChosen = Bound(this, onChosen),
         .OnBeginHide = Bound(this, [this, event] { _storyMap3dUI->StartEventModalToMapAnimation(*event); })});
    if (isShown)
        _storyMap3dUI->StartEventMapToModalAnimation(*event);
    return isShown;
}

void StoryState::OnChapterEventIntroModalChoiceMade(const Ptr<ChapterEvent>& event, int32_t choiceIndex) {
    // The answer is sent together with the request for the match.
    if (IsMatch(event))
        return OnChapterEventScenarioSelected({_currentChapterInfo, event, choiceIndex});
    _storyMapWin->HideModal();
    // An answer given before is not reported again. The routine still runs, because earlier
    // rewards may be unclaimed.
    const bool isNew = !CampaignService::HasChapterEventModalChoiceBeenMade(_currentChapterInfo, event->ResourceId.Id,
                                                                            Intro, choiceIndex);
    StartRoutine(CompleteDialogueEvent(event, isNew ? std::optional(choiceIndex) : std::nullopt));
}

// Without a new choice nothing is sent and `report` stays null. That later decides where the
// rewards come from: the report's own list after a fresh answer, otherwise the list of the reward
// service after a wait for its news.
Routine StoryState::CompleteDialogueEvent(Ptr<ChapterEvent> event, std::optional<int32_t> newChoiceIndex) {
    Ptr<StoryReport> report;
    if (newChoiceIndex) {
        Log::Info(Format("StoryState.OnChapterEventInroModalChoiceMade() chapterEvent:{0}, choiceIndex:{1}",
                         ToString(event->ResourceId), *newChoiceIndex));
        report = StoryReport::OfChoice(_currentChapterInfo, *event, Intro, *newChoiceIndex);
        const std::string& name = event->ResourceId.UniqueName;
        co_await WaitForDataRefresh(report, WaitForRefreshState::ChapterEventIntroModalChosen,
                                    VitalStep{"OnChpaterEventIntroModalChoiceMade", "chapterEvent:" + name});
        Log::Info(
            Format("StoryState.OnChapterEventInroModalChoiceMade() callback in "
                   "CampaignService.OnChapterEventModalOptionChosen() rewards.Count:{0}",
                   report->Rewards().size()));
        _loadingScreen.reset();
    }
    const bool isComplete = _currentChapterInfo.IsComplete(*event);
    _storyMap3dUI->UpdateCoinCompletedUi(*event, isComplete);
    if (!isComplete)
        co_return;

    Ref<Rewards> rewards = ServicesManager::Instance()->Rewards;
    // Rewards that can't be claimed now don't stop the story: the coins return and the ending gets
    // its chance.
    if (!rewards->IsReady()) {
        Log::Warning(Format(
            "StoryState.OnChapterEventIntroModalComplete() reward service NOT ready. rewards==null : {0}", !report));
        _storyMap3dUI->SetEventCoinsVisibility(true);
        TryShowFirstTimeChapterEndingFlow();
        co_return;
    }
    // An earlier visit may have left rewards unclaimed.
    if (!report) {
        const LoadingScreenRequest loadingScreen(Name(), {.HasClearBg = true});
        co_await rewards->News();
    }
    std::vector<RewardDescription> descriptions = report ? report->Rewards() : rewards->RewardDescriptions();
    co_await AcceptAndShowCardRewards(std::move(descriptions));
}

Routine StoryState::AcceptAndShowCardRewards(std::vector<RewardDescription> descriptions) {
    const std::vector<RewardId> ids = UnclaimedCampaignRewards(descriptions);
    // With nothing to claim, the ending flow starts only for a complete chapter. Without that
    // check, an incomplete one would go on to its hidden events from here.
    if (ids.empty()) {
        _storyMap3dUI->SetEventCoinsVisibility(true);
        if (CampaignService::IsChapterComplete(_currentChapterInfo))
            TryShowFirstTimeChapterEndingFlow();
        co_return;
    }
    ServicesManager& services = *ServicesManager::Instance();
    ShowLoadingScreen({.HasClearBg = true});
    Answer<std::optional<std::vector<AcceptRewardResult>>> accepted;
    services.Rewards->AcceptReward(ids, accepted);
    co_await accepted;
    _loadingScreen.reset();
    if (accepted.Value()) {
        if (services.Inventory->IsReady())
            services.Inventory->Refresh();
        _storyMapWin->ShowRewardsWin(*accepted.Value(), Bound(this, &StoryState::TryShowFirstTimeChapterEndingFlow));
    }
    _storyMap3dUI->SetEventCoinsVisibility(true);
}

Routine StoryState::OnChapterEventEndingModalChoiceMade(Ptr<ChapterEvent> event, int32_t choiceIndex) {
    _storyMapWin->HideModal();
    if (!CampaignService::HasChapterEventModalChoiceBeenMade(_currentChapterInfo, event->ResourceId.Id, Ending,
                                                             choiceIndex)) {
        // Awaited so that the ending flow below sees the new choice. No vital step is given, so a
        // failed report alone does not end the visit.
        co_await WaitForDataRefresh(StoryReport::OfChoice(_currentChapterInfo, *event, Ending, choiceIndex),
                                    WaitForRefreshState::ChapterEventEndingModalChosen);
        _loadingScreen.reset();
    }
    TryShowFirstTimeChapterEndingFlow();
}

// --- When all coins lie on the map ---

void StoryState::HandleCoinsShown() {
    _mapSelection->Connect3dAnd2dSelectables();
    // A film that is about to be seen again brings the coins once more.
    if (_storyMapWin->IsBusy() || _transition.IsRunning())
        return;
    // The flag is set before the match is followed up, whatever comes of it, so this happens once.
    // The check for a busy window has to stand above: otherwise a call that does nothing more
    // would use up the flag.
    if (!std::exchange(_isReturnFromMatchFlowHandled, true) && TryReturnFromMatch())
        return;
    if (IsEndingMissed())
        TryShowFirstTimeChapterEndingFlow();
    else
        HandleIncompleteHiddenChapterEvents();
}

bool StoryState::TryReturnFromMatch() {
    const SettingsManager& settings = *SettingsManager::Instance();
    const MatchCampaignDesc& match = settings.LastMatchCampaignDesc;
    const auto& events = _currentChapterInfo.FindChapter()->ChapterEvents;
    Ptr<ChapterEvent> event = FindById(events, match.ChapterEventId);
    // The last match counts only if its event is in this chapter, it was played in the same mode,
    // and the player has data for the event.
    if (!event || match.IsMastery != _currentChapterInfo.IsMastery || !_currentChapterInfo.UserEvent(*event))
        return false;

    // A match that was not won brings the event up again, even if an earlier win has completed it.
    // Only a win goes on to the ending dialogue or, without one, to the chapter's ending.
    if (!_currentChapterInfo.IsComplete(*event) || settings.GameCompletionType != SettingsData::EndGameType::Win)
        OnEventCoinPressed(event, nullptr);
    else if (!TryShowEventModal(event, Ending))
        TryShowFirstTimeChapterEndingFlow();
    // The place in the list serves as the index: the third event gives 2.
    _mapSelection->UpdateDefaultEventCoinSelection(_currentChapterInfo,
                                                   std::ranges::find(events, event) - events.begin());
    return true;
}

void StoryState::HandleIncompleteHiddenChapterEvents() {
    const StoryPlace& place = _currentChapterInfo;
    const std::tuple<bool, const char*, int32_t> needed[] = {
        {bool(place.FindCampaign()), "failed to find Campaign content id:", place.CampaignId},
        {bool(place.FindAct()), "failed to find Act content id:", place.ActId},
        {bool(place.FindChapter()), "failed to find Chapter content id:", place.ChapterId},
        {bool(place.UserCampaign()), "Couldn't find user campaign data for campaignId:", place.CampaignId},
        {bool(place.UserAct()), "Act not unlocked:", place.ActId},
        {bool(place.UserChapter()), "Chapter not unlocked:", place.ChapterId}};
    // Ordered from the outside in, so the log names the outermost thing missing: without a
    // campaign, it complains of that and not of the chapter.
    for (const auto& [isFound, complaint, id] : needed) {
        if (!isFound)
            return Log::Error(Format("HandleIncompleteHiddenChapterEvents {0}{1}", complaint, id));
    }
    // Opens just the first hidden event that the player has data for and has not completed. Once
    // it is complete, the next call skips it and finds the one after.
    for (const Ptr<ChapterEvent>& event : place.FindChapter()->ChapterEvents) {
        if (event->IsHiddenFromMap && place.UserEvent(*event) && !place.IsComplete(*event))
            return OnEventCoinPressed(event, nullptr);
    }
    _mapSelection->UpdateDefaultEventCoinSelection(_currentChapterInfo, 0);
}
