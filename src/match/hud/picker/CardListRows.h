#pragma once

#include "match/hud/picker/CardListPicker.h"

// Which rows a list of cards gets.
namespace CardListRows {

// Usable ones first, then by cost and name. Avatars and hidden cards get none.
std::vector<CardListPicker::CardItemData> Build(const std::vector<Ptr<ClientCard>>& cards,
                                                const CardListPicker::Options& options);

}  // namespace CardListRows
