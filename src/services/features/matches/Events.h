#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "services/core/BaseServicesFetch.h"
#include "services/core/ServiceAction.h"
#include "services/features/matches/EventDescription.h"

struct InventoryDeck;

struct ListEventsResponse : HTTPUtils::BaseResult {
    DESCRIBED(ListEventsResponse, HTTPUtils::BaseResult)

    Ptr<EventDescriptionStruct> eventDescription;
};

struct GetEventLeaderboardResponse : HTTPUtils::BaseResult {
    DESCRIBED(GetEventLeaderboardResponse, HTTPUtils::BaseResult)

    struct Entry {
        DESCRIBED(Entry)

        std::string nickname;
        int64_t rank = 0;
        int32_t wins = 0;
        int32_t losses = 0;
        int32_t runs = 0;
    };

    int64_t eventId = 0;
    int64_t totalPages = 0;
    // Where the player stands; negative when nowhere.
    int64_t userPage = 0;
    std::vector<Entry> list;
};

// The event that is on, and what the player does in it.
class Events : public BaseServicesFetch<ListEventsResponse> {
    DESCRIBED(Events, PolledService)

public:
    NESTED_ENUM(PurchaseType, int32_t, Tickets, Gold);

    // None until the service is ready. Its id is 0 when no event is on.
    const Ptr<EventDescriptionStruct>& EventDescription() const { return _document.eventDescription; }

    // Gives the deck that the player has built for the event its rules.
    void SetDeckEventDataIfPossible(const std::vector<Ptr<InventoryDeck>>& decks) const;

    // --- Actions: one at a time, another one fails at once ---

    // Finalizing ends a run or the event, and brings its reward. After success the services know what has changed.
    using Completion = std::function<void(bool succeeded)>;
    void PurchaseEvent(int64_t eventId, PurchaseType purchaseType, Completion completed);
    void PurchaseEventRun(int64_t eventId, PurchaseType purchaseType, Completion completed);
    void FinalizeEvent(int64_t eventId, Completion completed);
    void FinalizeEventRun(int64_t eventId, Completion completed);
    void SelectExplicitDeck(int64_t eventId, int32_t deckTypeHash, Completion completed);
    // None when that failed.
    using Leaderboard = std::function<void(const std::optional<GetEventLeaderboardResponse>& page)>;
    void GetEventLeaderboard(int64_t eventId, int64_t page, int64_t pageSize, Leaderboard completed);

    // May be called all the time: asks at most every 10 seconds.
    void UpdateEventLeaderboardRank();

    bool ShouldAutoRefresh() const override { return !IsReady(); }
    void Abort() override;

private:
    std::string GetUrlPath() const override { return "fetch"; }
    void OnDocument() override;
    bool CanAct() const;
    // `succeeded` runs after a good answer.
    template <class Answer, class Body>
    void Act(const std::string& path, const Body& body, std::function<void(const Answer& answer)> succeeded,
             std::function<void()> failed);
    template <class Body>
    void ActAndRefresh(const std::string& path, const Body& body, std::vector<ServiceEnum> changed,
                       Completion completed);
    static void RefreshInTurn(std::vector<ServiceEnum> services, std::function<void()> done);

    ServiceAction _activeRequest;
    ServiceAction _activeRankUpdateRequest;

    static constexpr double RANK_REFRESH_TIME = 10;
    double _lastUpdateRankTime = -RANK_REFRESH_TIME;
};
