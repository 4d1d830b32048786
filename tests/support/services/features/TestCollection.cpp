/*
 * Turns short lists of cards into two things that must agree: the game's configuration and the
 * backend's inventory reply. Both identify a card by the hash of its name. The constructor
 * installs the configuration, signs on and then fetches the collection. Deck and Add afterwards
 * work on the deck with the id 7 of that reply.
 */
#include "tests/support/services/features/TestCollection.h"

std::string TestCollection::Describe(const std::vector<Kind>& kinds, const std::vector<Line>& deck) {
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
    // A line refers to its card by hash alone, so its name should be spelled as in one of the
    // kinds.
    JsonValue lines{JsonValue::List()};
    for (const Line& line : deck)
        lines.Append(
            JsonValue().Set("typeHash", Id(line.Name)).Set("numRegular", line.Regular).Set("numPremium", line.Premium));
    JsonValue decks{JsonValue::List()};
    // With a limit of 3, these two decks leave room for one more.
    decks.Append(JsonValue().Set("id", 7).Set("displayName", "Mine").Set("cards", lines));
    decks.Append(JsonValue().Set("id", 8).Set("displayName", "Other"));
    return JsonValue()
        .Set("inventory", JsonValue().Set("deckLimit", 3).Set("decks", decks).Set("cardTypes", cards))
        .Write();
}

TestCollection::TestCollection(const std::vector<Kind>& kinds, const std::vector<Line>& deck) {
    // One card set holds a creature for each kind; the mana cost is found here and not in the
    // reply.
    auto config = Make<GameConfiguration>();
    config->CardCollection = {Make<CardSet>()};
    for (const Kind& kind : kinds) {
        auto card = Make<Card>();
        card->ResourceId = UniqueResourceId::FromName(kind.Name);
        card->SetIntegerAttribute(AttributeType::ManaCost, kind.Cost);
        card->Subtypes = {CardSubtype::Creature};
        config->CardCollection[0]->Cards.push_back(card);
    }
    // The configuration is complete and in place before the sign-on starts.
    config->initialized = true;
    GameManager::Instance().Config = config;
    Inventory = SignOn().Inventory;
    Load(kinds, deck);
}

void TestCollection::Load(const std::vector<Kind>& kinds, const std::vector<Line>& deck) {
    // The reply has to be ready before Refresh asks for it. The client then runs for half a second
    // to take it in.
    Http.Answer("GET", "/Inventory/list_v2", {.Body = Describe(kinds, deck)});
    Inventory->Refresh();
    Run(0.5);
}

Inventory::Deck& TestCollection::Deck() const {
    // Called for its effect: it makes deck 7 the active one, which the next line returns.
    Inventory->GetCardTypesForDeck(7, false);
    return *Inventory->GetActiveDeck();
}

bool TestCollection::Add(const std::string& name, bool isPremium, bool ignoreTriColorRules) const {
    // Success is read from the deck's size: 2 before and 3 after is true, 3 and 3 is false.
    int32_t before = Deck().TotalCardsWithGhosted();
    Inventory->AddCardToDeck(7, (*this)[name], isPremium, ignoreTriColorRules);
    return Deck().TotalCardsWithGhosted() > before;
}
