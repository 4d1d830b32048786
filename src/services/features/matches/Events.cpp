/*
 * Keeps the description of the current event and sends what the player does in it. Each fetched
 * document passes through OnDocument, which also hands the event's rules to the player's deck when
 * the inventory is ready. Actions share one request slot, so a second one fails while the first is
 * under way; those that change other services refresh these one after another before the caller
 * hears of success. The rank has a slot of its own and is written straight into the description.
 */
#include "services/features/matches/Events.h"

#include "base/TextLimit.h"
#include "engine/GameTime.h"
#include "services/core/ServicePlace.h"
#include "services/features/collection/Inventory.h"

static const ServicePlaceOf<Events> eventsPlace(ServiceEnum::Events, &ServicesManager::Events);

namespace {

// The body of all calls that only name the event.
struct EventRequest {
    DESCRIBED(EventRequest)

    int64_t eventId = 0;
};

struct PurchaseEventRequest {
    DESCRIBED(PurchaseEventRequest)

    int64_t eventId = 0;
    std::string purchaseType;
};

struct SelectExplicitDeckRequest {
    DESCRIBED(SelectExplicitDeckRequest)

    int64_t eventId = 0;
    int32_t deckTypeHash = 0;
};

struct GetEventLeaderboardRequest {
    DESCRIBED(GetEventLeaderboardRequest)

    int64_t eventId = 0;
    int64_t page = 0;
    int64_t pageSize = 0;
};

struct UpdateEventLeaderboardRankResponse : HTTPUtils::BaseResult {
    DESCRIBED(UpdateEventLeaderboardRankResponse, HTTPUtils::BaseResult)

    int64_t eventId = 0;
    int64_t ranking = 0;
};

DESCRIBE(EventRequest, eventId);
DESCRIBE(PurchaseEventRequest, eventId, purchaseType);
DESCRIBE(SelectExplicitDeckRequest, eventId, deckTypeHash);
DESCRIBE(GetEventLeaderboardRequest, eventId, page, pageSize);
DESCRIBE(UpdateEventLeaderboardRankResponse, eventId, ranking);

// Any value other than Gold is sent as "tickets", so a new PurchaseType needs its own case here.
std::string NameOf(Events::PurchaseType purchaseType) {
    return purchaseType == Events::PurchaseType::Gold ? "gold" : "tickets";
}

}  // namespace

DESCRIBE(ListEventsResponse, eventDescription);
DESCRIBE(GetEventLeaderboardResponse::Entry, nickname, rank, wins, losses, runs);
DESCRIBE(GetEventLeaderboardResponse, eventId, totalPages, userPage, list);
DESCRIBE(Events) {}

// --- The event ---

void Events::OnDocument() {
    // When the answer holds no description, an empty one takes its place, since the next line and
    // SetDeckEventDataIfPossible work on the object.
    if (!EventDescription())
        _document.eventDescription = Make<EventDescriptionStruct>();
    EventDescription()->SetReceived();
    // Decks that aren't loaded yet get no rules here; the method is public, so it can be called
    // again with them later.
    const auto& inventory = ServicesManager::Instance()->Inventory;
    if (inventory && inventory->IsReady())
        SetDeckEventDataIfPossible(inventory->InventoryDescription()->decks);
}

void Events::SetDeckEventDataIfPossible(const std::vector<Ptr<InventoryDeck>>& decks) const {
    if (!EventDescription())
        return;
    const EventDescriptionStruct& event = *EventDescription();
    auto deck =
        std::ranges::find_if(decks, [&](const Ptr<InventoryDeck>& candidate) { return event.IsBuiltDeck(*candidate); });
    if (deck == decks.end())
        return;
    (*deck)->eventDeckAllowedCardTypes = event.AllowedCardTypeHashesLookup();
    (*deck)->maxCardTypeCopiesAllowed = event.maxCardTypeCopiesAllowed;
    (*deck)->allowUnownedCards = event.allowUnownedCards;
    (*deck)->minDeckSizeOverride = event.minDeckSizeOverride;
    (*deck)->minDeckSizeTriOverride = event.minDeckSizeTriOverride;
}

void Events::Abort() {
    PolledService::Abort();
    _activeRequest.Abort();
    _activeRankUpdateRequest.Abort();
}

// --- Actions ---

void Events::PurchaseEvent(int64_t eventId, PurchaseType purchaseType, Completion completed) {
    ActAndRefresh("purchaseEvent", PurchaseEventRequest{eventId, NameOf(purchaseType)},
                  {ServiceEnum::Profile, ServiceEnum::Inventory, ServiceEnum::Events}, std::move(completed));
}

void Events::PurchaseEventRun(int64_t eventId, PurchaseType purchaseType, Completion completed) {
    ActAndRefresh("purchaseEventRun", PurchaseEventRequest{eventId, NameOf(purchaseType)},
                  {ServiceEnum::Profile, ServiceEnum::Inventory, ServiceEnum::Events}, std::move(completed));
}

void Events::FinalizeEvent(int64_t eventId, Completion completed) {
    ActAndRefresh("finalizeEvent", EventRequest{eventId}, {ServiceEnum::Rewards, ServiceEnum::Events},
                  std::move(completed));
}

void Events::FinalizeEventRun(int64_t eventId, Completion completed) {
    ActAndRefresh("finalizeEventRun", EventRequest{eventId}, {ServiceEnum::Rewards, ServiceEnum::Events},
                  std::move(completed));
}

void Events::SelectExplicitDeck(int64_t eventId, int32_t deckTypeHash, Completion completed) {
    // Nothing is refreshed here: the one value that changes is copied into the description by
    // hand.
    Act<HTTPUtils::BaseResult>(
        "selectExplicitDeck", SelectExplicitDeckRequest{eventId, deckTypeHash},
        [=, this](const HTTPUtils::BaseResult&) {
            NoteChange();
            // Another event may have been fetched while the request ran; its choice of deck must
            // stay, though the caller still hears of success.
            if (EventDescription() && EventDescription()->eventId == eventId)
                EventDescription()->explicitDeckTypeHashSelected = deckTypeHash;
            completed(true);
        },
        [=] { completed(false); });
}

void Events::GetEventLeaderboard(int64_t eventId, int64_t page, int64_t pageSize, Leaderboard completed) {
    // The answer is taken by value, because Act passes a const one and the names are changed in
    // place.
    auto taken = [completed](GetEventLeaderboardResponse answer) {
        for (GetEventLeaderboardResponse::Entry& entry : answer.list)
            entry.nickname = TextLimit::Name(entry.nickname);
        completed(answer);
    };
    Act<GetEventLeaderboardResponse>("getEventLeaderboard", GetEventLeaderboardRequest{eventId, page, pageSize}, taken,
                                     [=] { completed(std::nullopt); });
}

bool Events::CanAct() const {
    return !AuthToken().empty() && !_activeRequest.IsInFlight();
}

template <class Answer, class Body>
void Events::Act(const std::string& path, const Body& body, std::function<void(const Answer& answer)> succeeded,
                 std::function<void()> failed) {
    // `failed` runs before Act returns here, so a caller must be ready for its callback at once.
    if (!CanAct())
        return failed();
    _activeRequest.Post(*this, path, body, [=, this](const Answer& answer) {
        if (answer.resultCode == ResultCode::Ok)
            return succeeded(answer);
        ServiceAction::ReportFailure(*this);
        failed();
    });
}

template <class Body>
void Events::ActAndRefresh(const std::string& path, const Body& body, std::vector<ServiceEnum> changed,
                           Completion completed) {
    Act<HTTPUtils::BaseResult>(
        path, body, [=](const HTTPUtils::BaseResult&) { RefreshInTurn(changed, [completed] { completed(true); }); },
        [=] { completed(false); });
}

void Events::RefreshInTurn(std::vector<ServiceEnum> services, std::function<void()> done) {
    if (services.empty())
        return done();
    // Copied before the erase, which would leave a reference dangling. The lambda then copies the
    // shortened list: {Rewards, Events} becomes {Events}, then an empty one, and `done` runs.
    ServiceEnum next = services.front();
    services.erase(services.begin());
    ServicesManager::Instance()->RefreshService(next, [=] { RefreshInTurn(services, done); });
}

// --- The player's rank ---

void Events::UpdateEventLeaderboardRank() {
    // An action under way blocks this too, but without using up the ten seconds, as the time is
    // noted further down.
    if (!CanAct() || !EventDescription() || EventDescription()->eventId == 0)
        return;
    double now = GameTime::RealSinceStart();
    // The start value of -10 lets a first call at 0 pass, since 0 + 10 is not below 10. After one
    // at 20, a call at 29 returns and one at 30 goes on.
    if (now - _lastUpdateRankTime < RANK_REFRESH_TIME)
        return;
    // Noted even when the last request is still running: if that happens at 30, the next try comes
    // at 40, not in the next frame.
    _lastUpdateRankTime = now;
    if (_activeRankUpdateRequest.IsInFlight())
        return;
    _activeRankUpdateRequest.Post(*this, "getEventLeaderboardRank", EventRequest{EventDescription()->eventId},
                                  [this](const UpdateEventLeaderboardRankResponse& answer) {
                                      // The answer names its event, so a rank that arrives after
                                      // the event has changed is dropped.
                                      if (answer.resultCode == ResultCode::Ok && EventDescription() &&
                                          EventDescription()->eventId == answer.eventId)
                                          EventDescription()->ranking = answer.ranking;
                                  });
}
