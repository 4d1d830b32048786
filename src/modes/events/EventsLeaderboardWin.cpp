#include "modes/events/EventsLeaderboardWin.h"

#include "base/Format.h"
#include "engine/Answer.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "ui/controls/UiTable.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/localisation/LocalizationManager.h"

using Entry = GetEventLeaderboardResponse::Entry;

static bool IsOwn(const Entry& entry) {
    return entry.nickname == ServicesManager::Instance()->Profile->ProfileDescription().nickname;
}

DESCRIBE(EventsLeaderboardWin) {
    FIELD(_filterDropdown);
    FIELD(_table);
    FIELD(_prevPageBtn);
    FIELD(_nextPageBtn);
    FIELD(_pageText);
    FIELD(_rowColour);
    FIELD(_ownRowColour);
}

void EventsLeaderboardWin::Created() {
    _filterDropdown->ClearOptions();
    _filterDropdown->AddOptions(std::vector{Localized("events.leaderboardWin.filterTopRanking"),
                                            Localized("events.leaderboardWin.filterMyRanking")});
    _filterDropdown->RefreshShownValue();
    _filterDropdown->OnValueChanged.Add(this, &EventsLeaderboardWin::HandleOnFilter);
    _prevPageBtn->OnClick.Add(this, [this] { ShowPage(_leaderboardPage - 1); });
    _nextPageBtn->OnClick.Add(this, [this] { ShowPage(_leaderboardPage + 1); });
}

void EventsLeaderboardWin::Enabled() {
    UpdateUi();
    StartRoutine(KeepFresh());
}

void EventsLeaderboardWin::SetData(const Ptr<EventDescriptionStruct>& event) {
    const Ptr<EventDescriptionStruct> before = std::exchange(_eventDesc, event);
    if (before && before->eventId == event->eventId)
        return;
    _fetching.Stop();
    _leaderboardResult.reset();
    _table->SetData({}, nullptr);
    ShowPage(0);
}

Routine EventsLeaderboardWin::KeepFresh() {
    constexpr float SecondsBetween = 30;
    for (;; co_await WaitSeconds(SecondsBetween))
        ShowPage(_leaderboardPage);
}

void EventsLeaderboardWin::HandleOnFilter(int filter) {
    if (static_cast<RankFilter>(filter) == RankFilter::TopRanking)
        ShowPage(0);
    else
        ShowPage(_leaderboardResult ? _leaderboardResult->userPage : _leaderboardPage);
}

void EventsLeaderboardWin::ShowPage(int64_t page) {
    if (_fetching.IsRunning())
        return;
    // A player without a rank has page -1.
    _leaderboardPage = std::max<int64_t>(page, 0);
    if (_eventDesc && IsActiveAndEnabled())
        _fetching = StartRoutine(Fetch());
}

Routine EventsLeaderboardWin::Fetch() {
    constexpr int64_t PageSize = 10;
    LoadingScreenRequest loadingScreen("EventsLeaderboardWin", {.HasClearBg = true});
    Answer<std::optional<GetEventLeaderboardResponse>> fetched;
    ServicesManager::Instance()->Events->GetEventLeaderboard(_eventDesc->eventId, _leaderboardPage, PageSize, fetched);
    co_await fetched;
    _leaderboardResult = fetched.Value();
    UpdateUi();
    if (!_leaderboardResult)
        co_return;
    SetTableData();
    auto own = std::ranges::find_if(_leaderboardResult->list, IsOwn);
    if (own != _leaderboardResult->list.end() && own->rank != _eventDesc->ranking)
        OnRefreshRequest();
}

void EventsLeaderboardWin::UpdateUi() {
    _prevPageBtn->SetInteractable(_leaderboardPage > 0);
    // `totalPages` is the index of the last one.
    _nextPageBtn->SetInteractable(_leaderboardResult && _leaderboardPage < _leaderboardResult->totalPages);
    _pageText->SetText(
        _leaderboardResult ? Format("{0} / {1}", _leaderboardPage + 1, _leaderboardResult->totalPages + 1) : "");
}

void EventsLeaderboardWin::SetTableData() {
    std::vector<std::vector<UiTable::FillCell>> rows;
    for (const Entry& entry : _leaderboardResult->list) {
        auto write = [colour = IsOwn(entry) ? _ownRowColour : _rowColour](std::string text) {
            return [=](SceneObject& cell, int) {
                Ref<Label> label = cell.GetComponentInChildren<Label>(true);
                label->SetPlain(true);
                label->SetText(text);
                label->SetColour(colour);
            };
        };
        rows.push_back({write(FormatLocalized(Localized("events.rankRewards.rankRowTitle"), entry.rank)),
                        write(entry.nickname), write(std::to_string(entry.wins)), write(std::to_string(entry.losses)),
                        write(std::to_string(entry.runs))});
    }
    _table->SetData(std::move(rows), nullptr);
}
