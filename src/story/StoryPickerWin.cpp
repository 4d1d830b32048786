/*
 * Shows the campaigns as a row of books and passes on the one that is picked. On enabling, the
 * window either leaves because the campaign service isn't ready, shows the books, or waits for a
 * "campaigns_refresh" when an owned act still lacks its chapters. Each refresh repeats that check
 * and shows the books or starts the wait anew; a wait that runs out cancels the window. Books are
 * made once and reused, so a refresh while they are on show updates them in place.
 */
#include "story/StoryPickerWin.h"

#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "engine/Bound.h"
#include "engine/GameTime.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Grid.h"
#include "menu/hints/BreadCrumbWidget.h"
#include "menu/hints/MenuHints.h"
#include "menu/hints/NewPlayer.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/CampaignService.h"
#include "story/StoryCaption.h"
#include "story/StoryState.h"
#include "story/StoryWidgets.h"
#include "ui/PubSubHandlerLifecycleHandler.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/Notices.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/UIPopupWindow.h"

namespace {

constexpr float MaxCampaingRefreshWaitTime_ = 10;
// The delay grows with the index: the third book waits 2 * 0.08 = 0.16 seconds.
constexpr float SecondsBetweenBooks = 0.08f;
// Campaigns are matched by their name key, and one whose key is not listed here gets no book.
constexpr const char* CampaignOrder[] = {"story.launch.name", "story.ostrevane.name", "story.brennach.name",
                                         "story.corvell.name"};

VantorServices::Campaign& Service() {
    return *ServicesManager::Instance()->Campaign;
}

// True when the player owns an act without any unlocked chapter, because the backend has not caught up yet.
bool IsBehind(const Campaign& campaign, const Ptr<IUserCampaignData>& progress, bool isMastery) {
    // For mastery, puzzle and linear campaigns never count as behind.
    if (isMastery && (campaign.IsPuzzle || campaign.IsLinear))
        return false;
    return std::ranges::any_of(progress->actData, [&](const IUserActData& record) {
        Ptr<Act> act = FindById(campaign.Acts, record.actId);
        if (!act || record.isMastery != isMastery || !record.chapterData.empty())
            return false;
        if (isMastery && !CampaignService::IsUserAllowedToPlayMasteryAct(progress->campaignId, record.actId))
            return false;
        // Having no chapters is not enough: the requirements of at least one chapter must be
        // fulfilled already. Otherwise the empty record is right, and a wait for a refresh would
        // be in vain.
        return std::ranges::any_of(act->Chapters, [&](const Ptr<Chapter>& chapter) {
            return CampaignService::AreAllOutcomeRequirementsFulfilled(chapter->RequiredOutcomes, isMastery, progress);
        });
    });
}

}  // namespace

DESCRIBE(StoryPickerElement, _btn, _titleText, _descriptionText, _bottomText, _storyImage, _breadCrumbWidget, _book,
         _cover, _strap, _light, _completedImage, _action);

void StoryPickerElement::Show(const Campaign& campaign, bool isNext) {
    const bool isOwned = CampaignService::GetUserCampaignData(campaign.ResourceId.Id) != nullptr;
    // True when this same book was strapped at the last call and the campaign is owned now. It has
    // to be worked out before _campaignId is overwritten, or a book reused for another campaign
    // would pass as just bought.
    const bool wasBought = isOwned && _campaignId == campaign.ResourceId.Id && _strap->Object().IsActiveSelf();
    _campaignId = campaign.ResourceId.Id;
    Object().SetActive(true);
    _titleText->SetKey(campaign.DisplayNameKey.RawKey);
    _descriptionText->SetKey(campaign.DisplayDescriptionKey.RawKey);
    _bottomText->SetKey(isOwned ? "common.dialog.play" : "stories.select.button.buy");
    _action->SetGold(isNext);
    _light->SetActive(isNext);
    _completedImage->SetActive(isOwned && CampaignService::IsCampaignComplete(_campaignId));
    _breadCrumbWidget->SetLocation(BreadCrumbData::GetLocationFromCampaign(campaign));
    StartRoutine(StoryWidgets::LoadPicture(_storyImage, campaign.DisplayIcon));
    // The strap stays active here so that it can play its animation. In other cases it is simply
    // there or not.
    if (wasBought)
        _strap->SetTrigger("Snap");
    else
        _strap->Object().SetActive(!isOwned);
}

Routine StoryPickerElement::Arrive(float delay) {
    // Played before the wait, so the book isn't in its place already while the earlier ones
    // arrive.
    _book->Play("Away");
    co_await WaitSeconds(delay);
    _book->Play("Arrive");
    AudioPlaybackManager::PlayFxSfxAudio("story_book", 0);
}

void StoryPickerElement::Open() {
    _book->SetTrigger("Open");
    AudioPlaybackManager::PlayFxSfxAudio("story_page", 0);
}

DESCRIBE(StoryPickerWin, _storyPanelsContainer, _coverColours);

void StoryPickerWin::Created() {
    PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object())->RegisterHandler(
        "campaigns_refresh", Bound(this, &StoryPickerWin::HandleOnCampaignsRefresh));
}

void StoryPickerWin::Enabled() {
    // ShowStoryPickerElements tells by this whether the window was just opened, and only then lets
    // the books arrive one by one.
    _storyPanelsContainer->Object().SetActive(false);
    if (!Service().IsReady()) {
        Notices::Insist({.TitleText = Localized("error.generic.title"),
                         .TopBodyText = Localized("storyPicker.error.campaignNotReady"),
                         .ConfirmCallback = Bound(this, &StoryPickerWin::HandleOnExitClick)});
        StartRoutine(ExitWhenShown());
    } else if (AreAllCampaignProgressUpToDate(true)) {
        ShowStoryPickerElements();
    } else {
        // The check above was called with true, so the missing progress has been asked for
        // already. What ends the wait is a refresh or the time limit.
        _loadingScreen.emplace(Name(), LoadingScreenOptions{.HasClearBg = true, .FgDelay = 0.1f});
        _checkProgressRefreshCoroutine = StartRoutine(WaitForCampaignProgressRefresh());
    }
}

void StoryPickerWin::Disabled() {
    _loadingScreen.reset();
    MenuHints::OnStoryPickerWinHidden();
}

// Waits a frame, because the host is still busy with showing this window.
Routine StoryPickerWin::ExitWhenShown() {
    co_await NextFrame();
    HandleOnExitClick();
}

void StoryPickerWin::HandleOnExitClick() {
    OnExit();
    OnStoryCancel();
}

// --- Catching up ---

bool StoryPickerWin::AreAllCampaignProgressUpToDate(bool shouldTriggerCheckProgress) const {
    // The loop goes on after the first campaign that is behind, because each one needs its own
    // CheckCampaignProgress.
    bool isUpToDate = true;
    for (const Ptr<IUserCampaignData>& progress : Service().CampaignDatas()) {
        Ptr<Campaign> campaign = CampaignService::FindCampaign(progress->campaignId);
        if (!campaign) {
            Log::Error(Format("Found user campaign data for a campaign that's not specified in the Config: {0}",
                              progress->campaignId));
            // A campaign that the config doesn't know can't be checked, so it doesn't hold up the
            // window.
            continue;
        }
        // Leaves out what the display mode excludes: puzzles under ShowAllButPuzzles, all others
        // under ShowPuzzlesOnly.
        if (_displayMode == (campaign->IsPuzzle ? DisplayMode::ShowAllButPuzzles : DisplayMode::ShowPuzzlesOnly))
            continue;
        // Normal and mastery progress are checked apart, so one campaign may ask for two
        // refreshes.
        for (bool isMastery : {false, true}) {
            if (!IsBehind(*campaign, progress, isMastery))
                continue;
            isUpToDate = false;
            if (shouldTriggerCheckProgress)
                Service().CheckCampaignProgress(progress->campaignId, isMastery);
        }
    }
    return isUpToDate;
}

// Reaches its end only when no refresh comes in time; HandleOnCampaignsRefresh stops it from
// outside.
Routine StoryPickerWin::WaitForCampaignProgressRefresh() {
    Log::Info(Format("StoryPickerWin.StartWaitForCampaignRefresh() time:{0}", GameTime::ExactNow()));
    co_await WaitSeconds(MaxCampaingRefreshWaitTime_);
    Log::Info(Format(
        "StoryPickerWin waited {0} seconds for CheckCampaignProgress() to trigger a refresh, nothing came. Exiting.",
        MaxCampaingRefreshWaitTime_));
    _loadingScreen.reset();
    HandleOnExitClick();
}

void StoryPickerWin::HandleOnCampaignsRefresh() {
    // A refresh that comes while the window is closed can be ignored, because Enabled checks the
    // progress anew.
    if (!Object().IsActive())
        return;
    Log::Info(Format("StoryPickerWin got campaign refresh at time:{0}", GameTime::ExactNow()));
    // Stopped first, so that the old limit can't close the window after the books are shown. If
    // something is still behind, the full time starts again.
    _checkProgressRefreshCoroutine.Stop();
    // Passes false, so a refresh only looks at the progress and doesn't ask for yet another one.
    if (AreAllCampaignProgressUpToDate(false))
        ShowStoryPickerElements();
    else
        _checkProgressRefreshCoroutine = StartRoutine(WaitForCampaignProgressRefresh());
}

// --- The panels ---

StoryPickerElement& StoryPickerWin::ElementAt(size_t index) {
    // Works only when indexes are asked for in order from 0. The first book is the panel already
    // in the container, and later ones are copies of it.
    if (index == _storyPickerElementList.size()) {
        SceneObject& container = _storyPanelsContainer->Object();
        Ref<SceneObject> panel = index == 0 ? container.Child(0) : SceneObject::Copy(*container.Child(0), &container);
        Ref<StoryPickerElement> element =
            _storyPickerElementList.emplace_back(panel->GetComponent<StoryPickerElement>());
        // Hooked up once for each book. The campaign is read from the element at the time of the
        // press, so the handler stays right when the book is reused.
        element->GetSelectable()->OnClick.Add(this, [this, element] { HandleOnStoryPicked(element); });
        // The colours repeat: with three of them, the fourth book, index 3, takes colour 0 again.
        if (!_coverColours.empty())
            element->SetCoverColour(_coverColours[index % _coverColours.size()]);
    }
    return *_storyPickerElementList[index];
}

// The one that was played last, unless it is over, or else the first that is not.
int32_t StoryPickerWin::FindNextCampaign(const std::vector<Ptr<Campaign>>& campaigns) {
    auto isOpen = [](int32_t id) {
        return CampaignService::GetUserCampaignData(id) && !CampaignService::IsCampaignComplete(id);
    };
    if (isOpen(StoryState::GetSelectedGampaignId()))
        return StoryState::GetSelectedGampaignId();
    auto next = std::ranges::find_if(campaigns, [&](const auto& campaign) { return isOpen(campaign->ResourceId.Id); });
    // 0 stands for no open campaign, which happens when the player owns none or has completed all
    // that are owned.
    return next == campaigns.end() ? 0 : (*next)->ResourceId.Id;
}

void StoryPickerWin::ShowStoryPickerElements() {
    const bool isNew = !_storyPanelsContainer->Object().IsActiveSelf();
    _storyPanelsContainer->Object().SetActive(true);
    _loadingScreen.reset();
    std::vector<Ptr<Campaign>> campaigns;
    // The outer loop runs over the keys, so the books follow CampaignOrder and not the order in
    // the config.
    for (const char* key : CampaignOrder)
        std::ranges::copy_if(GameManager::Instance().Config->Campaigns, std::back_inserter(campaigns),
                             [&](const Ptr<Campaign>& campaign) { return campaign->DisplayNameKey.RawKey == key; });
    const int32_t next = FindNextCampaign(campaigns);
    for (size_t i = 0; i < campaigns.size(); i++) {
        StoryPickerElement& element = ElementAt(i);
        const int32_t id = campaigns[i]->ResourceId.Id;
        element.Show(*campaigns[i], id == next);
        if (isNew)
            element.StartRoutine(element.Arrive(SecondsBetweenBooks * static_cast<float>(i)));
        // The hint waits until the onboarding campaign is owned.
        if (id == NewPlayer::GetOnboardingCampaignId() && CampaignService::GetUserCampaignData(id))
            StartRoutine(ShowOnboardingHint(&element.Object()));
    }
    // With a single campaign there is nothing to choose, so the window hides itself and acts as if
    // that book had been pressed.
    if (campaigns.size() == 1) {
        Object().SetActive(false);
        HandleOnStoryPicked(_storyPickerElementList.front());
    } else if (!campaigns.empty()) {
        // Left out when there are no campaigns, since there may be no book for front() to return.
        UpdateNavigation();
    }
}

// A wrong grid layout is only logged; the books are linked all the same.
void StoryPickerWin::UpdateNavigation() {
    if (_storyPanelsContainer->Constraint() != GridConstraint::FixedColumnCount)
        Log::Warning(
            "StoryPickerWin.ShowStoryPickerElements() grid constraint is not FixedColumnCount, navigaiton will be "
            "broken.");
    else if (_storyPanelsContainer->StartAxis() != Axis::Horizontal)
        Log::Warning(
            "StoryPickerWin.ShowStoryPickerElements() grid startAxis is not Horizontal, navigation will be broken.");
    std::vector<Ref<Selectable>> books;
    for (const Ref<StoryPickerElement>& element : _storyPickerElementList)
        books.push_back(element->GetSelectable());
    UiSelectableUtils::NavigateInGrid(books, *_storyPanelsContainer);
    // The book that was picked last gets the selection back when the player returns; before any
    // pick it is the first one.
    const StoryPickerElement& first =
        _lastPickedStoryElement ? *_lastPickedStoryElement : *_storyPickerElementList.front();
    GetComponent<QuorrinWindow>()->SelectAsDefault(&first.GetSelectable()->Object());
}

Routine StoryPickerWin::ShowOnboardingHint(Ref<SceneObject> panel) {
    // The hint is told once the window has faded in fully, or right away if it has no CanvasGroup.
    co_await WaitUntil([group = GetComponent<CanvasGroup>()] { return !group || group->Alpha() >= 1; });
    MenuHints::OnStoryPickerWinShown(&panel->Transform());
}

void StoryPickerWin::HandleOnStoryPicked(const Ref<StoryPickerElement>& element) {
    _lastPickedStoryElement = element;
    // Only an owned campaign opens its book and becomes the selected one. A book that is for sale
    // leaves the earlier selection in StoryState, but OnStoryPicked is raised for both.
    if (CampaignService::GetUserCampaignData(element->CampaignId())) {
        element->Open();
        StoryState::SetSelectedCampaignId(element->CampaignId());
    }
    OnStoryPicked(element->CampaignId());
}
