/*
 * Fills the menu's tile for the current event, or hides it when there is no next step to offer.
 * NextStepIn turns the event's state into one WidgetStep, which decides the button's text and the
 * countdown; UpdateUi writes these and the rest of the tile. When the countdown runs out, the
 * event is fetched again and a visible tile is filled anew, which moves it on to its next step.
 */
#include "modes/events/MenuEventsWidget.h"

#include "collection/EventTexts.h"
#include "engine/Bound.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "menu/RaiseOnClick.h"
#include "modes/events/EventUtils.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Events.h"
#include "store/sales/SaleTimerWidget.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

namespace {

using Description = EventDescriptionStruct;

struct WidgetStep {
    // None hides the tile.
    const char* ButtonKey = nullptr;
    // A member function of the event that gives the seconds left. If there is none, TimerKey is
    // not read.
    EventUtils::Countdown Timer = nullptr;
    const char* TimerKey = nullptr;
};

// The first condition that fits wins, so the order matters: what can be finalized comes before all
// dates. When both the event and a run are ready, the event's action is shown if there is a rank
// reward, otherwise the run's.
WidgetStep NextStepIn(const Description& event) {
    if (event.readyToFinalize && EventUtils::HasRankReward(event))
        return {"events.landingPage.eventConcluded.finalizeEventAction"};
    if (event.readyToFinalizeRun)
        return {"events.landingPage.eventConcluded.finalizeRunAction"};
    if (event.readyToFinalize)
        return {"events.widget.button.ViewDetails"};
    if (event.SecondsUntilRegistrationStart() > 0)
        return {"events.widget.button.RegisterForEvent", &Description::SecondsUntilRegistrationStart,
                "events.widget.timerLabel.timeUntilRegisterStart"};
    // Below this block a run is open. Within it, the empty step hides the tile once registration
    // is over, unless all runs have been played.
    if (!event.hasIncompleteRun) {
        if (EventUtils::HasPlayedAllRuns(event))
            return {"events.widget.button.ViewDetails"};
        if (event.SecondsUntilRegistrationEnd() < 1)
            return {};
        return {"events.landingPage.eventActive.enter", &Description::SecondsUntilRegistrationEnd,
                "events.widget.timerLabel.timeUntilRegisterEnd"};
    }
    if (event.SecondsUntilStart() > 0)
        return {"events.widget.button.ViewDetails", &Description::SecondsUntilStart,
                "events.widget.timerLabel.timeUntilStart"};
    // Here the event is over, but its open run is not marked as ready to finalize.
    if (event.SecondsUntilEnd() < 1)
        return {"events.landingPage.eventConcluded.claim"};
    return {"events.widget.button.ContinueActiveEvent", &Description::SecondsUntilEnd,
            "events.widget.timerLabel.timeUntilEnd"};
}

std::string ListRewards(const Description& event) {
    using Tier = Description::RewardTableEntry;
    // The largest amount in any tier, or 0 for an empty table, on which std::ranges::max must not
    // be called. Gold amounts of 0, 50 and 100 give 100, so gold is listed.
    auto most = [&](int32_t Tier::* amount) {
        return event.rewardTableWins.empty() ? 0 : std::ranges::max(event.rewardTableWins, {}, amount).*amount;
    };
    // At most one of the two ticket lines applies: a maximum of 1 gives the singular, 3 the
    // plural, 0 neither.
    const std::pair<bool, const char*> lines[] = {{most(&Tier::numGold) > 0, "match.victory.overview.gold"},
                                                  {most(&Tier::numGems) > 0, "match.victory.overview.soulgems"},
                                                  {most(&Tier::numTickets) > 1, "store.ArenaTickets"},
                                                  {most(&Tier::numTickets) == 1, "store.TicketStore.SingleTicket"}};
    std::string text = Localized("events.widget.tooltip.rewards");
    for (auto [isPaid, key] : lines) {
        if (isPaid)
            text += "\n" + Localized(key);
    }
    return text;
}

}  // namespace

DESCRIBE(MenuEventsWidget, _eventNameText, _eventBgImage, _mainBtn, _btnText, _rewardBtn, _timerWidget, _timerTextLbl,
         _winsText, _lossesText);

void MenuEventsWidget::Created() {
    RaiseOnClick(*this, {{_mainBtn, OnMainBtnPressed}, {_rewardBtn, OnRewardBtnPressed}});
    _timerWidget->OnTimerExpired.Add(this, &MenuEventsWidget::HandleOnTimerExpired);
    // Hidden until it is known which picture belongs there.
    _eventBgImage->SetEnabled(false);
}

void MenuEventsWidget::UpdateUi() {
    Ptr<Description> event = EventUtils::FindEvent();
    const WidgetStep step = event ? NextStepIn(*event) : WidgetStep();
    Object().SetActive(step.ButtonKey != nullptr);
    // Past this point the event is not null, because without one there is no ButtonKey.
    if (!Object().IsActive())
        return;
    // Stops the picture request of an earlier call, whose late answer could replace the newer
    // picture.
    StopAllRoutines();
    StartRoutine(EventUtils::RequestEventThumbnailImage(event->imageKey, [this](Asset<Sprite> sprite) {
        // Without a sprite, the picture set before stays, but it is enabled all the same.
        if (sprite)
            _eventBgImage->SetSprite(sprite);
        _eventBgImage->SetEnabled(true);
    }));
    _eventNameText->SetText(EventTexts::FindOrWarn(*event, "MenuEvetnsWidget.UpdateUi").title);
    _winsText->SetText(EventUtils::GetWinsText(*event));
    _lossesText->SetText(EventUtils::GetLossesText(*event));
    _btnText->SetKey(step.ButtonKey);
    EventUtils::ShowCountdown(*_timerWidget, event, step.Timer);
    if (step.Timer)
        _timerTextLbl->SetKey(step.TimerKey);
    _rewardBtn->GetComponent<TooltipTrigger>()->SetLocalizedMessages({ListRewards(*event)});
}

void MenuEventsWidget::HandleOnTimerExpired() {
    // A tile that has been hidden meanwhile is left alone, because UpdateUi could switch it on
    // again.
    Services().Events->Refresh(Bound(this, [this] {
        if (Object().IsActive())
            UpdateUi();
    }));
}

void MenuEventsWidget::SetInteractability(bool isInteractable) {
    _mainBtn->SetInteractable(isInteractable);
    _rewardBtn->SetInteractable(isInteractable);
}
