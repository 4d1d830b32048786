/*
 * Shows the landing page of an event and offers the player's next step. GetStatus reduces the
 * event and the purse to one status, the Steps table tells what each status shows, and NextStep
 * adjusts that row for early entry, missing rank rewards and free entry. UpdateUi runs this path
 * when the window is enabled, gets an event or sees the purse change, and ends by celebrating new
 * wins and losses. Entering, playing, finalizing and deck changes are raised as events for a
 * listener.
 */
#include "modes/events/EventsLandingWin.h"

#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "collection/EventTexts.h"
#include "collection/UIDeckUtils.h"
#include "collection/decks/DeckTile.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "modes/events/EventUtils.h"
#include "services/core/AccountWide.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "store/sales/SaleTimerWidget.h"
#include "ui/controls/StillHands.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

namespace {

using Description = EventDescriptionStruct;
using Landing = EventsLandingWin;
using Status = Landing::Status;

enum class ActionButtonState { Active, Inactive, Hidden };
// Deck has no panel object of its own; it makes UpdateNextStepUi show the deck tile, as Play does
// beside its panel.
enum class Panel { None, Enter, Deck, Play, Complete };

// What the player can do next.
struct Step {
    Status For;
    // The defaults suit a status in which the player has to wait: no panel, a disabled play
    // button, no long text and no countdown.
    Panel Shows = Panel::None;
    ActionButtonState Button = ActionButtonState::Inactive;
    const char* ActionKey = "landing.menu.button.play";
    // A pointer to a member, so that a constant table can name the event to raise on whichever
    // window is given.
    Event<> Landing::* Action = nullptr;
    const char* StatusKey = "events.landingPage.eventActive.title";
    const char* LongKey = nullptr;
    EventUtils::Countdown Timer = nullptr;
};

// NextStep and HandleOnAction look a status up here and use the row without a check for a miss, so
// a new status needs a row as well.
constexpr Step Steps[] = {
    {.For = Status::COMING_SOON,
     .ActionKey = "events.landingPage.eventActive.enter",
     .StatusKey = "events.landingPage.eventActive.comingSoon",
     .LongKey = "events.landingPage.eventActive.comingSoonLong",
     .Timer = &Description::SecondsUntilRegistrationStart},
    {.For = Status::REGISTRATION_CLOSED,
     .ActionKey = "events.landingPage.eventActive.enter",
     .StatusKey = "events.landingPage.eventActive.registrationClosed",
     .LongKey = "events.landingPage.eventActive.registrationClosedLong"},
    {.For = Status::PURCHASE,
     .Shows = Panel::Enter,
     .Button = ActionButtonState::Active,
     .ActionKey = "events.landingPage.eventActive.purchase",
     .Action = &Landing::OnPurchaseEvent,
     .LongKey = "events.landingPage.eventActive.purchaseLong",
     .Timer = &Description::SecondsUntilRegistrationEnd},
    {.For = Status::ENTER_EVENT,
     .Shows = Panel::Enter,
     .Button = ActionButtonState::Hidden,
     .ActionKey = "events.landingPage.eventActive.enter",
     .Action = &Landing::OnEnterEventTickets,
     .LongKey = "events.landingPage.eventActive.enterLong",
     .Timer = &Description::SecondsUntilRegistrationEnd},
    {.For = Status::ENTER_RUN,
     .Shows = Panel::Enter,
     .Button = ActionButtonState::Hidden,
     .ActionKey = "events.landingPage.eventActive.enterRun",
     .Action = &Landing::OnEnterEventTickets,
     .LongKey = "events.landingPage.eventActive.enterRunLong",
     .Timer = &Description::SecondsUntilRegistrationEnd},
    {.For = Status::STARTING_SOON,
     .StatusKey = "events.landingPage.eventActive.startingSoon",
     .LongKey = "events.landingPage.eventActive.startingSoonLong",
     .Timer = &Description::SecondsUntilStart},
    {.For = Status::DECK_SELECTION_NEEDED,
     .Shows = Panel::Deck,
     .Button = ActionButtonState::Hidden,
     .ActionKey = "events.landingPage.eventActive.deckSelectionNeeded",
     .Action = &Landing::OnSelectDeck,
     .Timer = &Description::SecondsUntilEnd},
    {.For = Status::DECK_CREATION_NEEDED,
     .Shows = Panel::Deck,
     .Button = ActionButtonState::Hidden,
     .ActionKey = "events.landingPage.eventActive.deckCreationNeeded",
     .Action = &Landing::OnCreateDeck,
     .Timer = &Description::SecondsUntilEnd},
    {.For = Status::PLAY,
     .Shows = Panel::Play,
     .Button = ActionButtonState::Active,
     .Action = &Landing::OnPlayEvent,
     .Timer = &Description::SecondsUntilEnd},
    {.For = Status::FINALIZE_RUN,
     .Shows = Panel::Complete,
     .Button = ActionButtonState::Active,
     .ActionKey = "events.landingPage.eventConcluded.finalizeRunAction",
     .Action = &Landing::OnFinalizeRun,
     .StatusKey = "events.landingPage.eventConcluded.finalizeRun"},
    {.For = Status::FINALIZE_EVENT,
     .Shows = Panel::Complete,
     .Button = ActionButtonState::Active,
     .ActionKey = "events.landingPage.eventConcluded.finalizeEventAction",
     .Action = &Landing::OnFinalizeEvent,
     .StatusKey = "events.landingPage.eventConcluded.finalizeEvent"},
    {.For = Status::MAXED_OUT_RUNS,
     .StatusKey = "events.landingPage.eventActive.maxedOutRuns",
     .LongKey = "events.landingPage.eventActive.maxedOutRunsLong",
     .Timer = &Description::SecondsUntilEnd},
    // The event has just ended, and the backend hasn't told its result yet.
    {.For = Status::INVALID, .StatusKey = "events.landingPage.eventConcluded.finalizeEvent"},
};

// The run as the player last saw it, to show what a match has changed.
struct SeenRun {
    // Id 0 belongs to no valid event, so the first comparison finds a different event and
    // celebrates nothing.
    int64_t EventId = 0;
    int64_t Index = 0;
    int32_t Wins = 0;
    int32_t Losses = 0;
};
// Kept outside the window, so a match played while the window was away is still noticed when it
// returns.
AccountWide<SeenRun> seenRun;

struct Fees {
    int32_t Tickets;
    int32_t Gold;
};

// Before registration the entry fees apply, afterwards those for a run. A fee of 0 means that this
// currency isn't offered.
Fees FeesOf(const Description& event) {
    return event.isRegistered ? Fees{event.costPerRunTickets, event.costPerRunGold}
                              : Fees{event.costPerEntryTickets, event.costPerEntryGold};
}

const ProfileStruct& OwnProfile() {
    return Services().Profile->ProfileDescription();
}

Step NextStep(Status status, const Description& event) {
    Step step = *std::ranges::find(Steps, status, &Step::For);
    if (status == Status::FINALIZE_EVENT && !EventUtils::HasRankReward(event))
        step.ActionKey = "common.dialog.ok";
    if (step.Shows != Panel::Enter)
        return step;
    // A player who enters before the first match is told when it begins.
    if (event.SecondsUntilStart() > 0) {
        // With the start in 2 hours and the end of registration in 5, the text and timer point to
        // the start. The other way round, the timer keeps the table's SecondsUntilRegistrationEnd,
        // which the three Enter rows share.
        const bool isStartNext = event.SecondsUntilStart() < event.SecondsUntilRegistrationEnd();
        step.StatusKey = isStartNext ? "events.landingPage.eventActive.startingSoon"
                                     : "events.widget.timerLabel.timeUntilRegisterEnd";
        if (isStartNext)
            step.Timer = &Description::SecondsUntilStart;
        if (status == Status::ENTER_EVENT)
            step.LongKey = "events.landingPage.eventActive.enterEarlyLong";
    }
    // A free entry needs no panel with fees.
    if (const Fees fees = FeesOf(event); fees.Tickets <= 0 && fees.Gold <= 0) {
        // The action button takes the place of the fee buttons. For both enter statuses it raises
        // OnEnterEventTickets, as the table says.
        step.Shows = Panel::None;
        step.Button = ActionButtonState::Active;
    }
    return step;
}

void ShowFee(Button& button, int32_t fee, int32_t owned) {
    button.Object().SetActive(fee > 0);
    button.SetInteractable(owned >= fee);
    button.Object().GetComponentInChildren<Label>(Inactive::Include)->SetText(std::to_string(fee));
}

}  // namespace

DESCRIBE(EventsLossesWidget, _lossEntryArray);

void EventsLossesWidget::SetData(const Description& event) {
    Object().SetActive(event.maxLosses > 0);
    for (int32_t i = 0; const Ref<SceneObject>& slot : _lossEntryArray) {
        // With a limit of 3 and one loss, slot 0 is marked, slots 1 and 2 stay lit, and the slots
        // after them are hidden. The index is raised two lines below, so these two tests must come
        // before it.
        const bool hasHappened = i < EventUtils::GetCurrentRun(event).losses;
        // Keeps a fading flame visible when a refresh, such as one for a changed purse, comes in
        // the middle.
        const bool isGoingOut = i == _lossGoingOut && _goingOut.IsRunning();
        slot->SetActive(i++ < event.maxLosses);
        slot->FindChild("Lit")->SetActive(!hasHappened || isGoingOut);
        slot->FindChild("Mark")->SetActive(hasHappened);
    }
}

// Fades the flame at an index counted from 0. A loss beyond the last slot is ignored, since the
// event may allow more losses than there are slots.
void EventsLossesWidget::BlowOut(int32_t loss) {
    static constexpr Colour Burning(1, 1, 1, 1);
    if (loss >= std::ssize(_lossEntryArray))
        return;
    Ref<SceneObject> flame = _lossEntryArray[static_cast<size_t>(loss)]->FindChild("Lit");
    // SetData runs earlier in UpdateUi and has put this flame out, because the loss is counted by
    // then; it must be lit again to be seen fading.
    flame->SetActive(true);
    _lossGoingOut = loss;
    _goingOut = Tween::Colour(*flame->GetComponent<Graphic>(), Burning.WithAlpha(0),
                              {.From = Burning, .Seconds = 0.4f, .OnEnd = [flame] {
                                   flame->SetActive(false);
                                   // Full colour is restored on the hidden flame, so that it
                                   // appears whole when a new run lights it again.
                                   flame->GetComponent<Graphic>()->SetColour(Burning);
                               }});
}

DESCRIBE(EventsLandingWin, _titleLbl, _descLbl, _infoBtn, _winsBtn, _winsLbl, _cup, _rankBtn, _rankLbl, _timerWidget,
         _statusLbl, _statusLblLong, _deckTile, _emptyDeckTile, _emptyDeckTileLbl, _enterPanel, _enterGoldBtn,
         _enterTicketsBtn, _playPanel, _lossesWidget, _completePanel, _actionBtn, _actionBtnLbl);

void EventsLandingWin::Created() {
    using NavId = MainMenuNavData::Id;
    for (auto [button, page] : {std::pair(_winsBtn, NavId::Events_WinRewards), {_rankBtn, NavId::Events_RankRewards}})
        button->OnClick.Add(
            [page] { MainMenuNavManager::Instance()->SetMinorNavigable(page, MainMenuNavData::SlideStyle::Normal); });
    // Reads the event at the time of the press, so one function serves whichever event is set. The
    // open parameter list lets it fit the callbacks of both tiles.
    auto changeDeck = [this](auto...) { _eventDesc->IsExplicitDeckSelectionType() ? OnSelectDeck() : OnCreateDeck(); };
    _deckTile->AddDeckButtonPressedCallback(changeDeck);
    _emptyDeckTile->OnClick.Add(changeDeck);
    _actionBtn->OnClick.Add(this, &EventsLandingWin::HandleOnAction);
    _infoBtn->OnClick.Add(this, &EventsLandingWin::ShowMoreInfoPopup);
    _enterGoldBtn->OnClick.Add(this, [this] { OnEnterEventGold(); });
    _enterTicketsBtn->OnClick.Add(this, [this] { OnEnterEventTickets(); });
    _timerWidget->OnTimerExpired.Add(this, [this] { StartRoutine(RefreshAfterPause()); });
}

void EventsLandingWin::Enabled() {
    // INVALID marks a fresh opening: UpdateUi then takes the coming status for the first one
    // instead of a change, and the fee buttons aren't told to wait longer.
    _status = Status::INVALID;
    UpdateUi();
    // The event may have ended while the countdown was hidden, which would have asked for the news.
    if (_eventDesc && _eventDesc->HasEndedSinceReceived())
        OnRefreshRequest();
}

// Follows the player's gold and tickets, because bought tickets arrive only after the store has closed.
void EventsLandingWin::EachFrame() {
    // UpdateUi stores the purse it has drawn, so a change leads to one redraw and not to one in
    // each frame.
    if (_shownPurse != std::pair(OwnProfile().tickets, OwnProfile().gold))
        UpdateUi();
}

void EventsLandingWin::SetData(const Ptr<Description>& event) {
    _eventDesc = event;
    UpdateUi();
}

// The order of the tests decides. Results to collect come before dates, entry comes before play,
// and a status further down relies on the tests above having failed.
EventsLandingWin::Status EventsLandingWin::GetStatus(const Description& event, const ProfileStruct& profile) {
    // When both flags are set, the run is closed before the event.
    if (event.readyToFinalizeRun)
        return Status::FINALIZE_RUN;
    if (event.readyToFinalize)
        return Status::FINALIZE_EVENT;
    if (event.SecondsUntilRegistrationStart() > 0)
        return Status::COMING_SOON;
    // A player with an unfinished run skips this block and can therefore play on after
    // registration has closed.
    if (!event.hasIncompleteRun) {
        if (EventUtils::HasPlayedAllRuns(event))
            return Status::MAXED_OUT_RUNS;
        if (event.SecondsUntilRegistrationEnd() < 1)
            return Status::REGISTRATION_CLOSED;
        // One sufficient purse is enough. With fees of 2 tickets or 500 gold, a player with 0
        // tickets and 600 gold can enter; one with 1 ticket and 400 gold has to buy.
        if (Fees fees = FeesOf(event); profile.tickets < fees.Tickets && profile.gold < fees.Gold)
            return Status::PURCHASE;
        return event.isRegistered ? Status::ENTER_RUN : Status::ENTER_EVENT;
    }
    if (event.SecondsUntilStart() > 0)
        return Status::STARTING_SOON;
    // The end has passed but no finalize flag has come, so there is nothing to offer until newer
    // data arrives.
    if (event.SecondsUntilEnd() <= 0)
        return Status::INVALID;
    if (event.HasValidDeckSelection())
        return Status::PLAY;
    return event.IsExplicitDeckSelectionType() ? Status::DECK_SELECTION_NEEDED : Status::DECK_CREATION_NEEDED;
}

void EventsLandingWin::UpdateUi() {
    if (!_eventDesc || !IsActiveAndEnabled())
        return;
    const auto texts = EventTexts::Find(*_eventDesc);
    if (!texts)
        Log::Error(_eventDesc->languages.empty() ? "EventsLandingWin should not be active if there are no events."
                                                 : "Text not found for language");
    _titleLbl->SetText(texts ? texts->title : "");
    _descLbl->SetText(texts ? texts->shortDescription : "");
    _winsLbl->SetText(EventUtils::GetWinsText(*_eventDesc));
    _rankLbl->SetText(std::to_string(_eventDesc->ranking));
    _lossesWidget->SetData(*_eventDesc);
    _shownPurse = {OwnProfile().tickets, OwnProfile().gold};
    const Status before = std::exchange(_status, GetStatus(*_eventDesc, OwnProfile()));
    if (before != _status) {
        // The fee for the next run comes late, perhaps under the next press.
        for (const Ref<Button>& button : {_enterGoldBtn, _enterTicketsBtn})
            button->GetComponent<StillHands>()->SetAwaitsLonger(before != Status::INVALID);
    }
    UpdateNextStepUi();
    CelebrateNews();
}

void EventsLandingWin::CelebrateNews() {
    const auto run = EventUtils::GetCurrentRun(*_eventDesc);
    // Replaced on each call, even when nothing is celebrated, so a result is celebrated once: 3
    // wins seen and 4 now moves the cup, and the next call compares 4 with 4.
    const SeenRun before = std::exchange(*seenRun, {_eventDesc->eventId, run.runIndex, run.wins, run.losses});
    if (before.EventId != _eventDesc->eventId || before.Index != run.runIndex)
        return;
    if (run.wins > before.Wins) {
        Tween::Scale(_cup->Transform(), {1, 1, 1}, {.From = Vector3(0.94f, 1.12f, 1), .Seconds = 0.3f});
        AudioPlaybackManager::PlayFxSfxAudio("event_win", 0);
    }
    if (run.losses > before.Losses) {
        // The second loss belongs to slot 1. When several losses arrive together, the last one
        // alone fades.
        _lossesWidget->BlowOut(run.losses - 1);
        AudioPlaybackManager::PlayFxSfxAudio("event_loss", 0);
    }
}

void EventsLandingWin::UpdateNextStepUi() {
    const Step step = NextStep(_status, *_eventDesc);
    _enterPanel->SetActive(step.Shows == Panel::Enter);
    _playPanel->SetActive(step.Shows == Panel::Play);
    _completePanel->SetActive(step.Shows == Panel::Complete);
    _actionBtn->Object().SetActive(step.Button != ActionButtonState::Hidden);
    _actionBtn->SetInteractable(step.Button == ActionButtonState::Active);
    // Compared before SetKey replaces the old key; afterwards the two would match and the change
    // would go unnoticed.
    if (_actionBtnLbl->GetKey() != step.ActionKey)
        _actionBtn->GetComponent<StillHands>()->Await();
    _actionBtnLbl->SetKey(step.ActionKey);
    _statusLbl->SetKey(step.StatusKey);
    ShowLongStatus(step.LongKey);
    const Fees fees = FeesOf(*_eventDesc);
    ShowFee(*_enterTicketsBtn, fees.Tickets, OwnProfile().tickets);
    ShowFee(*_enterGoldBtn, fees.Gold, OwnProfile().gold);
    EventUtils::ShowCountdown(*_timerWidget, _eventDesc, step.Timer);
    ShowDeck(step.Shows == Panel::Deck || step.Shows == Panel::Play);
}

void EventsLandingWin::ShowLongStatus(const char* key) {
    const Description& event = *_eventDesc;
    // Without a key the text is hidden, and the branches below leave its old content alone.
    _statusLblLong->Object().SetActive(key != nullptr);
    // Two statuses fill numbers into their text. With 2 of 5 runs played, ENTER_RUN uses the
    // capped text with 2 and 5 in place of the table's key.
    if (_status == Status::MAXED_OUT_RUNS)
        _statusLblLong->SetLocalizedText(Localized(key, event.maxAllowedRuns));
    else if (_status == Status::ENTER_RUN && event.maxAllowedRuns > 0)
        _statusLblLong->SetLocalizedText(
            Localized("events.landingPage.eventActive.enterRunLongCapped", event.totalRuns, event.maxAllowedRuns));
    else if (key)
        _statusLblLong->SetKey(key);
}

void EventsLandingWin::ShowDeck(bool takesPart) {
    const Description& event = *_eventDesc;
    const bool isExplicit = event.IsExplicitDeckSelectionType();
    // An inventory that isn't ready counts as no deck, so the empty tile stands in until a later
    // update finds it.
    const bool hasDeck = takesPart && event.HasValidDeckSelection() && UIDeckUtils::ReadyInventory();
    // At most one of the two is found: a preset by its hash for explicit selection, or the
    // player's own deck by its id.
    Ptr<DeckInfo> preset =
        hasDeck && isExplicit ? UIDeckUtils::FindDeckInfo(event.explicitDeckTypeHashSelected) : nullptr;
    Ptr<InventoryDeck> own = hasDeck && !isExplicit ? UIDeckUtils::FindDeck(event.builtDeckId) : nullptr;

    _deckTile->Object().SetActive(preset || own);
    // Also shown when a deck is selected but its lookup fails, so a player who takes part sees one
    // of the tiles.
    _emptyDeckTile->Object().SetActive(takesPart && !preset && !own);
    _emptyDeckTileLbl->SetKey(isExplicit ? "events.landingPage.eventActive.deckSelectionNeeded"
                                         : "events.landingPage.eventActive.deckCreationNeeded");
    if (preset)
        _deckTile->SetData(*preset);
    if (own) {
        UIDeckUtils::ReadyInventory()->RecountDecks();
        _deckTile->SetData(*own);
    }
    _deckTile->SetPressable(event.canChangeDeckNow);
    _emptyDeckTile->SetInteractable(event.canChangeDeckNow);
}

void EventsLandingWin::HandleOnAction() {
    // Uses the table and not NextStep, which changes labels and buttons but leaves Action as it
    // is. Rows without an action have an inactive button, so a press there is logged as an error.
    if (auto action = std::ranges::find(Steps, _status, &Step::For)->Action)
        (this->*action)();
    else
        Log::Error(
            Format(_status == Status::INVALID
                       ? "Unexpected Overview Mode found when Action button clicked in EventsLandingWin. Mode: {0}"
                       : "The action button was clicked when it should have been in a disabled mode. Mode: {0}",
                   _status));
}

Routine EventsLandingWin::RefreshAfterPause() {
    // Hidden until an update calls ShowCountdown again, which keeps an expired countdown out of
    // sight during the wait.
    _timerWidget->Object().SetActive(false);
    co_await WaitSeconds(1);
    OnRefreshRequest();
}

void EventsLandingWin::ShowMoreInfoPopup() const {
    constexpr int BottomPadding = 50;
    if (!_eventDesc)
        return Log::Error("No event found when trying to show more info popup for event");
    const auto texts = EventTexts::Find(*_eventDesc);
    if (!texts)
        return Log::Error("No text found when trying to show more info popup for event");
    Ref<UIPopupWindow> popup = WinManager::Instance()->Popup();
    popup->Show({.TitleText = texts->title,
                 .TopBodyText = texts->longDescription,
                 .ImageType = UIPopupWindow::GenericImageType::NoImage,
                 .ConfirmBtnText = Localized("common.dialog.ok"),
                 .ShowCloseBtn = true,
                 .ClickingBackgroundTriggersHide = true});
    popup->SetWindowBottomPadding(BottomPadding);
}
