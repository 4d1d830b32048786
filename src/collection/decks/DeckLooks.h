#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "config/cards/DeckInfo.h"
#include "services/features/collection/DeckNames.h"

// What decks are called, and the art that they show.
namespace UIDeckUtils {

// For use inside a text with tags.
std::string GetUnparsedDeckName(std::string_view displayName);
using DeckNames::DeckNamesMatch;
using DeckNames::ExtractCountAsString;
using DeckNames::GenerateUniqueDeckName;
using DeckNames::GetDeckBaseName;
using DeckNames::GetValidDeckName;

// None for a class without art.
Ptr<DeckArtData> FindArtOfClass(int32_t arenaClassId);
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
