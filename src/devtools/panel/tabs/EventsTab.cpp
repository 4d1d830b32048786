/*
 * Shows the current event in a scrolled box under a row of view buttons. Each draw takes the
 * description from the events service, stops with a label if there is no event, and otherwise
 * hands it to the one view that is selected. The first view belongs to the landing page object,
 * which keeps state between draws; the other four are free functions that only read the event and
 * turn its fields into rows.
 */
#include "devtools/panel/tabs/EventsTab.h"

namespace PanelTabs {

namespace {

// Values such as joined strings or countdowns may be temporaries built for the call. They live
// until the full expression ends, which is after the rows are drawn, so the list must not be
// stored.
void DrawNameRows(std::initializer_list<std::pair<const char*, FormatArgument>> rows) {
    for (const auto& [name, value] : rows)
        NameRow(name, value);
}

// The four countdowns are method calls, evaluated at each draw, while the other rows show fields
// as they stand.
void DrawBasics(const EventDescriptionStruct& event) {
    DrawNameRows({
        {"Event Id: ", event.eventId},
        {"Event Key: ", event.eventKey},
        {"Image Key: ", event.imageKey},
        {"Status: ", event.status},
        {"IsSolo: ", event.isSolo},
        {"IsRegistered: ", event.isRegistered},
        {"ReadyToFinalize: ", event.readyToFinalize},
        {"CanChangeDeckNow: ", event.canChangeDeckNow},
        {"Allegiance Deck Mode: ", event.allegianceDeckMode},
        {"MaxManaCost: ", event.maxManaCost},
        {"Scenario Type Hash: ", event.scenarioTypeHash},
        {"Allow Deck Changes: ", event.allowDeckChanges},
        {"Seconds Until Registration Start: ", event.SecondsUntilRegistrationStart()},
        {"Seconds Until Registration End: ", event.SecondsUntilRegistrationEnd()},
        {"Seconds Until Start Time: ", event.SecondsUntilStart()},
        {"Seconds Until End Time: ", event.SecondsUntilEnd()},
        {"Requires Qualification: ", event.requiresQualification},
        {"Cost Per Entry (Tickets): ", event.costPerEntryTickets},
        {"Cost Per Entry (Gold): ", event.costPerEntryGold},
        {"Cost Per Run (Tickets): ", event.costPerRunTickets},
        {"Cost Per Run (Gold): ", event.costPerRunGold},
        {"Max Allowed Runs: ", event.maxAllowedRuns},
        {"Max Games: ", event.maxGames},
        {"Max Wins: ", event.maxWins},
        {"Max Losses: ", event.maxLosses},
        {"Min Runs for Ranking: ", event.minRunsForRanking},
        {"Min Games for Ranking: ", event.minGamesForRanking},
        {"Max Runs for Ranking: ", event.maxRunsForRanking},
        {"Max Games for Ranking: ", event.maxGamesForRanking},
    });
}

void DrawTexts(const EventDescriptionStruct& event) {
    for (const auto& text : event.languages) {
        DrawNameRows({{"Language Code: ", text.languageCode},
                      {"Title: ", text.title},
                      {"Short Description: ", text.shortDescription},
                      {"Long Description: ", text.longDescription}});
    }
}

void DrawDeckSelection(const EventDescriptionStruct& event) {
    NameRow("Deck Selection Type: ", event.deckSelectionType);
    // With explicit decks the view ends after their hashes; the limits on deck building below are
    // listed for the other selection types only.
    if (event.IsExplicitDeckSelectionType()) {
        Gui::Label("Explicit Decks");
        for (int32_t hash : event.explicitDecks)
            Line("{0}", hash);
        return;
    }
    DrawNameRows({
        {"Max Card Type Copies Allowed: ", event.maxCardTypeCopiesAllowed},
        {"Min Deck Size Override", event.minDeckSizeOverride},
        {"Min Deck Size Tri Override", event.minDeckSizeTriOverride},
        {"Allow Unowned Cards: ", event.allowUnownedCards},
        {"Disallowed Attributes: ", Joined(event.deckRulesDisallowedAttributes)},
        {"Allowed Collections: ", Joined(event.deckRulesAllowedCollections)},
        {"Allowed Rarities: ", Joined(event.deckRulesAllowedRarities)},
        {"Card Whitelist: ", Joined(event.deckRulesCardTypeWhitelists)},
        {"Card Blacklist: ", Joined(event.deckRulesCardTypeBlacklists)},
    });
}

void DrawGUIRewardEntry(const EventDescriptionStruct::RewardTableEntry& entry) {
    Gui::Label("*********");
    DrawNameRows({{"Ranks Cutoff: ", entry.cutoff},
                  {"Num Gold: ", entry.numGold},
                  {"Num Gems: ", entry.numGems},
                  {"Num Tickets: ", entry.numTickets},
                  {"Bundle Type Hash: ", entry.bundleTypeHash}});
    Gui::Column box(Boxed);
    // Each content entry is one row of fixed-width cells, so that the columns line up from entry
    // to entry without headings.
    for (const ContentEntry& content : entry.rewardContents) {
        Gui::Row row;
        Gui::Space(20);
        Cell(50, "{0}", content.Count);
        Cell(200, "{0}", content.ContentType);
        Cell(100, "{0}", content.ContentTypeModifier);
        Cell(100, "{0}", content.CardTypeHash);
        Cell(100, "{0}", content.GenericInventoryCategory);
        Cell(200, "{0}", content.GenericInventoryItemKey);
    }
}

}  // namespace

void DrawRewardTables(const EventDescriptionStruct& event) {
    // Pointers spare a copy of both tables, which a list of the tables themselves would make.
    for (const auto* table : {&event.rewardTableWins, &event.rewardTableRanks}) {
        for (const auto& entry : *table)
            DrawGUIRewardEntry(entry);
    }
}

void EventsTab::DrawGUIEvents() {
    Services().Events->UpdateEventLeaderboardRank();
    Gui::Space(20);
    RefreshButton("Refresh Events", Services().Events, 0);
    // Holding the pointer for the whole draw keeps this description alive even if a button in a
    // view makes the service replace it.
    Ptr<EventDescriptionStruct> event = Services().Events->EventDescription();
    // An id of 0 counts as no event, just like a null pointer.
    if (!event || event->eventId == 0)
        return Gui::Label("Not Active Event");

    _selectedEventsTab = Gui::SelectionGrid(_selectedEventsTab,
                                            {"Client-Style", "Basics", "Text", "Deck Selection", "Reward Tables"}, 6);
    // Must stay in the order of the labels above, less the first: choice 3, Deck Selection, takes
    // entry 2. A label without an entry here would read past the end of the array.
    constexpr void (*ViewsAfterTheFirst[])(const EventDescriptionStruct&) = {&DrawBasics, &DrawTexts,
                                                                             &DrawDeckSelection, &DrawRewardTables};
    Gui::Scroll scroll(_eventsScrollPos);
    Gui::Column box(Boxed);
    if (_selectedEventsTab == 0)
        _landingPage.DrawGUIEvents_Landing(*event);
    else
        ViewsAfterTheFirst[_selectedEventsTab - 1](*event);
}

}  // namespace PanelTabs
