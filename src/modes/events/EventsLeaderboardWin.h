#pragma once

#include <optional>

#include "base/Enum.h"
#include "engine/Answer.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "services/features/matches/Events.h"

class UiTable;

// Who is ahead in the event, page by page. It asks the backend only while it is shown.
class EventsLeaderboardWin : public Component {
    DESCRIBED(EventsLeaderboardWin, Component)

public:
    // Raised when the board shows another rank of the player than the event does.
    Event<> OnRefreshRequest;

    void SetData(const Ptr<EventDescriptionStruct>& event);

private:
    // In the order of the menu. The choice only turns to a page.
    NESTED_ENUM(RankFilter, int32_t, TopRanking, MyRanking);

    void Created() override;
    void Enabled() override;
    Routine KeepFresh();
    void HandleOnFilter(int filter);
    void TurnPage(int step);
    void ShowPage(int64_t page);
    Routine Fetch();
    void UpdateUi();
    void SetTableData();
    bool IsOwn(const GetEventLeaderboardResponse::Entry& entry) const;
    // Lets the rows appear from top to bottom, as if written with chalk.
    void WriteRows() const;

    Ref<Dropdown> _filterDropdown;
    Ref<UiTable> _table;
    Ref<Button> _prevPageBtn;
    Ref<Button> _nextPageBtn;
    Ref<Label> _pageText;
    Colour _rowColour;
    Colour _ownRowColour;
    Colour _textColour;
    // The colour of the three best ranks.
    Colour _topColour;

    Ptr<EventDescriptionStruct> _eventDesc;
    int64_t _leaderboardPage = 0;
    int64_t _writtenPage = -1;
    std::optional<GetEventLeaderboardResponse> _leaderboardResult;
    RoutineHandle _fetching;
    // What the backend was asked for last. The answer may come after the page has been left.
    std::optional<Answer<std::optional<GetEventLeaderboardResponse>>> _fetched;
};
