/*
 * Draws an editor for one deck, with its facts, its cards and the cards that can be added. Changes
 * go to the inventory service at once, and the deck is fetched again by id on each pass, so the
 * view keeps no copy of it. Commit and Cancel don't close the deck themselves: they set a shared
 * flag that the next DrawEditDeck call takes up, closing the deck and returning false. The caller
 * must stop drawing on that false.
 */
#include "devtools/panel/tabs/DeckEditView.h"

namespace PanelTabs {

static void DrawStats(const InventoryDeck& deck) {
    Line("Magica Histogram: {0}", FormatEach("{0}  ", deck.magicaHistogram));
    Gui::Row columns(Boxed);
    {
        Gui::Column column;
        Line("Card Count: {0}", deck.TotalCardsOwned());
        Line("Tri-color Count: {0}", deck.triColorCount);
        Gui::Label("*** Valid Colors ***");
        for (ColorSubType colour : deck.GetValidColorSubTypes())
            Gui::Label(ToString(colour));
    }
    {
        Gui::Column column;
        // Colours without cards are left out here, while the third column lists its types even at
        // zero.
        for (ColorSubType colour : MembersOf<ColorSubType>()) {
            if (int32_t count = deck.GetColorCount(colour))
                Columns(Format("{0,20}: {1}", colour, count));
        }
    }
    Gui::Column column;
    // The enum value is the index, so the histogram needs an entry for each member of the enum.
    for (auto type : MembersOf<ClientCardData::TrackedSubType>())
        Columns(Format("{0,20}: {1}", type, deck.trackedSubTypeHistogram[static_cast<size_t>(type)]));
}

bool DeckEditView::DrawEditDeck(int64_t deckId) {
    // Reads the flag and clears it in one step, so the end is reported once and a later edit
    // starts fresh. Closing here, before anything is drawn, keeps the deck in place for the rest
    // of the pass in which a button was pressed.
    if (std::exchange(_doneEditing, false)) {
        Services().Inventory->CloseDeck();
        return false;
    }
    // A missing inventory counts as still editing, unlike a missing deck below, which ends it.
    const auto& inventory = Services().Inventory->InventoryDescription();
    if (!inventory)
        return true;
    Ptr<InventoryDeck> deck = inventory->FindDeck(deckId);
    if (!deck) {
        Gui::Label("deck not found for deckId");
        return false;
    }
    {
        Gui::Row top;
        DrawFacts(*deck);
        DrawEnds(deck);
    }
    Gui::Row bottom({.MinHeight = 300});
    DrawDeckCards(*deck);
    DrawAvailableCards(deckId);
    return true;
}

void DeckEditView::DrawFacts(InventoryDeck& deck) {
    // Pads short names to seven characters, so "Valid" and "Dirty" line up; longer ones such as
    // "RenameFromUser" are not cut.
    auto fact = [](const char* name, bool isSo) { Columns(Format("{0,-7}: {1}", name, isSo)); };
    Gui::Column box(Boxed);
    // Only a deck outside events can be renamed or exported.
    if (deck.eventId == 0) {
        {
            Gui::Row row;
            Columns(Format("{0,-7}: ", "Name"), 60);
            constexpr int LongestName = 46;
            std::string name = Gui::TextField(deck.DisplayName(), Wide(300), LongestName);
            // The field returns its text on each pass, typed in or not. Comparing first keeps the
            // rename to real changes.
            if (name != deck.DisplayName())
                Services().Inventory->RenameDeck(deck.id, name);
        }
        if (Gui::Button("Export To Clipboard"))
            Services().Inventory->ExportDeckToClipboard(deck);
        fact("RenameFromUser", deck.renameFromUser);
    }
    fact("Valid", deck.isValid);
    fact("Dirty", deck.isDirty);
    _showDeckStats = Gui::Toggle(_showDeckStats, "Show Deck Stats");
    if (_showDeckStats)
        DrawStats(deck);
}

void DeckEditView::DrawEnds(const Ptr<InventoryDeck>& deck) {
    Gui::Column box({.Width = 140, .Style = "box"});
    // Closes after a failure, too; the deck keeps its changes.
    if (Gui::Button("Commit"))
        Services().Inventory->SaveDeck(deck, Answered([this](bool) { _doneEditing = true; }));
    // Ends at once, while Commit waits for its answer. A deck of an event has no Cancel.
    if (deck->eventId == 0 && Gui::Button("Cancel")) {
        Services().Inventory->UndoChanges(deck->id);
        _doneEditing = true;
    }
}

void DeckEditView::DrawDeckCards(const InventoryDeck& deck) {
    Gui::Column box({.Width = 250, .Style = "box"});
    Gui::Scroll scroll(_deckCardsScrollPosition);
    for (const InventoryDeck::DeckCard& line : deck.cards) {
        Ptr<InventoryCardType> type = Services().Inventory->FindCardType(line.typeHash);
        for (bool isPremium : {false, true}) {
            int32_t count = isPremium ? line.numPremium : line.numRegular;
            // Leaves out cards the inventory doesn't know and kinds with no copy, so a line with 2
            // regular and 0 premium gives one row.
            if (!type || count <= 0)
                continue;
            Gui::Row row;
            bool isRemoved = Gui::Button("Remove", Wide(75));
            Columns(Format("{0,-3}   {1}{2}", count, type->TypeName, isPremium ? "*" : ""));
            // Leaves both loops right away, since the removal may change the very list they walk
            // over. The press was stored so that the row could still be drawn in full.
            if (isRemoved)
                return Services().Inventory->RemoveCardFromDeck(deck.id, *type, isPremium);
        }
    }
}

void DeckEditView::DrawAvailableCards(int64_t deckId) {
    Gui::Column box(Boxed);
    // The toggle returns the new state. On a change the set of listed rows is different, so the
    // list has to be measured again.
    if (Gui::Toggle(_showOnlyOwnedCardTypes, "Show Only Owned") != _showOnlyOwnedCardTypes) {
        _showOnlyOwnedCardTypes = !_showOnlyOwnedCardTypes;
        _available.MeasureAnew();
    }
    const Inventory::CardTypes* types = Services().Inventory->GetCardTypesForDeck(deckId);
    if (!types)
        return;
    // A type passes the filter if it is owned in either kind. The row function gives false once a
    // copy was added, and after a regular one the premium row isn't drawn in that pass.
    _available.Draw(
        *types,
        [this](const auto& type) { return !_showOnlyOwnedCardTypes || type->numRegular + type->numPremium > 0; },
        [&](const auto& type) {
            return !DrawAvailableRow(deckId, *type, false) && !DrawAvailableRow(deckId, *type, true);
        },
        [this] { _simpleAvailableCardsView = Gui::Toggle(_simpleAvailableCardsView, "Simple View"); });
}

bool DeckEditView::DrawAvailableRow(int64_t deckId, InventoryCardType& type, bool isPremium) const {
    // Needed besides the filter, which looks at both kinds together: with 2 regular and 0 premium,
    // only the regular row appears.
    if (_showOnlyOwnedCardTypes && type.Owned(isPremium) == 0)
        return false;
    // The first number is what is left to add: 3 owned and 1 in the deck gives 2. "(Max)" compares
    // the use of the base type with the limit.
    std::string text = Format("{0,-3} {1,-5} {2}{3,-32} Max:{4,-2}", type.Owned(isPremium) - type.UsedInDeck(isPremium),
                              type.NumBaseTypeUsedInDeck() >= type.MaxCopiesForDeckEdit() ? "(Max)" : "",
                              isPremium ? "*" : "", type.TypeName, type.MaxCopiesForDeckEdit());
    if (!_simpleAvailableCardsView) {
        text += Format(" {0,-10}", type.CardRarity);
        for (ColorSubType colour : type.ColorSubTypes)
            text += Format(" {0,-20}", colour);
    }
    Gui::Row row;
    bool isAdded = ButtonIf(type.IsValidInDeck(), "Add", 75);
    Gui::Label(text, {.Style = type.IsValidInDeck() ? "columns" : "errorColumns"});
    if (isAdded)
        Services().Inventory->AddCardToDeck(deckId, type, {.isPremium = isPremium});
    return isAdded;
}

}  // namespace PanelTabs
