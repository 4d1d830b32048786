#pragma once

#include <vector>

#include "base/Ptr.h"

struct Card;

namespace DoubleCards {

// Empty for a card that is no double card.
std::vector<Ptr<Card>> HalvesOf(const Card& card);

}  // namespace DoubleCards
