/*
 * Shows the state of matchmaking and a form that requests, cancels or rejoins a match. The form's
 * dropdowns are made once, as soon as an inventory is there, and kept until they are cleared; the
 * request is put together from them and the text fields. The chosen deck is held as an index,
 * which is turned into a deck id only when the request is sent.
 */
#include "devtools/panel/tabs/MatchingTab.h"

#include "base/MurmurHash3.h"
#include "base/Text.h"
#include "services/features/collection/Inventory.h"

namespace PanelTabs {

// The empty label is 200 wide, like the Region caption, so the button begins where the values do.
static bool IndentedButton(bool isEnabled, std::string_view text) {
    Gui::Row row;
    Gui::Label("", Wide(200));
    return ButtonIf(isEnabled, text, 300);
}

int32_t MatchingTab::Seed() const {
    // " +12 " is read as 12. A plus before a minus is left in place, so that +-5 is not turned
    // into -5.
    std::string_view number = Text::Trim(_seed);
    if (number.starts_with('+') && !number.starts_with("+-"))
        number.remove_prefix(1);
    return Text::ToInt(number).value_or(0);
}

void MatchingTab::DrawGUIMatching() {
    const Matching& matching = *Services().Matching;
    // Shows only the beginning of the id, because whoever knows it can take the player's seat.
    constexpr size_t ShownOfId = 8;
    Line("Current Match Request ID: {0}", Text::First(matching.CurrentMatchRequestId(), ShownOfId));
    Line("Current MatchReady: {0}", matching.CurrentMatchReady() ? "MatchReady" : "none");
    Line("Current Estimated Wait Seconds: {0}", matching.EstimatedWaitSeconds());
    Line("Current Match Pool: {0}", matching.CurrentMatchPool());

    if (const auto& inventory = Services().Inventory->InventoryDescription(); inventory && !_choices) {
        // Labels must follow the order of the inventory's decks, because the dropdown's index is
        // later used on that vector.
        std::vector<std::string> decks;
        for (const auto& deck : inventory->decks)
            decks.push_back(Format("{0} (ID: {1})", deck->DisplayName(), deck->id));
        // Only the deck dropdown is given; the rest take their default initializers. With -1 no
        // deck is chosen yet, which keeps Request Match disabled.
        _choices = Choices{{decks, -1, "Selected Deck:", 200, 300}};
    }
    if (_choices)
        DrawForm();
}

void MatchingTab::DrawForm() {
    _choices->Deck.DoGUI();
    _choices->Type.DoGUI();
    _choices->Mode.DoGUI();
    _choices->Difficulty.DoGUI();
    TextRow("Scenario:", _scenarioName);
    TextRow("ChapterEvent:", _chapterEventName);
    _choices->Intro.DoGUI();
    {
        Gui::Row row;
        // Shown to the tester as it stands: the region cannot be chosen.
        Cell(200, "Region:");
        Cell(200, "TODO");
    }
    TextRow("Seed:", _seed);
    if (IndentedButton(ValidateMatching(), "Request Match"))
        StartMatching();
    if (IndentedButton(true, "Cancel Match"))
        Services().Matching->MatchRequestCancel();
    if (IndentedButton(true, "Rejoin Match"))
        Services().Matching->AttemptRejoin(Ignored);
}

void MatchingTab::StartMatching() const {
    const auto& inventory = Services().Inventory->InventoryDescription();
    auto deck = static_cast<size_t>(_choices->Deck.Selected());
    // An index of -1 becomes a huge size_t, so one comparison catches both no choice and an index
    // past the end, as when 3 decks remain and index 3 is chosen.
    if (!inventory || deck >= inventory->decks.size())
        return;
    Services().Matching->MatchRequestAdd({.deckId = inventory->decks[deck]->id,
                                          .matchType = _choices->Type.Selected(),
                                          .matchMode = _choices->Mode.Selected(),
                                          .aiDifficulty = _choices->Difficulty.Selected(),
                                          .campaignData = {.chapterEventId = MurmurHash3::Hash(_chapterEventName),
                                                           .scenarioName = _scenarioName,
                                                           .introChoice = _choices->Intro.Selected()},
                                          .matchSeed = Seed()},
                                         Ignored);
}

}  // namespace PanelTabs
