#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "config/cards/CardRarity.h"
#include "config/cards/CardSubtype.h"
#include "localserver/collection/Possessions.h"

namespace LocalServer {

// What content and rewards name by one key:
//
//     cardpack_core, title_toymaker, cardback_moon      themselves
//     card_NAME, premium_card_NAME                      a card that content names
//     deck_NAME, collection_hearth                      several such
//     SingleCardRare, cards_Agility, cards_any          one card by chance, or three
//     story_corvell_act_1, puzzle_market                the right to play it: an item of the category "act"
namespace Bundles {

// How a quest shows it.
struct Summary {
    int64_t Gold = 0;
    int64_t Gems = 0;
    int64_t Packs = 0;
    std::string PackType = {};
    std::string Title = {};
};
Summary Summarize(std::string_view key);

// Gives the account what the key names, and answers what that was.
std::vector<RewardItem> Deliver(Possessions& owned, std::string_view key, int64_t count = 1,
                                ItemOrigin origin = ItemOrigin::Gift);

// In gold.
constexpr int64_t CardBackPrice = 500;
// What the player gets in place of a title or a card back that is owned already; 0 for all else.
int64_t GoldInPlaceOf(const Possessions& owned, std::string_view key);

struct Roll {
    CardRarity Rarity;
    bool IsPremium = false;
    std::optional<CardSubtype> Colour = {};
    // Any unless one is named.
    std::string_view Set = {};
};
// One by chance. While there are any, one of which the player has fewer copies than a deck can hold.
int32_t RollCard(const Possessions& owned, const Roll& roll);

}  // namespace Bundles

}  // namespace LocalServer
