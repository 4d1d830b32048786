#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "config/cards/DeckInfo.h"
#include "services/features/collection/InventoryDeck.h"

// What decks are called, and the art that they show.
namespace UIDeckUtils {

// For use inside a text with tags.
std::string GetUnparsedDeckName(std::string_view displayName);
// "Aggro" for "Aggro (2)".
std::string GetDeckBaseName(std::string_view name);
bool DeckNamesMatch(std::string_view name, std::string_view other);
// With the next free count above its own.
std::string GenerateUniqueDeckName(std::string_view name, std::span<const std::string> existingNames);
// Unchanged unless another deck has that name. Without an attempted name, the deck's own is checked.
std::string GetValidDeckName(InventoryDeck& deck, std::span<const Ptr<InventoryDeck>> decks,
                             std::optional<std::string> attemptedName = {});

int32_t GetDefaultDeckArtHashForUserDeck();
// The default for a deck without art: the backend makes those of events so.
Ptr<DeckArtData> FindDeckArt(int32_t artTypeHash);

struct DeckDisplayData {
    int32_t ArtId = UniqueResourceId::InvalidResourceId_;
    std::string NameLocKey;
};
std::string GetAutoDeckNameSingleAttribute(ColorSubType color);
// The name and art that suit a deck's attributes; none for an empty deck.
std::optional<DeckDisplayData> GetDeckDisplayDataByClass(const InventoryDeck& deck);

}  // namespace UIDeckUtils
