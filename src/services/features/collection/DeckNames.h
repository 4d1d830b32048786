#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "services/features/collection/InventoryDeck.h"

// Decks of one player have names that differ: "Aggro", "Aggro (1)".
namespace DeckNames {

// "Aggro" for "Aggro (2)".
std::string GetDeckBaseName(std::string_view name);
// "2" for "Aggro (2)", "0" for a name without a count.
std::string ExtractCountAsString(std::string_view name);
bool DeckNamesMatch(std::string_view name, std::string_view other);
// "Aggro (3)" for "Aggro (2)", or the next higher count that no other deck has.
std::string GenerateUniqueDeckName(std::string_view name, std::span<const std::string> existingNames);
// Unchanged unless another deck has that name. Without an attempted name, the deck's own is checked.
std::string GetValidDeckName(InventoryDeck& deck, std::span<const Ptr<InventoryDeck>> decks,
                             std::optional<std::string> attemptedName = {});

}  // namespace DeckNames
