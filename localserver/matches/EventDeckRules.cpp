/*
 * Decides which cards may go into a deck built for an event, and describes the same rules as JSON.
 * Both draw on one set of constants, so a changed limit reaches the check and the description
 * together. The description also asks the check about each card in the content, so the two agree
 * on single cards as well.
 */
#include "localserver/matches/EventDeckRules.h"

#include <algorithm>

#include "base/MurmurHash3.h"
#include "localserver/Content.h"
#include "localserver/collection/Possessions.h"

namespace LocalServer {

namespace {

constexpr int32_t HighestAllowedCost = 6;
constexpr int32_t HighestCost = 12;
constexpr CardSubtype BannedAttribute = CardSubtype::Endurance;
constexpr CardRarity Rarities[] = {CardRarity::Common, CardRarity::Rare, CardRarity::Epic};
// These cards are forbidden or allowed whatever the rules above say.
constexpr const char* BannedCards[] = {"kettle_ram", "wet_blanket"};
constexpr const char* InvitedCards[] = {"lantern_dance"};

bool IsAmong(const Card& card, std::span<const char* const> names) {
    return std::ranges::count(names, card.ResourceId.UniqueName) > 0;
}

}  // namespace

// An invited card passes before any other test, even if it is costly, of another rarity or not
// collectible. Other cards have to pass all the tests: with the limit at 6, a cost of 6 is allowed
// and 7 is not.
bool EventDeckRules::Allow(const Card& card) {
    return IsAmong(card, InvitedCards) ||
           (Possessions::CanBeCollected(card) && !IsAmong(card, BannedCards) &&
            card.GetIntegerAttribute(AttributeType::ManaCost) <= HighestAllowedCost &&
            std::ranges::count(card.Subtypes, BannedAttribute) == 0 && std::ranges::count(Rarities, card.Rarity) > 0);
}

JsonValue EventDeckRules::Describe() {
    JsonValue rules = JsonValue().Set("minDeckSizeOverride", LeastCards).Set("maxManaCost", HighestCost);
    rules.Member("deckRulesDisallowedAttributes").Append(ToString(BannedAttribute));
    // Lists 7 to 12, the costs above the limit up to the one given as maxManaCost.
    for (int32_t cost = HighestAllowedCost + 1; cost <= HighestCost; cost++)
        rules.Member("deckRulesDisallowedCosts").Append(cost);
    for (CardRarity rarity : Rarities)
        rules.Member("deckRulesAllowedRarities").Append(ToString(rarity));
    for (const Ptr<CardSet>& set : Content().CardCollection) {
        // One allowed card is enough to list its set.
        if (std::ranges::any_of(set->Cards, [](const Ptr<Card>& card) { return Allow(*card); }))
            rules.Member("deckRulesAllowedCollections").Append(MurmurHash3::Hash(set->Name));
        for (const Ptr<Card>& card : set->Cards) {
            for (auto [list, isListed] : {std::pair("allowedCardTypeHashes", Allow(*card)),
                                          {"deckRulesCardTypeBlacklists", IsAmong(*card, BannedCards)},
                                          {"deckRulesCardTypeWhitelists", IsAmong(*card, InvitedCards)}}) {
                if (isListed)
                    rules.Member(list).Append(card->ResourceId.Id);
            }
        }
    }
    return rules;
}

}  // namespace LocalServer
