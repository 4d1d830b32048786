#pragma once

#include "menu/State.h"
#include "menu/navigation/MainMenuNavData.h"
#include "services/features/matches/Events.h"

class EventsWin;
class MatchSeekingWin;
class PlayWin;

// The current event: entering it, a deck for it, its matches and its rewards. The backend decides all; after each step
// the event is fetched anew.
class EventsState : public State {
    DESCRIBED(EventsState, State)

public:
    // Entered with this sub-state, the event is there without fading in.
    static constexpr const char* AfterMatchSubState = "AfterMatch";

    // The pages, in the order of their tabs.
    NESTED_ENUM(SubMode, int32_t, OVERVIEW, WIN_REWARDS, RANK_REWARDS, LEADERBOARD, NUM_MODES);
    // The overview for all other places of the menus.
    static SubMode GetSubModeFromNavId(MainMenuNavData::Id navId);
    // As the backend has told it: without an id while no event is on. None before that.
    static Ptr<EventDescriptionStruct> GetEventInstanceData();

    Routine StartExiting(std::string newState) override;

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void EachFrame() override;
    void ShowAfterPurchasePicker() override;

    void ShowEventsWin();
    void RefreshEvents();
    Routine Refresh();
    void ShowNews();
    // Does nothing while another action is under way.
    void Begin(Routine action);

    void HandleOnPurchaseEvent();
    Routine Enter(Events::PurchaseType type);
    Routine Finalize(bool isWholeEvent);
    void HandleSelectDeckEvent();
    void HandleCreateDeckEvent();
    void HandleOnPlayEvent();
    Routine MatchSeekEventCheck(int64_t eventId);

    Ref<EventsWin> _eventsWin;
    Ref<MatchSeekingWin> _matchSeekingWin;

    Ref<PlayWin> _playWin;
    RoutineHandle _refreshing;
    RoutineHandle _action;
    RoutineHandle _seekCheck;
    bool _isTicketPurchaseSuccess = false;
};
