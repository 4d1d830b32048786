/*
 * Lists the player's decks and cards and the categories of the generic inventory, with buttons
 * that act on single entries. The deck table is driven by one array of columns, used for headings
 * and rows, and the two share a sideways scroll offset. Cards pass through a filter before a list
 * helper draws them. Changes go to the services with their answers ignored, and later draws read
 * the services again.
 */
#include "devtools/panel/tabs/InventoryTabs.h"

#include "collection/decks/DeckLooks.h"
#include "services/features/collection/GenericInventory.h"

namespace PanelTabs {

namespace {

constexpr float DeckButtonWidth = 60;

// One column for headings and rows alike. Value is a plain function pointer, so it takes
// captureless lambdas and the array can be constexpr.
struct DeckColumn {
    const char* Heading;
    float Width;
    std::string (*Value)(InventoryDeck& deck);
};
template <auto Field>
std::string FieldOf(InventoryDeck& deck) {
    return Format("{0}", deck.*Field);
}
constexpr DeckColumn DeckColumns[] = {
    {"id", 75, &FieldOf<&InventoryDeck::id>},
    {"displayName", 200, [](InventoryDeck& deck) { return deck.DisplayName(); }},
    {"isValid", 100, &FieldOf<&InventoryDeck::isValid>},
    {"isLocked", 100, &FieldOf<&InventoryDeck::isLocked>},
    {"hasBeenSeen", 100, &FieldOf<&InventoryDeck::hasBeenSeen>},
    {"artTypeHash", 100, &FieldOf<&InventoryDeck::artTypeHash>},
    {"deckTypeHash", 100, &FieldOf<&InventoryDeck::deckTypeHash>},
    {"isEventDeck", 100, &FieldOf<&InventoryDeck::eventId>},
};

// They stay above their columns when the list is scrolled aside.
void DrawDeckHeadings(float& scrolledAside) {
    constexpr float Height = 32, ListsBar = 10;
    Vector2 offset{scrolledAside, 0};
    Gui::Scroll headings(offset, {.Height = Height, .Style = "label"});
    // Only the sideways offset goes back, so scrolling the headings moves the list too and its
    // vertical position stays untouched.
    scrolledAside = offset.x;
    Gui::Row row;
    // Three empty cells stand over the Edit, Delete and Copy buttons; a fourth button in a row
    // needs a fourth cell here.
    for (int button = 0; button < 3; button++)
        Cell(DeckButtonWidth, "");
    for (const DeckColumn& column : DeckColumns)
        Gui::Label(column.Heading, Wide(column.Width));
    Gui::Space(ListsBar);
}

bool DrawCardRow(const Ptr<InventoryCardType>& type) {
    Gui::Row row;
    // The first number is the total: 2 regular and 1 premium copies show as 3 (1 Premium).
    Columns(Format("{0,4} ({1} Premium) {2,-32} {3,-2} {4,-10} {5} {6} {7,14}", type->numRegular + type->numPremium,
                   type->numPremium, type->TypeName, type->MaxCopies(), type->CardRarity, type->regularSeen,
                   type->premiumSeen, type->TypeHash),
            640);
    if (ButtonIf(!type->regularSeen, "Mark Regular Seen", 125))
        type->MarkSeen(false);
    if (ButtonIf(!type->premiumSeen, "Mark Premium Seen", 125))
        type->MarkSeen(true);
    for (ColorSubType colour : type->ColorSubTypes)
        Cell(150, "{0}", colour);
    return true;
}

void DrawCategory(const GenericInventoryCategory& category) {
    Gui::Label("   Available");
    for (const std::string& key : category.available) {
        Gui::Row row;
        Gui::Space(25);
        bool isSelected = key == category.selected;
        // The selected key shows X on a button that cannot be pressed; pressing another key's
        // button selects that one.
        if (ButtonIf(!isSelected, isSelected ? "X" : " ", 20))
            Services().GenericInventory->SetSelected(category.category, key, Ignored);
        Gui::Label(key, Wide(300));
    }
    Gui::Space(5);
    Gui::Label("   Locked");
    for (const std::string& key : category.locked)
        Cell(300, "    {0}", key);
}

}  // namespace

void InventoryTabs::DrawGUIInventory() {
    // Kept alive here, because a button may replace the inventory while it is drawn.
    if (Ptr<Inventory::InventoryDesc> inventory = Services().Inventory->InventoryDescription()) {
        DrawDecks(*inventory);
        DrawCards(*inventory);
    }
}

void InventoryTabs::DrawDecks(const Inventory::InventoryDesc& inventory) {
    Gui::Column box(Boxed);
    CentredTitle("Decks");
    // Runs before the list, so that a sideways move of the headings reaches the rows in the same
    // draw.
    DrawDeckHeadings(_inventoryDeckScrollPos.x);
    {
        Gui::Scroll scroll(_inventoryDeckScrollPos, {.Height = 130});
        // A copy, because Delete or Copy in a row may change the service's list while this loop is
        // still running.
        const std::vector<Ptr<InventoryDeck>> decks = inventory.decks;
        for (const Ptr<InventoryDeck>& deck : decks) {
            Gui::Row row;
            DrawDeckButtons(deck, decks);
            for (const DeckColumn& column : DeckColumns)
                Gui::Label(column.Value(*deck), Wide(column.Width));
        }
    }
    if (Gui::Button("Create Deck"))
        Services().Inventory->CreateDeck("New Deck", Ignored);
}

void InventoryTabs::DrawDeckButtons(const Ptr<InventoryDeck>& deck, const std::vector<Ptr<InventoryDeck>>& decks) {
    if (ButtonIf(!deck->isLocked, "Edit", DeckButtonWidth))
        _panel.EditDeck(deck->id);
    if (ButtonIf(!deck->isLocked, "Delete", DeckButtonWidth))
        Services().Inventory->DeleteDeck(deck, Ignored);
    if (ButtonIf(!deck->isLocked, "Copy", DeckButtonWidth)) {
        // The new name is made against the names of all listed decks, the source included, as it
        // keeps its own name.
        std::vector<std::string> names;
        for (const Ptr<InventoryDeck>& other : decks)
            names.push_back(other->DisplayName());
        Services().Inventory->CopyDeck(deck, UIDeckUtils::GenerateUniqueDeckName(deck->DisplayName(), names), Ignored);
    }
}

void InventoryTabs::DrawCards(const Inventory::InventoryDesc& inventory) {
    Gui::Column box(Boxed);
    CentredTitle("Cards");
    _inventoryShowOnlyOwnedCards = Gui::Toggle(_inventoryShowOnlyOwnedCards, "Show Only Owned");
    {
        Gui::Row row;
        Cell(100, "Search: ");
        _cardsSearch = Gui::TextField(_cardsSearch, Wide(300));
    }
    // The search respects case, and an empty one matches all names because find then returns 0.
    // Owning a single premium copy is enough for a card to count as owned.
    auto isListed = [this](const Ptr<InventoryCardType>& type) {
        return type->TypeName.find(_cardsSearch) != std::string::npos &&
               (!_inventoryShowOnlyOwnedCards || type->numRegular + type->numPremium > 0);
    };
    _cards.Draw(inventory.cardTypes, isListed, &DrawCardRow);
}

void InventoryTabs::DrawGUIGenericInventory() {
    Gui::Space(30);
    RefreshButton("Refresh", Services().GenericInventory);
    Gui::Space(10);
    Gui::Scroll scroll(_genericInventoryScrollPosition);
    for (const GenericInventoryCategory& category : Services().GenericInventory->Categories()) {
        // A category seen for the first time is inserted as false and so starts collapsed. The
        // reference lets the toggle write straight into the map.
        bool& isExpanded = _genericInventoryCategoryExpanded[category.category];
        isExpanded = Gui::Toggle(isExpanded, Format(" {0}  ({1})", category.category, category.selected), Wide(300));
        Gui::Column items;
        if (isExpanded)
            DrawCategory(category);
    }
}

}  // namespace PanelTabs
