#pragma once

#include "match/hud/picker/CardListPicker.h"

struct Card;

// Which rows a list of cards gets.
namespace CardListRows {

// Usable ones first, then by cost and name. Avatars and hidden cards get none.
std::vector<CardListPicker::CardItemData> Build(const std::vector<Ptr<ClientCard>>& cards,
                                                const CardListPicker::Options& options);
// Empty unless it is a double card.
std::vector<Ptr<Card>> HalvesOf(const Card& card);

}  // namespace CardListRows
