/*
 * Provides a signed-on client whose inventory holds just the cards a test lists. Kind describes an
 * owned card and Line an entry in the deck, and Describe turns both into the JSON of the inventory
 * reply. The constructor sets up the configuration, signs on and calls Load, which a test can call
 * again to replace the reply. Names are the link between all parts, as each hash is computed from
 * them.
 */
#pragma once

#include <string>
#include <vector>

#include "config/GameManager.h"
#include "services/features/collection/Inventory.h"
#include "tests/support/localserver/ClientWithBackend.h"

// A player with a small collection. Names stand for type hashes. All in one header, because only some of the programs
// that stand on this floor have the backend.
class TestCollection : public ClientWithBackend {
public:
    // The defaults make an ordinary card, so a test names just what matters to it: {.Name = "A"}
    // is a Strength card with three regular copies.
    struct Kind {
        std::string Name;
        std::vector<ColorSubType> Colors = {ColorSubType::Strength};
        int32_t Regular = 3;
        int32_t Premium = 0;
        int32_t MaxCopies = 3;
        // Name of another kind; when empty, the reply carries 0 in place of a hash.
        std::string AlternateOf = {};
        std::string Code = {};
        // Goes into the configuration's mana cost, not into the reply, so a later Load does not
        // change it.
        int32_t Cost = 1;
        std::string Rarity = "Common";
        bool CanCraft = true;
    };
    struct Line {
        std::string Name;
        int32_t Regular = 1;
        int32_t Premium = 0;
    };

    // The configuration uses the same FromName, so its cards and the backend's get equal hashes.
    static int32_t Id(const std::string& name) { return UniqueResourceId::FromName(name).Id; }

    // The backend's next answers. The deck has the id 7, and an empty one beside it the id 8.
    static std::string Describe(const std::vector<Kind>& kinds, const std::vector<Line>& deck = {});

    explicit TestCollection(const std::vector<Kind>& kinds, const std::vector<Line>& deck = {});
    // A new fetch.
    void Load(const std::vector<Kind>& kinds, const std::vector<Line>& deck = {});

    // The leading :: names the type, because the member has the same name. In Inventory::CardType
    // below, lookup before the :: skips the member.
    Ref<::Inventory> Inventory;
    // The result is dereferenced unchecked, so the name must be among the kinds loaded.
    Inventory::CardType& operator[](const std::string& name) const { return *Inventory->FindCardType(Id(name)); }
    // Set up for editing.
    Inventory::Deck& Deck() const;
    // Whether that worked.
    bool Add(const std::string& name, DeckAddition copy = {}) const;
};

// Inline, like the other definitions here, so that several sources of one program can include the
// header.
inline std::string TestCollection::Describe(const std::vector<Kind>& kinds, const std::vector<Line>& deck) {
    JsonValue cards{JsonValue::List()};
    for (const Kind& kind : kinds) {
        JsonValue colors{JsonValue::List()};
        for (ColorSubType color : kind.Colors)
            colors.Append(ToString(color));
        cards.Append(JsonValue()
                         .Set("typeHash", Id(kind.Name))
                         .Set("typeName", kind.Name)
                         .Set("exportCode", kind.Code)
                         .Set("numRegular", kind.Regular)
                         .Set("numPremium", kind.Premium)
                         .Set("canCraft", kind.CanCraft)
                         .Set("maxCopies", kind.MaxCopies)
                         .Set("rarity", kind.Rarity)
                         .Set("purchasePriceGems", 40)
                         .Set("sellPriceGems", 5)
                         .Set("premiumPurchasePriceGems", 200)
                         .Set("premiumSellPriceGems", 50)
                         .Set("alternateOfCardTypeHash", kind.AlternateOf.empty() ? 0 : Id(kind.AlternateOf))
                         .Set("colorSubTypes", colors));
    }
    // Without a deck argument this list stays empty, and deck 7 has no cards.
    JsonValue lines{JsonValue::List()};
    for (const Line& line : deck)
        lines.Append(
            JsonValue().Set("typeHash", Id(line.Name)).Set("numRegular", line.Regular).Set("numPremium", line.Premium));
    JsonValue decks{JsonValue::List()};
    decks.Append(JsonValue().Set("id", 7).Set("displayName", "Mine").Set("cards", lines));
    decks.Append(JsonValue().Set("id", 8).Set("displayName", "Other"));
    return JsonValue()
        .Set("inventory", JsonValue().Set("deckLimit", 3).Set("decks", decks).Set("cardTypes", cards))
        .Write();
}

// The base class is complete by now, so its client and Http can be used in here.
inline TestCollection::TestCollection(const std::vector<Kind>& kinds, const std::vector<Line>& deck) {
    auto config = Make<GameConfiguration>();
    config->CardCollection = {Make<CardSet>()};
    // Gives each kind a card with the same hash, since the reply itself has no cost or subtype.
    for (const Kind& kind : kinds) {
        auto card = Make<Card>();
        card->ResourceId = UniqueResourceId::FromName(kind.Name);
        card->SetIntegerAttribute(AttributeType::ManaCost, kind.Cost);
        card->Subtypes = {CardSubtype::Creature};
        config->CardCollection[0]->Cards.push_back(card);
    }
    config->initialized = true;
    GameManager::Instance().Config = config;
    Inventory = SignOn().Inventory;
    // Needs the Inventory from the line above, on which it calls Refresh.
    Load(kinds, deck);
}

// Replaces the reply but not the configuration: a kind that the constructor did not get has no
// card there.
inline void TestCollection::Load(const std::vector<Kind>& kinds, const std::vector<Line>& deck) {
    Http.Answer("GET", "/Inventory/list_v2", {.Body = Describe(kinds, deck)});
    Inventory->Refresh();
    Run(0.5);
}

// Selects deck 7 again at each call, so a test need not prepare it.
inline Inventory::Deck& TestCollection::Deck() const {
    Inventory->GetCardTypesForDeck(7);
    return *Inventory->GetActiveDeck();
}

inline bool TestCollection::Add(const std::string& name, DeckAddition copy) const {
    // Compares totals that include ghosted cards. A copy that is added only as a ghost therefore
    // counts as added, too.
    int32_t before = Deck().TotalCardsWithGhosted();
    Inventory->AddCardToDeck(7, (*this)[name], copy);
    return Deck().TotalCardsWithGhosted() > before;
}
