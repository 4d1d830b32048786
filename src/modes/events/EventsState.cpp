/*
 * Carries out what the player chooses on the event pages: buying tickets, entering, picking or
 * building a deck, playing and finalizing. Created ties the landing page's events to handlers, and
 * those that act on the event look it up anew before they call a service or open another state.
 * News from the backend arrive by one path: RefreshEvents starts Refresh, the service's answer
 * reaches ShowNews, and that hands the event to the window. Entering and finalizing run one at a
 * time through Begin, while a match search is watched by a routine of its own.
 */
#include "modes/events/EventsState.h"

#include <utility>

#include "base/Format.h"
#include "base/Log.h"
#include "collection/DeckEditorState.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "menu/StateLoading.h"
#include "menu/StateMachine.h"
#include "menu/navigation/MainMenuNavChangeAnimator.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "modes/events/EventUtils.h"
#include "modes/events/EventsLandingWin.h"
#include "modes/events/EventsWin.h"
#include "modes/play/MatchRequest.h"
#include "modes/play/MatchSeekingWin.h"
#include "modes/play/PlayWin.h"
#include "modes/play/PlayWindows.h"
#include "modes/ranked/SeasonRolloverState.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Matching.h"
#include "store/rewards/RewardsState.h"
#include "store/shop/PurchaseController.h"
#include "ui/windows/WindowUtils.h"

// Looks the event up at the moment of the action, because it may have ended since the button was
// drawn. A null result is already logged, so callers just return.
static Ptr<EventDescriptionStruct> FindEventTo(const std::string& verb) {
    Ptr<EventDescriptionStruct> event = EventUtils::FindEvent();
    if (!event)
        Log::Error("Attempting to " + verb + " an event that does not exist.");
    return event;
}

DESCRIBE(EventsState, _eventsWin, _matchSeekingWin);

EventsState::SubMode EventsState::GetSubModeFromNavId(MainMenuNavData::Id navId) {
    using enum MainMenuNavData::Id;
    // Works only while the navigation ids of the pages follow one another in the order of SubMode:
    // two after Events_Overview is RANK_REWARDS.
    const bool isPage = navId >= Events_Overview && navId <= Events_Leaderboard;
    return isPage ? static_cast<SubMode>(int32_t(navId) - int32_t(Events_Overview)) : SubMode::OVERVIEW;
}

Ptr<EventDescriptionStruct> EventsState::GetEventInstanceData() {
    return Services().Events->EventDescription();
}

void EventsState::Created() {
    State::Created();
    _playWin = PlayWindows::Instance()->GetPlayWin();
    // The play window serves other modes, too, so its closing matters here only in event mode.
    _playWin->OnClose.Add(this, [this](bool) {
        if (_playWin->GetPlayMode() == SettingsData::PlayMode::Event)
            RefreshEvents();
    });
    _playWin->OnEventDeckAnswered.Add(this, &EventsState::RefreshEvents);
    _matchSeekingWin->OnMatchSeekCancel.Add(this, [this] { _seekCheck.Stop(); });

    EventsLandingWin& landing = _eventsWin->Landing();
    landing.OnPurchaseEvent.Add(this, &EventsState::HandleOnPurchaseEvent);
    landing.OnEnterEventTickets.Add(this, [this] { Begin(Enter(Events::PurchaseType::Tickets)); });
    landing.OnEnterEventGold.Add(this, [this] { Begin(Enter(Events::PurchaseType::Gold)); });
    landing.OnFinalizeRun.Add(this, [this] { Begin(Finalize(false)); });
    landing.OnFinalizeEvent.Add(this, [this] { Begin(Finalize(true)); });
    landing.OnSelectDeck.Add(this, &EventsState::HandleSelectDeckEvent);
    landing.OnCreateDeck.Add(this, &EventsState::HandleCreateDeckEvent);
    landing.OnPlayEvent.Add(this, &EventsState::HandleOnPlayEvent);
    _eventsWin->OnRefreshRequest.Add(this, &EventsState::RefreshEvents);
}

void EventsState::Enabled() {
    // Forgotten at once, because the way back from the deck editor tells it again.
    _eventsWin->AnimateBg = std::exchange(SubState, "") != AfterMatchSubState;
    // Its pages come in by themselves.
    AnimationUtils::PlayStandardInAnimation(_eventsWin->Object(), {.Immediate = true});
    // Shows what is known at once, then asks for news. The window comes in before its data,
    // because EventsWin skips the background while it is inactive. AnimateBg has to be set by
    // then, as showing the picture uses it up.
    _eventsWin->SetData(EventUtils::FindEvent());
    RefreshEvents();
}

void EventsState::Disabled() {
    _isTicketPurchaseSuccess = false;
    // Takes back the handler of HandleOnPurchaseEvent in case the state is left while the picker
    // is open.
    if (auto purchases = PurchaseController::Instance())
        purchases->OnPurchaseSuccess.RemoveAll(this);
    // The window does the same in its own Disabled; whichever call comes second finds the picture
    // marked as hidden and changes nothing.
    if (_eventsWin)
        _eventsWin->HideBgImage();
}

// Has nothing to await: the routine ends as soon as the hiding has been asked for.
Routine EventsState::StartExiting(std::string) {
    MainMenuNavChangeAnimator::EnsureWindowGetsHidden(&_eventsWin->Object());
    co_return;
}

// Hides the page while something lies over it, and shows it again afterwards, whoever has opened or closed that.
void EventsState::EachFrame() {
    const bool isCovered = IsBehindPicker() || PlayWindows::Instance()->IsAnyOpen();
    // Acts only when the two disagree: the page is there though covered, or gone though uncovered.
    // In the usual case, there and uncovered, true != false returns at once.
    if (!IsCurrent() || WindowUtils::IsThere(_eventsWin->Object()) != isCovered)
        return;
    if (isCovered)
        AnimationUtils::PlayStandardOutAnimation(_eventsWin->Object());
    else
        ShowEventsWin();
}

// EventsWin leaves the background alone while it is inactive, so the data are given again once the
// page is back.
void EventsState::ShowEventsWin() {
    AnimationUtils::PlayStandardInAnimation(_eventsWin->Object());
    _eventsWin->SetData(EventUtils::FindEvent());
}

void EventsState::RefreshEvents() {
    if (!IsCurrent())
        return;
    // Only the waiting of the earlier refresh is stopped; its answer, if still to come, goes to
    // ShowNews all the same.
    _refreshing.Stop();
    _refreshing = StartRoutine(Refresh());
}

Routine EventsState::Refresh() {
    StateLoading loadingScreen(*this, {.HasClearBg = true, .FgDelay = 0});
    const Ref<Events> events = Services().Events;
    // The rank is not awaited here: EventsWin notices a new value in its EachFrame.
    events->UpdateEventLeaderboardRank();
    // An answer that comes late still changes the page.
    events->Refresh(Bound(this, &EventsState::ShowNews));
    co_await events->News();
    // Any outcome but success draws the page here, from what FindEvent then gives.
    if (events->GetResponseStatus() != Events::ResponseStatus::Succeeded)
        ShowNews();
}

void EventsState::ShowNews() {
    // A late answer may find the player in another state, whose navigation must not be touched.
    if (!IsCurrent())
        return;
    MainMenuNavManager& navigation = *MainMenuNavManager::Instance();
    // The sub-navigation is told whether an event is there, so that tabs and page agree when one
    // begins or ends.
    navigation.RefreshCurrentMajorSubNavList(navigation.MinorNavId(), EventUtils::FindEvent() != nullptr);
    _eventsWin->SetData(EventUtils::FindEvent());
}

// The routine is made by the caller but starts here. While an earlier action runs it is dropped,
// so pressing enter twice does not buy twice.
void EventsState::Begin(Routine action) {
    if (IsCurrent() && !_action.IsRunning())
        _action = StartRoutine(std::move(action));
}

// --- Tickets ---

void EventsState::HandleOnPurchaseEvent() {
    PurchaseController& purchases = *PurchaseController::Instance();
    // Added at each opening and removed in ShowAfterPurchasePicker or Disabled; otherwise the
    // handlers would pile up and one purchase would run several.
    purchases.OnPurchaseSuccess.Add(this, [this] {
        _isTicketPurchaseSuccess = true;
        PurchaseController::Instance()->ClosePurchasePicker();
    });
    StoreOpenRequest tickets = StoreOpenRequest::GetEventTicketsRequest();
    tickets.Origin = RewardsStateOrigin::EventsState;
    purchases.OpenPurchasePicker(tickets);
}

void EventsState::ShowAfterPurchasePicker() {
    PurchaseController::Instance()->OnPurchaseSuccess.RemoveAll(this);
    Log::Info(Format("EventState.OnPurchasePickerClose() currentState:{0}, _isTicketPurchaseSuccess:{1}",
                     StateMachine()->CurrentState()->Name(), _isTicketPurchaseSuccess));
}

// --- Beginning and ending ---

Routine EventsState::Enter(Events::PurchaseType type) {
    Ptr<EventDescriptionStruct> event = FindEventTo("enter");
    if (!event)
        co_return;
    StateLoading loadingScreen(*this, {.HasClearBg = true});
    Answer<bool> purchased;
    // A registered player pays for a further run, anyone else for the event itself.
    if (event->isRegistered)
        Services().Events->PurchaseEventRun(event->eventId, type, purchased);
    else
        Services().Events->PurchaseEvent(event->eventId, type, purchased);
    co_await purchased;
    // Refreshes whether or not the purchase went through, since the page follows the backend's
    // state. Waiting for the refresh keeps the action running, so that no second entry can start
    // from the old page.
    RefreshEvents();
    co_await _refreshing;
}

// Ends a run or, with isWholeEvent, the event. Afterwards the player goes to the rewards if there
// are any for events and the state is still current; otherwise the page is refreshed.
Routine EventsState::Finalize(bool isWholeEvent) {
    Ptr<EventDescriptionStruct> event = FindEventTo("finalize");
    if (!event)
        co_return;
    StateLoading loadingScreen(*this, {.HasClearBg = true});
    Answer<bool> finalized;
    if (isWholeEvent)
        Services().Events->FinalizeEvent(event->eventId, finalized);
    else
        Services().Events->FinalizeEventRun(event->eventId, finalized);
    co_await finalized;

    using Mode = RewardsState::RewardDisplayMode;
    if (!IsCurrent() || !RewardsState::ShouldEnterRewardsState(Services().Rewards, Mode::Events))
        co_return RefreshEvents();
    PurchaseController::Instance()->ClosePurchasePicker();
    // The check above asks for event rewards, but the display is opened for all kinds.
    ChangeState(RewardsState::InfoFor(Mode::All, RewardsStateOrigin::EventsState));
}

// --- The deck ---

void EventsState::HandleSelectDeckEvent() {
    // The choice comes back through OnEventDeckAnswered or OnClose, both of which Created has tied
    // to a refresh.
    _playWin->ShowForEvent();
}

void EventsState::HandleCreateDeckEvent() {
    // The log has always called this "play", too.
    Ptr<EventDescriptionStruct> event = FindEventTo("play");
    if (!event)
        return;
    // An event with set deck choices leaves nothing to build, so the page is refreshed instead of
    // opening the editor.
    if (event->IsExplicitDeckSelectionType()) {
        Log::Error("Attemptingt to build a deck for an event that has explicit deck choices.");
        return RefreshEvents();
    }
    DeckEditorState::Open(event->builtDeckId);
}

// --- Matches ---

void EventsState::HandleOnPlayEvent() {
    Ptr<EventDescriptionStruct> event = FindEventTo("play");
    // A running check means that a search is under way, and a second request must not follow it.
    if (!event || _seekCheck.IsRunning())
        return;
    if (!event->HasValidDeckSelection()) {
        Log::Error("Attempting to play an event with an invalid deck");
        return _eventsWin->SetData(event);
    }
    const ClientMatchRequest request{.eventId = event->eventId,
                                     .matchType = event->isSolo ? MatchType::Solo : MatchType::Multi,
                                     .matchMode = MatchMode::EventBattle};
    // No dialog for a refusal: the page comes back when the wait has ended.
    if (!MatchRequest::Send(request, Bound(this, [this](const ClientMatchRequestResult& answer) {
                                // Of the answers, only the rollover is handled here. Stopping the
                                // check skips its last step, so the LeaveOpen for events stays in
                                // force while the rollover takes over.
                                if (answer.resultCode != ResultCode::SeasonRolloverRequired || !IsCurrent())
                                    return;
                                // After the season's end, the first page leads back all the same.
                                _seekCheck.Stop();
                                SeasonRolloverState::TriggerSeasonRollover(*this);
                            })))
        return;
    // Set before the search, so that it already holds when a match is found; MatchSeekEventCheck
    // takes it back if the window closes without one.
    PlayWindows::LeaveOpen(PlayModeType::Event);
    _matchSeekingWin->Show(request.matchType, "");
    // Must come after Show, because the check ends as soon as it finds the window closed.
    _seekCheck = StartRoutine(MatchSeekEventCheck(event->eventId));
}

// Watches the search frame by frame and cancels it if the event ends, vanishes or gives way to one
// with another id.
Routine EventsState::MatchSeekEventCheck(int64_t eventId) {
    // A match that is lost while its opponent is shown is forgotten before the window closes.
    bool isFound = false;
    for (; _matchSeekingWin->IsOpen(); co_await NextFrame()) {
        // Once true, it stays true. If a match is seen in one frame and gone some frames later,
        // the closing of the window still counts as coming after a match, and LeaveOpen keeps its
        // setting.
        isFound |= Services().Matching->CurrentMatchReady() != nullptr;
        Ptr<EventDescriptionStruct> event = EventUtils::FindEvent();
        if (event && event->eventId == eventId && event->SecondsUntilEnd() > 0)
            continue;
        Log::Info("EventsState detected Event end while match seeking, going to cancel seek");
        _matchSeekingWin->CancelSearch();
        co_return RefreshEvents();
    }
    // Only a match leads back from the first page.
    if (!isFound)
        PlayWindows::LeaveOpen(PlayModeType::None);
}
