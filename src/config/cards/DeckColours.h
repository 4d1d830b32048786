#pragma once

#include <span>
#include <string>

#include "config/cards/CardSubtype.h"

namespace DeckColours {

// The key of the text that names a deck of these colours; empty when it has no name.
std::string GetPlaymatDeckColorsLabel(std::span<const CardSubtype> colours);

}  // namespace DeckColours
