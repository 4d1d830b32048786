/*
 * Takes stock of what a player owns, once from the backend's account and once from what the client
 * holds and shows. Both ways build the same map from the same keys, so the two can be compared
 * entry by entry. A key that is renamed or added on one side has to change on the other, too.
 * Apart from that, logged errors are sorted by their words into those that a failed call brings
 * and others.
 */
#include "tests/support/app/LongRuns.h"

#include <regex>

#include "localserver/collection/PlayerDecks.h"
#include "localserver/collection/Possessions.h"
#include "services/features/collection/Inventory.h"
#include "services/features/shop/Packages.h"

bool TellsOfFailedCall(const std::string& error) {
    static const std::regex words(
        "fail|unable|unknown|not specified|has no |no endpoint|could not|HTTP|timeout|download|cannot be loaded: "
        "bundle|no film",
        std::regex::icase);
    // A match anywhere in the text is enough, in capitals or not.
    return std::regex_search(error, words);
}

Holdings HeldByBackend(TestGame& game) {
    const std::string ouid = game.Services().AuthData()->ouid;
    const LocalServer::Possessions owned(game.Backend, ouid);
    Holdings held;
    using enum LocalServer::Currency;
    for (LocalServer::Currency currency : {gold, gems, tickets})
        held[ToString(currency)] = owned.Amount(currency);
    // The client's lookup names the card types to ask the backend for, so a card that it lacks is
    // counted on neither side.
    for (const auto& [hash, card] : game.Services().Inventory->CardTypeLookup()) {
        const auto copies = owned.CopiesOf(hash);
        held["cards"] += copies.Regular + copies.Premium;
    }
    held["packages"] = 0;
    for (const auto& [key, count] : game.Backend.AccountOf(ouid).owned.packages)
        held["packages"] += count;
    const JsonValue decks = LocalServer::PlayerDecks(game.Backend, ouid).DescribeWithLocked();
    for (const JsonValue& deck : decks.Items()) {
        // Creates the entry at 0, so an empty deck still appears.
        int64_t& size = held["deck " + std::to_string(deck["id"].AsInt())];
        for (const JsonValue& card : deck["cards"].Items())
            size += card["numRegular"].AsInt() + card["numPremium"].AsInt();
    }
    return held;
}

Holdings ShownByClient(TestGame& game) {
    Holdings shown;
    // Reads digits up to the first other character: "250" gives 250, a text without a leading
    // number gives 0.
    for (const std::string currency : {"gold", "gems", "tickets"})
        shown[currency] = std::atoll(game.TextOf("_currencyWidget/_" + currency + "Container/Number").c_str());
    const Inventory& inventory = *game.Services().Inventory;
    for (const auto& [hash, card] : inventory.CardTypeLookup())
        shown["cards"] += card->numRegular + card->numPremium;
    shown["packages"] = 0;
    for (const PackageDescription& package : game.Services().Packages->PackageDescriptions())
        shown["packages"] += package.numRemaining;
    for (const Ptr<InventoryDeck>& deck : inventory.InventoryDescription()->decks) {
        int64_t& size = shown["deck " + std::to_string(deck->id)];
        for (const InventoryDeck::DeckCard& card : deck->cards)
            size += card.numRegular + card.numPremium;
    }
    return shown;
}
