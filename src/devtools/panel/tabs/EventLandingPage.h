/*
 * Declares the pages for one event: a summary and the sub-pages reached from it. The event is
 * handed in by reference on each draw and not stored here; what lasts between draws is the current
 * mode, the highlighted deck and the state of the leaderboard's fetch.
 */
#pragma once

#include <optional>

#include "devtools/panel/tabs/PanelTab.h"
#include "services/features/matches/Events.h"

namespace PanelTabs {

// The player's side of an event, from the entry to the leaderboard.
class EventLandingPage : PanelTab {
public:
    using PanelTab::PanelTab;

    void DrawGUIEvents_Landing(const EventDescriptionStruct& event);

private:
    // Leads on to the others, which answer false when they were closed.
    void DrawGUIEvents_Landing_Summary(const EventDescriptionStruct& event);
    bool DrawGUIEvents_Landing_Main(const EventDescriptionStruct& event);
    bool DrawGUIEvents_Landing_Deck(const EventDescriptionStruct& event);
    bool DrawGUIEvents_Landing_RewardTables(const EventDescriptionStruct& event);
    bool DrawGUIEvents_Landing_Leaderboard(const EventDescriptionStruct& event);
    bool DrawGUIEvents_Landing_RunDetails(const EventDescriptionStruct& event);
    bool DrawGUIEvents_Landing_Stats(const EventDescriptionStruct& event);
    bool DrawGUIEvents_Landing_UnprotectedCalls(const EventDescriptionStruct& event);

    void DrawNextStep(const EventDescriptionStruct& event);
    void DrawMatchRow(const EventDescriptionStruct& event);
    void DrawExplicitDecks(const EventDescriptionStruct& event);
    void DrawLeaderboardPage(const GetEventLeaderboardResponse& page) const;
    void RefreshLeaderboard(int64_t eventId);

    bool _landingPageActive = false;
    // -1: the landing page itself.
    int _currentLandingPageMode = -1;
    // Starts at -1, which is no index into a list, so no deck is highlighted at first.
    int _highlightedDeckIndex = -1;
    bool _callingMatching = false;

    int64_t _leaderboardPage = 0;
    // Empty until a page of the leaderboard has been stored, so test it before use.
    std::optional<GetEventLeaderboardResponse> _leaderboardResult;
    bool _leaderboardFetchInFlight = false;
    double _nextLeaderboardTry = 0;
};

}  // namespace PanelTabs
