/*
 * Draws the page of one event, from a short summary to a landing page with six views and a button
 * for whatever the player can do next. Two pieces of state steer it: whether the landing page is
 * open, and which view is shown, where a negative number means the menu. Each view returns false
 * to go back, and the menu returns false to close the page. Calls to the event service mostly
 * ignore their answers, and the page follows the event description it is handed on each pass. The
 * leaderboard is the exception: it is fetched by the page itself, held, and tried again after a
 * failure.
 */
#include "devtools/panel/tabs/EventLandingPage.h"

#include <algorithm>

#include "base/Text.h"
#include "devtools/panel/tabs/EventsTab.h"
#include "engine/GameTime.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/Profile.h"

namespace PanelTabs {

namespace {

using Words = EventDescriptionStruct::LanguageText;
constexpr auto Tickets = Events::PurchaseType::Tickets;
constexpr int64_t LeaderboardPageSize = 10;
constexpr double SecondsBetweenTries = 5;

// The member pointer picks which text goes under the title, so the summary and the landing page
// share one search. The language is matched by its name without regard to case.
void DrawWords(const EventDescriptionStruct& event, std::string Words::* description) {
    std::string language = ToString(Services().CurrentLanguage());
    auto words = std::ranges::find_if(
        event.languages, [&](const Words& words) { return Text::EqualIgnoringCase(words.languageCode, language); });
    if (words == event.languages.end())
        return Gui::Label("Text not found for language");
    Gui::Label(words->title);
    Gui::Label(*words.*description);
}

void DrawTotals(const EventDescriptionStruct& event) {
    Line("Total Wins: {0}", event.totalWins);
    Line("Total Losses: {0}", event.totalLosses);
    Line("Total Runs: {0}", event.totalRuns);
}

// True only in the pass of a press. With less than one second left registration counts as closed
// and no button is drawn. Otherwise it can be pressed once the profile is ready and the tickets
// suffice: 3 tickets are enough for a price of 3.
bool OfferForTickets(const EventDescriptionStruct& event, std::string_view offer, int32_t price) {
    if (event.SecondsUntilRegistrationEnd() < 1) {
        Gui::Label("Registration is Closed");
        return false;
    }
    const Profile& profile = *Services().Profile;
    return ButtonIf(profile.IsReady() && profile.ProfileDescription().tickets >= price, Format(offer, price));
}

bool StaysOpen() {
    return !Gui::Button("Close");
}

}  // namespace

void EventLandingPage::DrawGUIEvents_Landing(const EventDescriptionStruct& event) {
    Gui::Space(10);
    DrawGUIEvents_Landing_Summary(event);
}

void EventLandingPage::DrawGUIEvents_Landing_Summary(const EventDescriptionStruct& event) {
    // The landing page takes the place of the summary. When it returns false, the summary is back
    // on the next pass.
    if (_landingPageActive) {
        _landingPageActive = DrawGUIEvents_Landing_Main(event);
        return;
    }
    DrawWords(event, &Words::shortDescription);
    if (event.isRegistered) {
        DrawTotals(event);
        Line("Has Incomplete Run: {0}", event.hasIncompleteRun);
    } else {
        Gui::Label("Not yet registered!");
    }
    // Takes effect on the next pass, as the test for it stands above.
    _landingPageActive = Gui::Button("Landing Page");
}

bool EventLandingPage::DrawGUIEvents_Landing_Main(const EventDescriptionStruct& event) {
    // The order must be that of the labels in the selection grid below, because the chosen
    // position is used as the index here: position 2 is "Leaderboard" in both.
    constexpr bool (EventLandingPage::* Views[])(const EventDescriptionStruct&) = {
        &EventLandingPage::DrawGUIEvents_Landing_Deck,
        &EventLandingPage::DrawGUIEvents_Landing_RewardTables,
        &EventLandingPage::DrawGUIEvents_Landing_Leaderboard,
        &EventLandingPage::DrawGUIEvents_Landing_RunDetails,
        &EventLandingPage::DrawGUIEvents_Landing_Stats,
        &EventLandingPage::DrawGUIEvents_Landing_UnprotectedCalls};
    if (_currentLandingPageMode >= 0) {
        // Closing a view only leads back to the menu. The true below keeps the landing page itself
        // open.
        if (!(this->*Views[_currentLandingPageMode])(event))
            _currentLandingPageMode = -1;
        return true;
    }
    {
        Gui::Column status;
        DrawWords(event, &Words::longDescription);
        // Before the first run these lines are left out.
        if (event.totalRuns > 0) {
            DrawTotals(event);
            Line("Total Completed Runs: {0}", event.totalCompletedRuns);
            Line("Ranking After Last Run: {0}", event.ranking);
            Line("Has Incomplete Run: {0}", event.hasIncompleteRun);
        }
        DrawNextStep(event);
    }
    // Passing -1 leaves no entry marked, and -1 comes back until one is pressed, which keeps the
    // menu in place. A press is followed up on the next pass.
    _currentLandingPageMode = Gui::SelectionGrid(
        -1, {"Deck", "Rewards Tables", "Leaderboard", "Run Details", "Stats", "Unprotected Calls"}, 1, Wide(200));
    return StaysOpen();
}

void EventLandingPage::DrawNextStep(const EventDescriptionStruct& event) {
    Events& events = *Services().Events;
    // The first condition that holds decides, so the order matters. Finalizing comes before all
    // dates, because it must stay possible after the event has ended. From there the steps follow
    // the player's way: wait for registration, enter, buy a run, wait for the start, play. A
    // registered player with an open run after the end, and nothing to finalize, gets no line at
    // all.
    if (event.readyToFinalizeRun) {
        if (Gui::Button("Finalize Run"))
            events.FinalizeEventRun(event.eventId, Ignored);
    } else if (event.readyToFinalize) {
        if (Gui::Button("Finalize Event"))
            events.FinalizeEvent(event.eventId, Ignored);
    } else if (event.SecondsUntilRegistrationStart() > 0) {
        Line("Registration starts in {0} seconds!", event.SecondsUntilRegistrationStart());
    } else if (!event.isRegistered) {
        if (OfferForTickets(event, "Entry the Event for {0} ticket(s)!", event.costPerEntryTickets))
            events.PurchaseEvent(event.eventId, Tickets, Ignored);
    } else if (!event.hasIncompleteRun) {
        // A limit of 0 means none. With a limit of 3, the third run is the last, and the label
        // replaces the offer.
        if (event.maxAllowedRuns > 0 && event.totalRuns >= event.maxAllowedRuns)
            Gui::Label("Maximum Runs Reached");
        else if (OfferForTickets(event, "Purchase an Event Run for {0} ticket(s)!", event.costPerRunTickets))
            events.PurchaseEventRun(event.eventId, Tickets, Ignored);
    } else if (event.SecondsUntilStart() > 0) {
        Line("Event starts in {0} seconds!", event.SecondsUntilStart());
    } else if (event.SecondsUntilEnd() > 0) {
        Line("Event ends in {0} seconds!", event.SecondsUntilEnd());
        DrawMatchRow(event);
    }
}

void EventLandingPage::DrawMatchRow(const EventDescriptionStruct& event) {
    Matching& matching = *Services().Matching;
    // A request is pending exactly when the service holds an id for it.
    bool hasRequest = !matching.CurrentMatchRequestId().empty();
    Gui::Row row;
    // Needs a valid deck and no request, neither a pending one nor one still being sent. The flag
    // covers the time between the press and the answer, when there may be no id yet; without it a
    // second press could send a second request.
    if (ButtonIf(event.HasValidDeckSelection() && !_callingMatching && !hasRequest, "Start Match")) {
        _callingMatching = true;
        matching.MatchRequestAdd({.eventId = event.eventId,
                                  .matchType = event.isSolo ? MatchType::Solo : MatchType::Multi,
                                  .matchMode = MatchMode::EventBattle,
                                  .matchSeed = _panel.MatchSeed()},
                                 Answered([this](auto&&) { _callingMatching = false; }));
    }
    // Not offered while the add is still unanswered, so a cancel can't overtake it from here.
    if (ButtonIf(!_callingMatching && hasRequest, "Cancel Match Request"))
        matching.MatchRequestCancel();
    Line("Deck Valid: {0}", event.HasValidDeckSelection());
}

// --- Its views ---

bool EventLandingPage::DrawGUIEvents_Landing_Deck(const EventDescriptionStruct& event) {
    CentredTitle("DeckSelection", Boxed);
    if (event.IsExplicitDeckSelectionType()) {
        DrawExplicitDecks(event);
    } else if (event.deckSelectionType != "built") {
        // Only the explicit and the "built" kinds have a way to choose a deck; another kind is
        // just named, and the view can still be closed.
        Line("Unknown Deck Selection Type: {0}", event.deckSelectionType);
    } else if (event.builtDeckId == 0) {
        Gui::Label("built deck type but no buildDeckId");
        return false;
    } else {
        Gui::Column editor;
        _panel.DrawEditDeck(event.builtDeckId);
    }
    return StaysOpen();
}

void EventLandingPage::DrawExplicitDecks(const EventDescriptionStruct& event) {
    Gui::Label(
        "Test Panel does not have natural access to the deck names. Real client should. These are deck_type_hash "
        "values");
    Gui::Label(
        "Real client should also show the cards on deck selection so players can check out the deck before selecting "
        "it.");
    std::vector<std::string> decks;
    // One label for each deck in the same order, so that a position in the grid is also a position
    // in explicitDecks.
    for (int32_t hash : event.explicitDecks)
        decks.push_back(Format("{0} {1}", hash, hash == event.explicitDeckTypeHashSelected ? "(selected)" : ""));
    // The highlight is local and changes nothing in the event. The mark "(selected)" shows what
    // the event itself holds, and moves only once the event reports the new choice.
    _highlightedDeckIndex = Gui::SelectionGrid(_highlightedDeckIndex, decks, 1, Wide(200));
    Gui::Space(10);
    // As an unsigned number, -1 becomes huge, so the single comparison below rejects both no
    // highlight and a position beyond the end, such as one left over from an event with more
    // decks.
    auto deck = static_cast<size_t>(_highlightedDeckIndex);
    if (ButtonIf(deck < decks.size(), "Set Deck Selection"))
        Services().Events->SelectExplicitDeck(event.eventId, event.explicitDecks[deck], Ignored);
}

bool EventLandingPage::DrawGUIEvents_Landing_RewardTables(const EventDescriptionStruct& event) {
    CentredTitle("RewardTables", Boxed);
    DrawRewardTables(event);
    return StaysOpen();
}

bool EventLandingPage::DrawGUIEvents_Landing_Leaderboard(const EventDescriptionStruct& event) {
    // A page counts only if it belongs to this event. Another event's page leads to a fetch, as a
    // missing one does.
    bool hasPage = _leaderboardResult && _leaderboardResult->eventId == event.eventId;
    // This runs on each pass, so the waiting time is what keeps a failing fetch from being
    // repeated at once.
    if (!hasPage && GameTime::RealSinceStart() >= _nextLeaderboardTry)
        RefreshLeaderboard(event.eventId);
    CentredTitle("Leaderboard", Boxed, 400);
    {
        Gui::Row columns;
        if (_leaderboardResult)
            DrawLeaderboardPage(*_leaderboardResult);
    }
    // A copy with a fallback, so the buttons below have values to read even without a result, and
    // keep the same ones if a new answer replaces it. Without a result none of them can be
    // pressed.
    const GetEventLeaderboardResponse held = _leaderboardResult.value_or(GetEventLeaderboardResponse());
    auto turnTo = [&](bool isPossible, const char* text, int64_t page) {
        if (!ButtonIf(isPossible && _leaderboardResult && !_leaderboardFetchInFlight, text))
            return;
        // The page must be set before the refresh, which sends the field and takes no page of its
        // own.
        _leaderboardPage = page;
        RefreshLeaderboard(event.eventId);
    };
    turnTo(_leaderboardPage > 0, "Prev Page", _leaderboardPage - 1);
    // Pages count from 0, so this one also leads to the empty page after the last.
    turnTo(_leaderboardPage < held.totalPages, "Next Page", _leaderboardPage + 1);
    // A negative user page means there is none to jump to.
    turnTo(held.userPage >= 0, "Jump to User Page", held.userPage);
    Gui::Space(10);
    return StaysOpen();
}

void EventLandingPage::DrawLeaderboardPage(const GetEventLeaderboardResponse& page) const {
    {
        Gui::Column column(Wide(300));
        Line("eventId: {0}", page.eventId);
        Line("totalPages: {0}", page.totalPages);
        Line("page: {0}", _leaderboardPage);
        Line("pageSize: {0}", LeaderboardPageSize);
        Line("userPage: {0}", page.userPage);
    }
    Gui::Column column;
    // Starts at -1 so that the first row, with an ordinary rank, differs from it and prints its
    // number.
    int64_t rankBefore = -1;
    for (const auto& entry : page.list) {
        Gui::Row row;
        // The exchange stores this rank and gives back the one before. Equal ranks in a row print
        // only once: 1, 2, 2, 4 becomes "1.", "2.", an empty cell and "4.". The cell is still
        // drawn, which keeps the names aligned.
        Cell(100, std::exchange(rankBefore, entry.rank) == entry.rank ? "" : "{0}.", entry.rank);
        Gui::Label(entry.nickname, Wide(300));
        Cell(100, "{0}-{1} ({2} completed runs)", entry.wins, entry.losses, entry.runs);
    }
}

void EventLandingPage::RefreshLeaderboard(int64_t eventId) {
    // Sets the flag and tells whether it was already set, so at most one fetch is under way and a
    // call during it does nothing.
    if (std::exchange(_leaderboardFetchInFlight, true))
        return;
    // The event id is captured by value, because the answer comes after this call has returned and
    // must be compared with what was asked for then.
    auto take = [this, eventId](const auto& page) {
        _leaderboardFetchInFlight = false;
        // A failed answer also replaces the held page, leaving none, which is what makes the view
        // ask again.
        _leaderboardResult = page;
        // A failure at 100 seconds allows the next try at 105. An answer for another event waits
        // as well, since the view would not accept it and would otherwise ask again on the next
        // pass.
        if (!page || page->eventId != eventId)
            _nextLeaderboardTry = GameTime::RealSinceStart() + SecondsBetweenTries;
    };
    Services().Events->GetEventLeaderboard(eventId, _leaderboardPage, LeaderboardPageSize, Answered(take));
}

bool EventLandingPage::DrawGUIEvents_Landing_RunDetails(const EventDescriptionStruct& event) {
    CentredTitle("RunDetails");
    for (const EventDescriptionStruct::UserRun& run : event.runs) {
        NameRow("Run Index:     ", run.runIndex);
        NameRow("    Wins: ", run.wins);
        NameRow("    Losses: ", run.losses);
        // Completion is read from the time: 0 means the run is still open.
        NameRow("    Is Completed: ", run.completedTime > 0);
        NameRow("    Ready To Finalize: ", run.readyToFinalize);
        // Each run has its own button, but the call names only the event, as in DrawNextStep.
        if (ButtonIf(run.readyToFinalize, "Finalize Run"))
            Services().Events->FinalizeEventRun(event.eventId, Ignored);
    }
    return StaysOpen();
}

// There is nothing to show yet.
bool EventLandingPage::DrawGUIEvents_Landing_Stats(const EventDescriptionStruct&) {
    // The button is needed even on an empty view, since a view stays until it returns false.
    return StaysOpen();
}

bool EventLandingPage::DrawGUIEvents_Landing_UnprotectedCalls(const EventDescriptionStruct& event) {
    CentredTitle("UnprotectedCalls", Boxed);
    Gui::Label("These calls ignore client protections.");
    Gui::Label("They are so we can make sure the backend services protect properly.");
    // Goes straight to the service, without the tests for registration, profile and tickets that
    // OfferForTickets makes.
    if (Gui::Button("Purchase Event"))
        Services().Events->PurchaseEvent(event.eventId, Tickets, Ignored);
    constexpr int32_t NoDeck = 323;
    // Sends a fixed number that isn't looked up in the event's explicit decks, whereas
    // DrawExplicitDecks can only send one of those.
    if (Gui::Button("Select Invalid Explicit Deck"))
        Services().Events->SelectExplicitDeck(event.eventId, NoDeck, Ignored);
    return StaysOpen();
}

}  // namespace PanelTabs
