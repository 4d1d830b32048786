/*
 * Runs the calendar of daily rewards, both as a greeting with a claim button and as a plain
 * schedule without one. UpdateUi rebuilds the days from the service, finds today's and previews
 * it; choosing another day changes just the preview. In the greeting, ClaimReward takes the reward
 * at once and redraws from a refreshed schedule, while the button later plays the stamp, hands
 * over the gift and closes the window. The flag for a successful claim links the two: if it is not
 * set, the button asks the service again before closing.
 */
#include "store/rewards/DailyRewardsWin.h"

#include "assets/UIResourceManager.h"
#include "audio/AudioPlaybackManager.h"
#include "base/DateTime.h"
#include "base/Format.h"
#include "base/Log.h"
#include "collection/cards/DeckCard.h"
#include "config/GameManager.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "engine/CoroutineHandler.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"
#include "menu/overlay/MainMenuOverlayController.h"
#include "services/core/ServicesManager.h"
#include "store/rewards/DailyRewardItem.h"
#include "ui/controls/TooltipManager.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/input/EventTriggers.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"
#include "ui/windows/WindowUtils.h"

using AcceptAnswer = Answer<std::optional<DailyRewards::AcceptRewardResult>>;

DESCRIBE(DailyRewardsWin, _quorrinWindow, _mainWindowCanvasGroup, _rewardItemTemplate, _titleText, _snow, _claimButton,
         _rewardItemsContainer, _gift, _takenFx, _rewardPreviewImage, _rewardPreviewCard, _rewardPreviewText,
         _claimStatusText);

static DailyRewards& Service() {
    return *ServicesManager::Instance()->DailyRewards;
}

void DailyRewardsWin::Created() {
    _rewardPreviewCard->ToggleGlowOnHover(false);
    // Without a button there is nothing to claim with, so neither the closing routine nor the
    // hover is wired.
    if (!_claimButton)
        return;
    _claimButton->OnClick.Add(this, [this] { StartRoutine(StampAndClose()); });
    // Hovering over the button chooses today's day, so the preview shows what a press is about.
    _claimButton->Object().AddComponent<PointerEnterEventTrigger>()->Handler = [this](PointerEvent&) {
        if (_todaysReward)
            _todaysReward->ItemToggle().SetOn(true);
    };
}

void DailyRewardsWin::Enabled() {
    _mainWindowCanvasGroup->SetInteractable(true);
    // StampAndClose turns both the window's controls and the button off, so they are turned on
    // again here. The greeting is not drawn from here: its drawing comes with ClaimReward, whether
    // the claim succeeds or fails.
    if (_claimButton)
        _claimButton->SetInteractable(true);
    else
        StartRoutine(ShowSchedule());
}

Routine DailyRewardsWin::ShowSchedule() {
    UpdateUi();
    // If the service was ready from the start, the first drawing is already up to date and a
    // second would just rebuild it.
    if (Service().IsReady())
        co_return;
    co_await WaitUntil([] { return Service().IsReady(); });
    UpdateUi();
}

// --- The calendar ---

void DailyRewardsWin::UpdateUi() {
    ShowMonth();
    WindowUtils::RemoveChildren(_rewardItemsContainer->Object());
    // Must be cleared before the loop, which uses it to tell whether today's day has been found.
    _todaysReward = nullptr;

    std::vector<Ref<Selectable>> days;
    for (const DailyRewardDescription& reward : Service().RewardDescriptions()) {
        // The first undelivered day is claimable, unless a day before it was delivered today. With
        // days 1 to 3 claimed earlier, day 4 is claimable; once day 4 is delivered today, it
        // remains today's and day 5 has to wait.
        const bool isClaimable = !reward.delivered && !_todaysReward;
        Ref<DailyRewardItem> item = AddDay(reward, static_cast<int>(days.size()) + 1, isClaimable);
        if (item->IsTodaysReward())
            _todaysReward = item;
        days.push_back(&item->ItemToggle());
    }
    // An empty schedule leaves the preview as it was, and the code below relies on having a first
    // day.
    if (days.empty())
        return;
    UiSelectableUtils::NavigateInGrid(days, *_rewardItemsContainer);

    // There may be no day for today, for instance when all were delivered on earlier days; the
    // first day is then shown instead.
    DailyRewardItem& chosen = _todaysReward ? *_todaysReward : *days.front()->GetComponent<DailyRewardItem>();
    // Set silently, with the preview drawn by the direct call that follows.
    chosen.ItemToggle().SetOnSilently(true);
    ShowPreview(chosen);
    if (_quorrinWindow)
        _quorrinWindow->SelectAsDefault(&chosen.Object());
    if (_claimButton && _todaysReward)
        OpenTodaysWindow();
}

// Lets the shutters open for 0.4 seconds and then the gift grow for 0.3. The gift is put back to
// its place and to size zero right away, because HandOver moves and shrinks it, and because it
// must not be seen during the delay.
void DailyRewardsWin::OpenTodaysWindow() {
    constexpr float SecondsToGrow = 0.3f;
    _todaysReward->PlayOpening();
    _takenFx->SetActive(false);
    _gift->Transform().SetLocalPosition(Vector3::Zero);
    _gift->Transform().SetLocalScale(Vector3::Zero);
    Tween::Scale(_gift->Transform(), Vector3::One,
                 {.From = Vector3::Zero,
                  .Seconds = SecondsToGrow,
                  .Delay = DailyRewardItem::SecondsToOpen,
                  .Curve = Curve::EaseOutBack});
}

void DailyRewardsWin::ShowMonth() {
    constexpr const char* Months[] = {"January", "February", "March",     "April",   "May",      "June",
                                      "July",    "August",   "September", "October", "November", "December"};
    // The backend begins the calendar of a month by UTC.
    const int month = DateTime::UtcNow().Month();
    // The snow lies in months 12, 1 and 2.
    _snow->SetActive(month <= 2 || month == 12);
    if (_titleText)
        _titleText->SetKey(std::string("loginReward.header.") + Months[month - 1]);
}

Ref<DailyRewardItem> DailyRewardsWin::AddDay(const DailyRewardDescription& reward, int day, bool isClaimable) {
    auto item = SceneObject::Copy(_rewardItemTemplate->Object(), &_rewardItemsContainer->Object())
                    ->GetComponent<DailyRewardItem>();
    item->Object().SetName(Format("Day{0}", day));
    // The data goes in before the object is activated, because the item's Enabled loads no icon
    // while its day is still 0.
    item->SetData(reward, day, isClaimable);
    item->Object().SetActive(true);
    item->ItemToggle().SetGroup(_rewardItemsContainer->GetComponent<ToggleGroup>());
    // When the choice moves on, the toggle that goes off reports too; the preview follows the one
    // that goes on.
    item->ItemToggle().OnValueChanged.Add(this, [this, item](bool isOn) {
        if (isOn && item)
            ShowPreview(*item);
    });
    // A gamepad press on any day works the claim button, so it claims today's reward even from
    // another day.
    item->OnGamepadSubmit.Add(this, [this] {
        if (_claimButton)
            _claimButton->Click();
    });
    return item;
}

void DailyRewardsWin::ShowPreview(const DailyRewardItem& item) {
    const DailyRewardDescription& reward = item.Reward();
    Log::Info("DailyRewardsWin.HandleOnRewardItemSelected():");
    Log::Info(Format("RewardDescription: scheduleKey:'{0}', preRewardedVisibility:'{1}', displayKey:'{2}', amount:{3}",
                     reward.scheduleKey, reward.preRewardedVisibility, reward.displayKey, reward.amount));
    if (const std::string key = item.StatusKey(); !key.empty())
        _claimStatusText->SetKey(key);
    else
        _claimStatusText->SetLocalizedText(item.StatusText());
    _rewardPreviewText->SetText(DailyRewardItem::GetRewardLocalizedPreviewText(reward));
    // The button always opens today's window, so its text says so below the reward of another day.
    if (_claimButton)
        _claimButton->Object()
            .GetComponentInChildren<LocalizeScrivenTelvo>(Inactive::Include)
            ->SetKey(item.IsTodaysReward() ? "loginReward.claimButton" : "loginReward.claimTodays");

    // Stops the load for the day shown before, whose icon could otherwise arrive late and replace
    // the new one.
    _previewLoad.Stop();
    if (ShowTodaysCard(item))
        return _rewardPreviewImage->Object().SetActive(false);
    _rewardPreviewCard->ToggleDisplay(false);
    auto show = [this](const Asset<Sprite>& sprite) {
        _rewardPreviewImage->SetSprite(sprite);
        _rewardPreviewImage->Object().SetActive(true);
    };
    // The window around the calendar may still be inactive.
    _previewLoad = CoroutineHandler::Start(
        UIResourceManager::Instance()->GetDailyRewardIcon(item.Reward(), true, Bound(this, show)));
}

// Shows the actual card in place of the general icon, which is possible once a claim has told its
// id. Before that, for another day, or if the card is not found, it returns false and ShowPreview
// loads the icon.
bool DailyRewardsWin::ShowTodaysCard(const DailyRewardItem& item) {
    if (!item.IsTodaysReward() || !item.Reward().displayKey.starts_with("SingleCard") || _todaysSingleCardId == 0)
        return false;
    Ptr<Card> card = GameManager::Instance().GetCard(_todaysSingleCardId);
    if (!card) {
        Log::Error(Format("DailyRewardsWin.HandleOnRewardItemSelected() failed to find card from id:{0}",
                          _todaysSingleCardId));
        return false;
    }
    _rewardPreviewCard->ToggleDisplay(true);
    DeckCardContextHandler::SetContext(*_rewardPreviewCard, card, _isTodaysSingleCardPremium);
    return true;
}

// --- Claiming ---

void DailyRewardsWin::ClaimReward() {
    Log::Info("DailyRewardsWin going to try and auto accept today's reward...");
    StartRoutine(AcceptAtOnce());
}

Routine DailyRewardsWin::AcceptAtOnce() {
    LoadingScreenRequest loadingScreen("DailyRewardsWin", {.HasClearBg = true});
    AcceptAnswer accepted;
    Service().AcceptReward(accepted);
    co_await loadingScreen.For(accepted);
    // Fails in two ways: no answer came, or the answer holds no result. The calendar is then drawn
    // with the day still unclaimed, and the flag stays false so that the button tries again.
    if (!accepted.IsGiven() || !accepted.Value()) {
        Log::Error("DailyRewardsWin got null result when trying to accept reward.");
        co_return UpdateUi();
    }
    ServicesManager::Instance()->RefreshService(ServiceEnum::Packages);
    _hasClaimedTodaysReward = true;
    Log::Info(Format("DailyRewards.AcceptReward result.items.count:{0}", accepted.Value()->items.size()));
    // Keeps the card for the preview. If the result holds several, the last one stays.
    for (const auto& item : accepted.Value()->items) {
        if (item.type == "card") {
            _todaysSingleCardId = item.typeId;
            _isTodaysSingleCardPremium = item.isPremium;
        }
    }
    // Comes after the card is stored, because the redraw previews today's day and looks for that
    // card.
    Service().Refresh(Bound(this, &DailyRewardsWin::UpdateUi));
}

Routine DailyRewardsWin::StampAndClose() {
    constexpr float SecondsToClose = 1;
    // The window still takes the pointer, which would else reach the menu behind it.
    _mainWindowCanvasGroup->SetInteractable(false);
    _claimButton->SetInteractable(false);
    // After a failed claim the day is chosen but not stamped, since nothing has been received yet.
    if (_todaysReward) {
        // Selects today's window again, in case the player has looked at another day.
        _todaysReward->ItemToggle().SetOn(true);
        if (_hasClaimedTodaysReward)
            _todaysReward->PlayClaimAnim();
    }
    co_await WaitSeconds(DailyRewardItem::SecondsToStamp);
    if (_hasClaimedTodaysReward)
        HandOver();
    // The first wait took 0.35 seconds, so 0.65 remain, which is just the length of the gift's
    // flight in HandOver.
    co_await WaitSeconds(SecondsToClose - DailyRewardItem::SecondsToStamp);

    // The second attempt, for when the claim at opening has not succeeded. If this fails as well,
    // the error is logged and the window closes all the same.
    if (!_hasClaimedTodaysReward) {
        const LoadingScreenRequest loadingScreen("DailyRewardsWin", {.HasClearBg = true});
        AcceptAnswer accepted;
        Service().AcceptReward(accepted);
        co_await loadingScreen.For(accepted);
        if (!accepted.IsGiven() || !accepted.Value())
            Log::Error(
                "DailyRewardsWin got null result when trying to accept reward. Going to hide window anyway so user "
                "isn't blocked");
        ServicesManager::Instance()->RefreshService(ServiceEnum::Packages);
    }
    TooltipManager::Instance()->HideTooltip();
    // Tomorrow's greeting must not begin with today's calendar.
    WinManager::Instance()->HideAndDestroyWindow("DailyRewardsWin", {.HasUsualMovement = true});
    if (OnRewardClaimed)
        OnRewardClaimed();
}

// Lets the gift fly to the place where the menu counts it.
void DailyRewardsWin::HandOver() {
    constexpr float Lift = 0.25f, Flight = 0.4f;
    AudioPlaybackManager::PlayGenericEvent("ui_reward");
    _takenFx->SetActive(true);
    ::Transform& gift = _gift->Transform();
    // The gift swells to 1.3 in 0.25 seconds, then shrinks to nothing over the next 0.4 while it
    // flies.
    Tween::Scale(gift, Vector3::One * 1.3f, {.Seconds = Lift, .Curve = Curve::EaseOutBack});
    Tween::Scale(gift, Vector3::Zero, {.Seconds = Flight, .Delay = Lift, .Curve = Curve::EaseIn});
    // Without a tickets button to fly to, the gift shrinks where it is.
    if (auto purse = MainMenuOverlayController::Instance()->GetTicketsBtnTransform())
        Tween::Position(gift, purse->Object().Parent()->Transform().Position(),
                        {.Seconds = Flight, .Delay = Lift, .Curve = Curve::EaseIn});
}
