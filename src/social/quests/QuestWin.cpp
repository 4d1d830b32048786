/*
 * Leads the player from changed quests to completed ones with their rewards, and on to all quests
 * or a choice of new ones. UpdateUi draws the page that _questDisplayMode names, and
 * HandleOnBackgroundClick, which also takes gamepad and window keys, moves on or closes. Waiting
 * for the list and claiming rewards are routines that hold back this step while they run;
 * _isTurningPage and _isFinished do so during a change of page and after the end. News from the
 * quest service redraws the window only when HandleQuestsRefreshed finds nothing in the way.
 */
#include "social/quests/QuestWin.h"

#include <algorithm>

#include "base/Format.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "menu/hints/NewPlayer.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Campaign.h"
#include "services/features/progress/CampaignService.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Rewards.h"
#include "services/features/shop/Packages.h"
#include "social/quests/QuestChooseWin.h"
#include "social/quests/QuestEntry.h"
#include "social/quests/QuestList.h"
#include "ui/PubSubHandlerLifecycleHandler.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(QuestWin, _questList, _oldNotices, _background, _directionsTextContainer, _directionsText, _hint,
         _headerContainer, _quorrinWindow);

namespace {

using enum QuestWin::QuestDisplayMode;
using Status = PolledService::ResponseStatus;

constexpr float MaxRefreshWaitSec_ = 2;

bool HasChoices() {
    return !Services().Quests->QuestChoices().empty();
}

bool IsTitle(const Ptr<QuestDescription>& quest) {
    return quest->questType == "Title";
}

bool IsCompleted(const Ptr<QuestDescription>& quest) {
    return !IsTitle(quest) && quest->numAchieved >= quest->numRequired;
}

LoadingScreenOptions WhileRewardsAreClaimed() {
    return {.IsImmediate = true, .EndsImmediately = true, .HasClearBg = true};
}

void MarkSeen(bool (*isMeant)(const QuestDescription& quest)) {
    std::vector<int32_t> hashes;
    for (const Ptr<QuestDescription>& quest : Services().Quests->QuestDescriptions()) {
        if (isMeant(*quest))
            hashes.push_back(quest->typeNameHash);
    }
    // When no quest is meant, nothing is sent to the service.
    if (!hashes.empty())
        Services().Quests->SetSeen(hashes, [](const auto&) {});
}

// Rewards in a container are presented, and claimed, elsewhere.
std::vector<RewardId> FindQuestRewards() {
    std::vector<RewardId> ids;
    for (const RewardDescription& reward : Services().Rewards->RewardDescriptions()) {
        // Each pass is claimed on its own, so one reward can add several ids, told apart by the
        // index of the pass.
        for (const RewardPassDescription& pass : reward.rewardPasses) {
            if (reward.source == RewardSource::Quest && !pass.claimed &&
                pass.rewardContainerType == RewardContainerType::None)
                ids.push_back({reward.rewardId, pass.rewardPassIndex});
        }
    }
    return ids;
}

}  // namespace

// Negative seen progress marks a quest never seen, which counts only once something is achieved:
// -1 seen with 0 achieved is false, -1 with 1 is true, 2 with 3 is true, 3 with 3 is false.
bool QuestWin::HasUnseenProgress(const QuestDescription& quest) {
    return quest.numAchievedSeen != quest.numAchieved && (quest.numAchievedSeen >= 0 || quest.numAchieved > 0);
}

void QuestWin::MarkNewQuestsSeen() {
    MarkSeen([](const QuestDescription& quest) { return quest.numAchievedSeen < 0; });
}

void QuestWin::ShowQuestWin(bool expandLastQuest, std::function<void()> onComplete) {
    const Quests& quests = *ServicesManager::Instance()->Quests;
    // A list from an earlier answer is good enough while a newer request waits or has failed.
    const bool hasList =
        quests.GetResponseStatus() == Quests::ResponseStatus::Succeeded || !quests.QuestDescriptions().empty();
    if (!hasList)
        Log::Warning("MainMenu.ShowQuestWin() can't show quests because QuestDescriptions is null");

    Descriptions listed = quests.QuestDescriptions();
    std::erase_if(listed, IsTitle);
    const bool hasProgress = std::ranges::any_of(listed, [](const auto& quest) { return HasUnseenProgress(*quest); });
    bool& hasShownQuests = SettingsManager::Instance()->HasShownQuests;
    // After the first showing the window comes only for unseen progress. Otherwise the callback
    // runs at once, so that what the caller has planned next still happens.
    if (!hasList || (hasShownQuests && !hasProgress)) {
        if (onComplete)
            onComplete();
        return;
    }

    hasShownQuests = true;
    // Holds copies, as it may run after this function has returned. UpdateUi comes last because it
    // uses the mode and the hash, and may close the window right away, for which the callback must
    // be in place.
    auto fill = [=](SceneObject& window) {
        auto questWin = window.GetComponent<QuestWin>();
        questWin->SetQuestDisplayMode(hasProgress ? OnlyQuestsThatHaveChanged : AllQuests);
        if (expandLastQuest && !listed.empty())
            questWin->AddNewQuestHash(listed.back()->typeNameHash);
        questWin->SetOnComplete(onComplete);
        questWin->UpdateUi();
    };
    WinManager& windows = *WinManager::Instance();
    windows.WhenMissing(windows.ShowWindow("QuestWin", fill), onComplete);
}

void QuestWin::Created() {
    _background->OnClick.Add(this, &QuestWin::HandleOnBackgroundClick);
    // Gamepad and window keys become clicks on the background, so each way of going on passes the
    // same checks.
    auto tap = [this] { _background->Click(); };
    _questList->OnGamepadCancel.Add(this, tap);
    _questList->OnGamepadSubmit.Add(this, tap);
    _quorrinWindow->SubmitHandler = _quorrinWindow->CancelHandler = [tap](UiEvent& event) {
        event.Use();
        tap();
    };
    auto notices = PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object());
    notices->RegisterHandler("quests_refreshed", Bound(this, &QuestWin::HandleQuestsRefreshed));
    notices->RegisterHandler("campaigns_refresh", Bound(this, &QuestWin::UpdateDirections));
}

void QuestWin::AddNewQuestHash(int32_t questHash) {
    _questList->AddNewQuestHash(questHash);
}

bool QuestWin::IsWaitingForUserInput() const {
    return _questList->IsWaitingForInput;
}

// --- What it shows ---

void QuestWin::UpdateUi() {
    // Both flags may be left from an earlier closing or change of page, and would make the window
    // ignore each press and all news.
    _isFinished = false;
    _isTurningPage = false;
    // Stays hidden until ShowList has quests for it. ShouldUpdateUi takes a hidden list as a
    // reason to draw.
    _questList->Object().SetActive(false);
    _questList->SetShowNewQuestsExpanded(true);
    // An old wait must not report a timeout for a page drawn since. If the service is still
    // waiting, a new wait with the full time begins below.
    _waitingForRefresh.Stop();

    const Status status = Services().Quests->GetResponseStatus();
    Log::Info(Format("QuestWin.UpdateUi() mode:{0}, status:{1}, quests:{2}", _questDisplayMode, status,
                     Services().Quests->QuestDescriptions().size()));
    // Having nothing to show is handled like a press, so the mode decides whether the window
    // closes or goes on.
    if (status == Status::Succeeded && !HasQuestsToShow())
        return HandleOnBackgroundClick();
    _questList->ToggleContainerTopPadding(_questDisplayMode != AllQuests);
    _headerContainer->SetActive(_questDisplayMode == AllQuests);
    _lastShownDisplayMode = _questDisplayMode;
    UpdateDirections();
    if (status == Status::Waiting)
        _waitingForRefresh = StartRoutine(WaitForQuests());
    else if (status == Status::Succeeded)
        ShowQuests();
    else
        ShowNoDataDialog();
}

// An empty list passes all_of as well, so no quests and nothing but titles are the same here.
// Quests are not checked against the mode, so the list itself can still come out empty.
bool QuestWin::HasQuestsToShow() const {
    return (_questDisplayMode == AllQuests && HasChoices()) ||
           !std::ranges::all_of(Services().Quests->QuestDescriptions(), IsTitle);
}

void QuestWin::ShowQuests() {
    if (_questDisplayMode == AllQuests && HasChoices()) {
        Log::Info(Format("QuestWin.UpdatUi() detected quest choices:{0} going to show QuestChoiceWin",
                         Services().Quests->QuestChoices().size()));
        return ShowQuestChoices();
    }
    const Descriptions quests = Services().Quests->QuestDescriptions();
    // Completed quests are listed only after their claim, because the counting of a reward needs
    // totals that include it. The other pages show their list at once. Neither branch starts a
    // claim while one is running.
    if (_questDisplayMode != OnlyQuestsThatHaveCompleted) {
        ShowList(quests);
        // On an earlier visit some rewards may have stayed unclaimed.
        if (_questDisplayMode == AllQuests && !_waitingForRewardsAccept.IsRunning())
            _waitingForRewardsAccept = StartRoutine(AcceptLeftRewards());
    } else if (!_waitingForRewardsAccept.IsRunning())
        _waitingForRewardsAccept = StartRoutine(AcceptQuestRewards(quests));
}

void QuestWin::ShowList(const Descriptions& quests) {
    _questList->Object().SetActive(true);
    _questList->UpdateUi(quests, _questDisplayMode);
    const auto& entries = _questList->GetVisibleQuestEntries();
    _oldNotices->SetActive(entries.size() == 1);
    // A press on a small entry enlarges it, and one on a completed quest does nothing, so the hint has another text.
    const bool leadsOnAnywhere =
        _questDisplayMode != OnlyQuestsThatHaveCompleted && std::ranges::all_of(entries, &QuestEntry::IsExpanded);
    _hint->SetKey(leadsOnAnywhere ? "story.pressToGoOn" : "quests.continue");
    // With no entry to select, the background takes the focus, so a gamepad can still go on.
    _quorrinWindow->UpdateDefaultSelectable(entries.empty() ? &_background->Object() : &entries[0]->Object());
}

// Also called on news of the campaigns, so the text can appear after the page was drawn, once the
// service is ready.
void QuestWin::UpdateDirections() {
    const bool isShown = _questDisplayMode == AllQuests && Services().Campaign->IsReady();
    _directionsTextContainer->SetActive(isShown);
    if (!isShown)
        return;
    const bool isComplete = CampaignService::IsCampaignComplete(NewPlayer::GetOnboardingCampaignId());
    _directionsText->SetKey(isComplete ? "guild.quest.continue.campaignComplete"
                                       : "guild.quest.continue.campaignIncomplete");
}

// News that comes at a bad time is dropped, not kept: a redraw would take completed quests away
// before the player goes on, or disturb their claim or a change of page. A claim of rewards left
// from earlier does not count, since its list is already in view.
void QuestWin::HandleQuestsRefreshed() {
    const bool isClaimingCompleted =
        _questDisplayMode == OnlyQuestsThatHaveCompleted && _waitingForRewardsAccept.IsRunning();
    if (!Object().IsActive() || _isFinished || IsWaitingForUserInput() || isClaimingCompleted || _isTurningPage)
        return;
    if (ShouldUpdateUi())
        UpdateUi();
}

// Spares the entries a needless new fill, which would start their animations again. The comparison
// goes both ways: a quest to be listed without an equal entry is new, and an entry without an
// equal quest has to go.
bool QuestWin::ShouldUpdateUi() const {
    const Quests& service = *Services().Quests;
    if (!_questList->Object().IsActive() || _questDisplayMode != _lastShownDisplayMode ||
        service.GetResponseStatus() != Status::Succeeded)
        return true;
    const auto& entries = _questList->GetVisibleQuestEntries();
    const Descriptions& quests = service.QuestDescriptions();
    const bool hasNewQuest = std::ranges::any_of(quests, [&](const Ptr<QuestDescription>& quest) {
        // Uses the same default filter as ShowList. With another one, quests that the list leaves
        // out would seem new at each refresh.
        return QuestList::IsListed(*quest, _questDisplayMode) &&
               std::ranges::none_of(entries, [&](const auto& entry) { return entry->IsEqualDisplayData(*quest); });
    });
    const bool allStay = std::ranges::all_of(entries, [&](const auto& entry) {
        return std::ranges::any_of(quests, [&](const auto& quest) { return entry->IsEqualDisplayData(*quest); });
    });
    if (!hasNewQuest && allStay)
        Log::Info(
            Format("QuestWin.ShouldUpdateUi() not updating UI because foundNewQuestDescriptionToShow:{0}, "
                   "allVisibleQuestEntriesShouldStay:{1}",
                   hasNewQuest, allStay));
    return hasNewQuest || !allStay;
}

// --- Without quests ---

void QuestWin::ShowNoDataDialog() {
    auto retry = [this] {
        // Refresh must come first, because UpdateUi reads the status at once and would show this
        // dialog again for the old failure.
        Services().Quests->Refresh();
        UpdateUi();
    };
    Notices::Ask({.TitleText = Localized("questWin.error.title"),
                  .TopBodyText = Localized("questWin.error.topBody.noData", Services().Quests->GetResponseStatus()),
                  .BodyText = Localized("questWin.error.body.noData"),
                  .EscapeCancels = true,
                  .ConfirmCallback = Bound(this, retry),
                  .CancelCallback = Bound(this, &QuestWin::Close)});
}

// A list that arrives in time stops this routine.
Routine QuestWin::WaitForQuests() {
    LoadingScreenRequest loadingScreen("QuestWin");
    co_await WaitSeconds(MaxRefreshWaitSec_);
    // Looked up once more, as the list may have arrived without the window having been redrawn for
    // it.
    if (Services().Quests->GetResponseStatus() == Status::Succeeded)
        co_return UpdateUi();
    Log::Warning(Format("QuestWin waited {0} seconds for data but never got it.", MaxRefreshWaitSec_));
    Notices::Insist({.TitleText = Localized("questWin.error.title"),
                     .TopBodyText = Localized("questWin.error.topBody.dataTimeout", MaxRefreshWaitSec_),
                     .BodyText = Localized("questWin.error.body.dataTimeout"),
                     .HideCallback = Bound(this, &QuestWin::Close)});
}

// --- Rewards and choices ---

// `quests` are those from before the claim, after which the backend lists the completed ones no more.
Routine QuestWin::AcceptQuestRewards(Descriptions quests) {
    const LoadingScreenRequest loadingScreen("QuestWin", WhileRewardsAreClaimed());
    Answer<bool> claimed;
    StartRoutine(ClaimRewards(claimed));
    co_await loadingScreen.For(claimed);
    // What has failed comes again with the next news.
    if (!claimed.IsGiven() || !claimed.Value())
        co_return Close();
    // Both are asked for before the first wait, so that news of packages is not missed while the
    // profile is awaited. The list comes after both, since its rewards count up to the totals of
    // these services.
    const RoutineWait profile = Services().Profile->News();
    const RoutineWait packages = Services().Packages->News();
    co_await profile;
    co_await packages;
    ShowList(quests);
}

// Those that were left unclaimed on an earlier visit.
Routine QuestWin::AcceptLeftRewards() {
    const LoadingScreenRequest loadingScreen("QuestWin", WhileRewardsAreClaimed());
    Answer<bool> claimed;
    StartRoutine(ClaimRewards(claimed));
    // The result is not used: the list is in view already and stays as it is, whether or not the
    // claim succeeds.
    co_await loadingScreen.For(claimed);
}

// Answers true also when there was nothing to claim, and false only after a failure. Each path has
// to call onEnd once, because the loading screen of the caller waits for it.
Routine QuestWin::ClaimRewards(std::function<void(bool isClaimed)> onEnd) {
    Log::Info("QuestWin.AcceptQuestRewards() Begin");
    // What can be claimed is read from the descriptions the service holds, so their news has to
    // come before the search.
    co_await Services().Rewards->News();
    if (!Services().Rewards->IsReady())
        Log::Error("QuestWin.AcceptQuestRewards() RewardDescriptions is null");
    const std::vector<RewardId> ids = FindQuestRewards();
    Log::Info(Format("QuestWin.AcceptQuestRewards() rewards to claim:{0}", ids.size()));
    if (ids.empty()) {
        const bool hasFailed = Services().Rewards->GetResponseStatus() == Status::Failed;
        // Only of a failed claim does the service tell by itself.
        if (hasFailed && _questDisplayMode == OnlyQuestsThatHaveCompleted)
            ServicesManager::Instance()->AvailabilityManager.ReportFailedService(ServiceEnum::Rewards);
        co_return onEnd(!hasFailed);
    }
    if (_questDisplayMode != OnlyQuestsThatHaveCompleted)
        Log::Warning("Unexpected quest reward handled");
    Answer<std::optional<std::vector<AcceptRewardResult>>> accepted;
    Services().Rewards->AcceptReward(ids, accepted);
    co_await accepted;
    // Any answer counts as a success, even one with no results; only a missing one is a failure.
    // The next press on the page of completed quests reads the flag and then asks for new quests.
    _checkForNewQuests = accepted.Value().has_value();
    if (_checkForNewQuests)
        Log::Info(Format("QuestWin.AcceptQuestRewards() AcceptReward callback, results:{0}", accepted.Value()->size()));
    else
        Log::Error("QuestWin.AcceptQuestRewards() AcceptReward callback, result is null");
    onEnd(_checkForNewQuests);
}

void QuestWin::ShowCompletedNext() {
    Log::Info(Format("QuestWin.HandleOnBackgroundClick() rewards status:{0}", Services().Rewards->GetResponseStatus()));
    // Holds off presses, escape and news while the old page leaves. UpdateUi clears it when the
    // next page is drawn.
    _isTurningPage = true;
    auto turned = [this] {
        AnimationUtils::PlayStandardInAnimation(Object());
        // Changed only after the old page is out and before UpdateUi, which chooses the page by
        // it.
        _questDisplayMode = OnlyQuestsThatHaveCompleted;
        UpdateUi();
    };
    AnimationUtils::PlayStandardOutAnimation(Object(), {.CompleteCallback = Bound(this, turned), .KeepsPointer = true});
}

void QuestWin::ShowQuestChoices() {
    // The hash of a quest that was taken is kept by the list, so the next fill presents it as new.
    QuestChooseWin::Offer(Services().Quests->QuestChoices(), {.OnTaken = Bound(this, &QuestWin::AddNewQuestHash),
                                                              .OnFailed = Bound(this, &QuestWin::Close)});
}

// --- Going on ---

// A window that has come by itself stays. One that the player has opened goes, and its quests stay new.
bool QuestWin::HandleEscape() {
    // The exchange stands last, so the window counts as finished only if the other checks let it
    // go. A second escape then starts no second fade.
    if (!_onComplete && !_isTurningPage && !std::exchange(_isFinished, true))
        AnimationUtils::PlayFadeOutAnimation(Object());
    return true;
}

// Changed quests lead to completed ones if there are some. Completed quests lead to a refresh and
// all quests if a claim went through. Where neither applies, a choice is offered if there is one,
// and otherwise the window closes. The page of all quests just closes.
void QuestWin::HandleOnBackgroundClick() {
    if (_isFinished || _isTurningPage)
        return;
    Log::Info(Format("QuestWin.HandleOnBackgroundClick() mode:{0}", _questDisplayMode));
    const bool isWaitingForRefresh = _waitingForRefresh.IsRunning();
    const bool isWaitingForRewardsAccept = _waitingForRewardsAccept.IsRunning();
    // Both routines draw a page or close the window when they are done, so a press in between must
    // not change the mode under them.
    if (isWaitingForRefresh || isWaitingForRewardsAccept)
        return Log::Info(
            Format("QuestWin.HandleOnBackgroundClick() exit early. _isWaitingForRefresh:{0}, "
                   "_isWaitingForRewardsAccept:{1}",
                   isWaitingForRefresh, isWaitingForRewardsAccept));
    if (_questList->IsProcessingClickAnywhere())
        return Log::Info("QuestWin.HandleOnBackgroundClick() exit early _questList.IsProcessingClickAnywhere:True");
    // Cleared only after the checks above, so that an ignored press leaves the completed quests
    // waiting.
    _questList->IsWaitingForInput = false;
    if (_questDisplayMode == AllQuests) {
        MarkNewQuestsSeen();
        return Close();
    }
    if (_questDisplayMode == OnlyQuestsThatHaveChanged) {
        // The search for completed quests below, like their page, goes by achieved and required
        // amounts, so marking them seen here does not lose them.
        MarkSeen(&HasUnseenProgress);
        if (std::ranges::any_of(Services().Quests->QuestDescriptions(), IsCompleted))
            return ShowCompletedNext();
    } else if (std::exchange(_checkForNewQuests, false)) {
        Log::Info("QuestWin.HandleOnBackgroundClick() _checkForNewQuests TRUE, going to call Quests.Refresh()");
        Services().Quests->Refresh();
        // The mode now differs from the one last shown, which makes ShouldUpdateUi ask for a
        // redraw as soon as news arrives. If none comes, the wait draws the page or reports the
        // timeout after 2 seconds.
        _questDisplayMode = AllQuests;
        _waitingForRefresh = StartRoutine(WaitForQuests());
        return;
    }
    if (!HasChoices())
        return Close();
    Log::Info(Format("QuestWin.HandleOnBackgroundClick() detected quest choices:{0} going to show QuestChoiceWin",
                     Services().Quests->QuestChoices().size()));
    // Set before the choice is offered, so that a redraw after it shows all quests, the taken one
    // included, instead of the page just left.
    _questDisplayMode = AllQuests;
    ShowQuestChoices();
}

void QuestWin::Close() {
    // Dialogs, routines and presses can all lead here, and only the first call may start the
    // animation and the callback.
    if (std::exchange(_isFinished, true))
        return;
    Log::Info("QuestWin.HandleOnBackgroundClick() going to hide...");
    // The window goes before the callback, which may show it again.
    AnimationUtils::PlayStandardOutAnimation(Object());
    // Taken out before it is called, so it runs once, and a new callback set while it runs is not
    // wiped afterwards.
    if (auto onComplete = std::exchange(_onComplete, nullptr))
        onComplete();
}
