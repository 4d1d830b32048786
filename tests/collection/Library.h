/*
 * Drives the card collection through its screen and sets up what the player has. The constructor
 * enters the collection, so a test starts there. Possessions are altered on the backend through
 * `Owned()`, `Fetch` then brings them to the client, and the finders read the widgets that the
 * screen shows. Helpers such as `Open` and `Reply` press what the finders return and wait for what
 * should follow.
 */
#pragma once

#include <gtest/gtest.h>

#include "collection/UIDeckUtils.h"
#include "collection/cards/DeckCard.h"
#include "collection/cards/DeckCardSmall.h"
#include "collection/decks/DeckTile.h"
#include "collection/grid/CollectionColorTabs.h"
#include "config/GameManager.h"
#include "engine/ui/Label.h"
#include "localserver/collection/Possessions.h"
#include "services/features/progress/Profile.h"
#include "tests/support/app/TestGame.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/WinManager.h"

// A player in the collection. Cards go by their unique names. `SoulSightButton` also shows what the player doesn't own,
// and `SoulTrapButton` melts spare copies.
class Library : public TestGame {
public:
    explicit Library(const GameOptions& options = {}) : TestGame(options) { Enter(); }

    void Enter() {
        Press("_collectionBtn");
        EXPECT_TRUE(Reach("DeckEditorState"));
    }
    // Until nothing waits for the backend.
    void Settle() {
        // The step comes before the first look, so that a request raised by the last press is not
        // missed.
        Step();
        EXPECT_TRUE(Until([] { return LoadingScreenManager::Instance()->Requesters().empty(); }));
    }
    // Needed after a change through `Owned()`, which alters the backend while the client still
    // holds its old inventory.
    void Fetch() {
        Answer<> fetched;
        Services().Inventory->Refresh(fetched);
        EXPECT_TRUE(Until([&] { return fetched.IsGiven(); }));
        Step();
    }

    // --- What the player has ---

    static constexpr int StartGems = 1200;
    static constexpr int PriceOfCommon = 50;
    // The result of the lookup is dereferenced at once, so the name must stand in the config.
    static int32_t IdOf(std::string_view card) {
        return GameManager::Instance().Config->FindCardByUniqueName(card)->ResourceId.Id;
    }
    LocalServer::Possessions Owned() { return {Backend, Ouid}; }
    // Exactly so many copies.
    void Own(std::string_view card, int regular, int premium = 0) {
        // `AddCards` takes a difference, and a negative one takes copies away: with 7 regular
        // copies, `Own(card, 5)` adds -2. Leaving `premium` out removes the premium copies as
        // well.
        auto before = Owned().CopiesOf(IdOf(card));
        Owned().AddCards(IdOf(card), regular - before.Regular);
        Owned().AddCards(IdOf(card), premium - before.Premium, true);
        Fetch();
    }
    // Sets both sides without a `Fetch`: the backend by the difference, so 30 wanted of 1200 adds
    // -1170, and the client's profile by the amount itself.
    void SetGems(int gems) {
        Owned().Add(LocalServer::Currency::gems, gems - Owned().Amount(LocalServer::Currency::gems));
        Services().Profile->SetGems(gems);
    }
    static const std::vector<Ptr<InventoryDeck>>& Decks() {
        return Services().Inventory->InventoryDescription()->decks;
    }
    // The name of a deck that everybody begins with.
    static std::string KettleCharge() { return Localized("deck.kettle_charge.name"); }
    // Gives null when no deck bears the name, and the first one when several do.
    static Ptr<InventoryDeck> DeckNamed(const std::string& name) {
        auto deck = std::ranges::find_if(Decks(), [&](const auto& one) { return one->DisplayName() == name; });
        return deck == Decks().end() ? nullptr : *deck;
    }
    static Ptr<InventoryDeck> OpenDeck() { return Services().Inventory->GetActiveDeck(); }

    // --- The screen ---

    template <class Widget>
    static std::vector<Ref<Widget>> All(std::string_view below) {
        // Without the holder the list is empty: a loop over it finds nothing, while `at(0)` on it
        // throws.
        Ref<SceneObject> holder = Find(below);
        return holder ? holder->GetComponentsInChildren<Widget>() : std::vector<Ref<Widget>>();
    }
    static std::vector<Ref<DeckCard>> Page() { return All<DeckCard>("CollectionPane/CardHolder"); }
    static std::vector<std::string> NamesOnPage() {
        std::vector<std::string> names;
        for (const auto& widget : Page())
            names.push_back(GameManager::Instance().GetCard(widget->GetCardId())->ResourceId.UniqueName);
        return names;
    }
    // Cards of the same cost stand in the order of the player's language.
    static std::vector<std::string> ByName(std::vector<std::string> cards) {
        std::ranges::sort(cards, {}, [](const std::string& card) {
            return Localized(GameManager::Instance().GetCard(IdOf(card))->NameKey.RawKey);
        });
        return cards;
    }
    static const CollectionColorTabs& Tabs() { return *SceneObject::FindAll<CollectionColorTabs>().at(0); }
    static bool HasTab(ColorSubType color) {
        return Tabs().IsColorTabVisible(CollectionColorTabs::GetTabIndexFromColorSubtype(color));
    }
    // The ghosted state must match too, so a card whose one row is ghosted gives null unless
    // `isGhosted` is set.
    static Ref<SceneObject> Row(std::string_view card, bool isGhosted = false) {
        for (const auto& row : All<DeckCardSmall>("DeckCardsPane")) {
            if (row->GetCardId() == IdOf(card) && row->IsGhosted() == isGhosted)
                return &row->Object();
        }
        return nullptr;
    }
    // Compares the text on the tile, so the name must be given in the player's language. Null if
    // no tile shows it.
    static Ref<SceneObject> Tile(const std::string& deckName) {
        for (const auto& tile : All<DeckTile>("DeckPane")) {
            if (tile->Object().FindChild("DeckNameText")->GetComponent<Label>()->Text() == deckName)
                return &tile->Object();
        }
        return nullptr;
    }

    static std::string Gems() {
        return TestGame::Find("_currencyWidget/_gemsContainer/Number")->GetComponent<Label>()->Text();
    }
    // On a phone what can be chosen lies in lists.
    void Choose(const std::string& filter, const std::string& choice) {
        if (!Find(choice))
            Press(filter + "/_visibilityButton");
        Press(choice);
    }
    void Search(const std::string& text) {
        // On a phone the glass hides the field, and empties it.
        if (IsPhone() && Find("ColorTabs/SearchInput"))
            Press("SearchTextFilter/VisibilityToggle");
        else if (Find("CancelButton"))
            Press("CancelButton");
        // By now an older search is gone, so the text goes into an empty field.
        Press("SearchTextFilter");
        Type(text);
    }
    // Searches for it.
    Ref<SceneObject> CardOnPage(std::string_view card) {
        // The search stays in place afterwards and narrows the page for what follows. Other cards
        // may match the same text, hence the comparison of ids below.
        Search(Localized(GameManager::Instance().GetCard(IdOf(card))->NameKey.RawKey));
        for (const auto& widget : Page()) {
            if (widget->GetCardId() == IdOf(card))
                return &widget->Object();
        }
        throw std::runtime_error(std::string(card) + " is not on the page");
    }
    // Opens the window where copies of the card are made and melted.
    void Inspect(std::string_view card) {
        const Ref<SceneObject> found = CardOnPage(card);
        if (IsPhone())
            Press(found);
        else
            Click(found, MouseButton::Right);
        // A failed ASSERT leaves this method but not the test that called it.
        ASSERT_TRUE(IsAsked("cardinfo.title"));
    }
    void Open(const std::string& deckName) {
        Press(Tile(deckName));
        EXPECT_TRUE(See("DeckCardsPane"));
    }
    void NewDeck() {
        Press("ButtonNewDeck");
        EXPECT_TRUE(See("DeckCardsPane"));
    }
    // Looks for the title before reading it, as the window may not be there yet.
    bool IsAsked(const std::string& titleKey) {
        return Until([&] { return Find("_titleBackground") && TextOf("_titleBackground") == Localized(titleKey); }, 5);
    }
    // Presses a button of the dialog on top, and waits until that one has closed.
    void Reply(std::string_view button = "_buttonConfirm") {
        ASSERT_TRUE(See(button));
        // Keeps hold of this very button, since a dialog that opens next may have one of the same
        // name.
        Ref<SceneObject> pressed = Find(button);
        Press(pressed);
        EXPECT_TRUE(Until([&] { return !pressed->IsActive(); }));
        Step();
    }
};
