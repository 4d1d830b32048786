/*
 * Shows an event's leaderboard page by page and keeps it fresh while the window is enabled. The
 * filter, the paging buttons and the timer all meet in ShowPage, which notes the wanted page and
 * starts Fetch unless one is running. Fetch asks the service until the answer belongs to the page
 * still wanted, then sets the buttons and has SetTableData build the rows. The wanted page can
 * therefore be ahead of the stored result for as long as a fetch runs. Nothing is fetched before
 * SetData has given an event.
 */
#include "modes/events/EventsLeaderboardWin.h"

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "config/modes/PlayerNameUtilities.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/GenericInventory.h"
#include "services/features/progress/Profile.h"
#include "ui/controls/UiTable.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/PlayerProfileUtilities.h"

using Entry = GetEventLeaderboardResponse::Entry;

DESCRIBE(EventsLeaderboardWin, _filterDropdown, _table, _prevPageBtn, _nextPageBtn, _pageText, _rowColour,
         _ownRowColour, _textColour, _topColour);

void EventsLeaderboardWin::Created() {
    _filterDropdown->OnValueChanged.Add(this, &EventsLeaderboardWin::HandleOnFilter);
    _prevPageBtn->OnClick.Add(this, [this] { TurnPage(-1); });
    _nextPageBtn->OnClick.Add(this, [this] { TurnPage(1); });
}

void EventsLeaderboardWin::Enabled() {
    // Written anew each time, because the window outlives a change of language.
    _filterDropdown->ClearOptions();
    // HandleOnFilter casts the chosen index to RankFilter, so these options must stay in the order
    // of that enum.
    _filterDropdown->AddOptions(std::vector{Localized("events.leaderboardWin.filterTopRanking"),
                                            Localized("events.leaderboardWin.filterMyRanking")});
    UpdateUi();
    StartRoutine(KeepFresh());
}

// New data for the same event keep the page and the filter; another event id starts again on the
// first page with an empty table. The event must not be null, because its id is compared;
// EventsWin passes it on only when there is one.
void EventsLeaderboardWin::SetData(const Ptr<EventDescriptionStruct>& event) {
    const Ptr<EventDescriptionStruct> before = std::exchange(_eventDesc, event);
    // A running fetch writes the rows at its end and then reads the new event, so ShowPage has
    // nothing to start in that case. Without a result and without a fetch, it asks for the page.
    if (before && before->eventId == event->eventId) {
        // The player's rank may have changed, by which a guest's row is found.
        if (_leaderboardResult && !_fetching.IsRunning())
            SetTableData();
        else
            ShowPage(_leaderboardPage);
        return;
    }
    // The fetch has to stop first, or the answer for the former event would land in the result
    // cleared here. The question itself stays open in _fetched, and the next Fetch waits for it.
    _fetching.Stop();
    _leaderboardResult.reset();
    _table->SetData({}, nullptr);
    _filterDropdown->SetValueSilently(static_cast<int>(RankFilter::TopRanking));
    ShowPage(0);
}

// The wait is the loop's step, so the page is asked for at once and then every 30 seconds. A turn
// that falls into a running fetch starts no second one.
Routine EventsLeaderboardWin::KeepFresh() {
    constexpr float SecondsBetween = 30;
    for (;; co_await WaitSeconds(SecondsBetween))
        ShowPage(_leaderboardPage);
}

// The user's page comes from the last result, so before there is one the choice leaves the page as
// it is. For a player without a rank, userPage is -1 and ShowPage makes it 0.
void EventsLeaderboardWin::HandleOnFilter(int filter) {
    if (static_cast<RankFilter>(filter) == RankFilter::TopRanking)
        ShowPage(0);
    else
        ShowPage(_leaderboardResult ? _leaderboardResult->userPage : _leaderboardPage);
}

// Only from a page that is there: a gamepad also presses what lies behind the loading screen.
void EventsLeaderboardWin::TurnPage(int step) {
    // The upper end is kept by UpdateUi, which disables the next button on the last page; ShowPage
    // keeps the lower one.
    if (!_fetching.IsRunning())
        ShowPage(_leaderboardPage + step);
}

void EventsLeaderboardWin::ShowPage(int64_t page) {
    // A player without a rank has page -1.
    _leaderboardPage = std::max<int64_t>(page, 0);
    // The page is noted above even if no fetch can start: a running one picks it up in its loop,
    // and a hidden window asks for it through KeepFresh when it is enabled again.
    if (_eventDesc && IsActiveAndEnabled() && !_fetching.IsRunning())
        _fetching = StartRoutine(Fetch());
}

Routine EventsLeaderboardWin::Fetch() {
    constexpr int64_t PageSize = 10;
    // Also for mere news: the service would refuse whatever else the player asks for meanwhile, such as to enter.
    LoadingScreenRequest loadingScreen("EventsLeaderboardWin", {.HasClearBg = true});
    // The service refuses this call, too, until it has answered one that was left behind.
    if (_fetched)
        co_await loadingScreen.For(*_fetched);
    // The player may choose another page meanwhile.
    for (int64_t page = -1; page != _leaderboardPage;) {
        // Starting from -1, which ShowPage never stores, the loop asks at least once. If page 0 is
        // asked for and the filter turns to page 4 before the answer, 0 != 4 leads to another
        // pass, and only the answer for page 4 reaches the table.
        page = _leaderboardPage;
        // A fresh Answer for each question. It is a member, not a local, because the service may
        // still write to it after this routine has been stopped.
        _fetched.emplace();
        Services().Events->GetEventLeaderboard(_eventDesc->eventId, page, PageSize, *_fetched);
        co_await loadingScreen.For(*_fetched);
        _leaderboardResult = _fetched->IsGiven() ? _fetched->Value() : std::nullopt;
    }
    // Comes before the check for a result, so that after a failed request the page text empties
    // and the next button is disabled. The rows written earlier stay.
    UpdateUi();
    if (!_leaderboardResult)
        co_return Log::Info("leaderboardResult is null");
    SetTableData();
    // The request travels through EventsWin to EventsState, which fetches the event anew. A
    // guest's row found by its rank has the event's rank by definition, so only a row found by
    // nickname can differ.
    if (auto own = Lists::FindIf(_leaderboardResult->list, [this](const Entry& entry) { return IsOwn(entry); });
        own && own->rank != _eventDesc->ranking)
        OnRefreshRequest();
}

// With totalPages at 4 there are five pages: page 0 reads "1 / 5", and the next button is disabled
// on page 4, which reads "5 / 5".
void EventsLeaderboardWin::UpdateUi() {
    _prevPageBtn->SetInteractable(_leaderboardPage > 0);
    // `totalPages` is the index of the last one.
    _nextPageBtn->SetInteractable(_leaderboardResult && _leaderboardPage < _leaderboardResult->totalPages);
    _pageText->SetText(
        _leaderboardResult ? Format("{0} / {1}", _leaderboardPage + 1, _leaderboardResult->totalPages + 1) : "");
}

// Guests have no name of their own but one that goes with their avatar, so their rank must fit, too.
bool EventsLeaderboardWin::IsOwn(const Entry& entry) const {
    if (entry.nickname == Services().Profile->ProfileDescription().nickname)
        return true;
    // Guests with the same avatar share a name, so the name alone would mark their rows, too.
    return entry.rank == _eventDesc->ranking &&
           entry.nickname ==
               PlayerNameUtilities::FindGuestUsernameLocKey(Services().GenericInventory->GetSelected("avatar"));
}

// Makes a filler that owns its text, because the table gets it only after the loop over the
// entries has ended. The label's format is read, changed and set back, so that its other settings
// stay as they were.
static UiTable::FillCell Write(std::string text, bool isBold) {
    return [=](SceneObject& cell, int) {
        Ref<Label> label = cell.GetComponentInChildren<Label>(Inactive::Include);
        TextFormat format = label->Format();
        format.IsPlain = true;
        format.IsBold = isBold;
        format.Font = isBold ? "Heading" : "Body";
        label->SetFormat(format);
        label->SetText(text);
    };
}

// Needs a result; both callers check for one first.
void EventsLeaderboardWin::SetTableData() {
    Log::Info(Format("FILTER IS {0}. page:{1}/{2}", static_cast<RankFilter>(_filterDropdown->Value()), _leaderboardPage,
                     _leaderboardResult->totalPages));
    std::vector<std::vector<UiTable::FillCell>> rows;
    for (const Entry& entry : _leaderboardResult->list) {
        const bool isOwn = IsOwn(entry), hasMedal = entry.rank <= 3, isBold = isOwn || hasMedal;
        auto writeNumber = Write(Localized("events.rankRewards.rankRowTitle", entry.rank), isBold);
        // The filler of the first column also colours the whole row, through the cell's parent.
        auto writeRank = [=, this](SceneObject& cell, int row) {
            writeNumber(cell, row);
            cell.GetComponentInChildren<Label>(Inactive::Include)->SetColour(hasMedal ? _topColour : _textColour);
            // The rank counts along with the medals: for rank 2, Gold compares with 1 and stays
            // off, Silver compares with 2 and is shown. Each medal is set either way, so none is
            // left over from earlier data.
            for (int64_t rank = 1; const char* medal : {"Gold", "Silver", "Copper"})
                cell.FindChild(medal)->SetActive(entry.rank == rank++);
            cell.Parent()->GetComponent<Image>()->SetColour(isOwn          ? _ownRowColour
                                                            : row % 2 == 0 ? _rowColour
                                                                           : _rowColour.WithAlpha(0));
        };
        rows.push_back(
            {writeRank,
             Write(PlayerProfileUtilities::MatchPlayerNameToDisplayStringTransformation(entry.nickname), isBold),
             // Wins stand out in every row, as the template formats them.
             [text = std::to_string(entry.wins)](SceneObject& cell, int) { cell.GetComponent<Label>()->SetText(text); },
             Write(std::to_string(entry.losses), isBold), Write(std::to_string(entry.runs), isBold)});
    }
    _table->SetData(std::move(rows), nullptr);
    // The rows are animated only when the page differs from the one written last, so the refresh
    // every 30 seconds does not replay the sound and the fade.
    if (std::exchange(_writtenPage, _leaderboardPage) != _leaderboardPage)
        WriteRows();
}

// On a full page of ten rows, the last one starts after 0.27 seconds and is done at 0.39.
void EventsLeaderboardWin::WriteRows() const {
    constexpr float SecondsBetween = 0.03f, SecondsEach = 0.12f;
    AudioPlaybackManager::PlayFxSfxAudio("chalk", 0);
    for (float delay = 0; const Ref<CanvasGroup>& row : _table->Object().GetComponentsInChildren<CanvasGroup>()) {
        // Hidden at once, because otherwise a row could be seen while its delay runs.
        row->SetAlpha(0);
        Tween::Alpha(*row, 1, {.From = 0, .Seconds = SecondsEach, .Delay = delay});
        delay += SecondsBetween;
    }
}
