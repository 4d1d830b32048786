/*
 * Finds the name and the art that suit a deck, from the art list and the arena classes of the
 * configuration. GetDeckDisplayDataByClass joins the lookups of class, art and name, and gives an
 * id and a text key, not a finished name.
 */
#include "collection/decks/DeckLooks.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Lists.h"
#include "collection/UIDeckUtils.h"
#include "config/GameManager.h"
#include "config/modes/SoloArenaData.h"
#include "engine/draw/Markup.h"

namespace UIDeckUtils {
namespace {

const GameConfiguration& Config() {
    return *GameManager::Instance().Config;
}

// The class with just the deck's attributes.
Ptr<ArenaClass> FindClassOf(const InventoryDeck& deck) {
    auto isInDeck = [&](CardSubtype color) {
        return color == CardSubtype::Neutral || deck.HasColor(GetInventorySubtypeFromQUVRAColorSubtype(color));
    };
    return Lists::FindIf(Config().SoloArenaData->ArenaClasses, [&](const Ptr<ArenaClass>& candidate) {
        // Equal counts rule out classes with further colours: for a deck of two, a class of three
        // fails here even if it holds both.
        return std::ssize(candidate->Colors) == NonNeutralColorCount(deck) &&
               std::ranges::all_of(candidate->Colors, isInDeck);
    });
}

}  // namespace

// --- Names ---

std::string GetUnparsedDeckName(std::string_view displayName) {
    return Markup::Escape(displayName);
}

// --- Art ---

Ptr<DeckArtData> FindArtOfClass(int32_t arenaClassId) {
    return Lists::Find(Config().DeckArt, arenaClassId,
                       [](const Ptr<DeckArtData>& entry) { return entry->ArenaClassId.resourceId; });
}

int32_t GetDefaultDeckArtHashForUserDeck() {
    // The default art is the entry whose class is the invalid id; without one, the result is 0.
    Ptr<DeckArtData> art = FindArtOfClass(UniqueResourceId::InvalidResourceId_);
    return art ? art->ResourceId.Id : 0;
}

Ptr<DeckArtData> FindDeckArt(int32_t artTypeHash) {
    // Only 0 leads to the default; another id is looked up as it is.
    return FindById(Config().DeckArt, artTypeHash == 0 ? GetDefaultDeckArtHashForUserDeck() : artTypeHash);
}

std::string GetAutoDeckNameSingleAttribute(ColorSubType color) {
    return std::ranges::count(AllAttributes, color) == 0 ? "" : Format("deckEditor.autoDeckName.{0}", color);
}

std::optional<DeckDisplayData> GetDeckDisplayDataByClass(const InventoryDeck& deck) {
    Ptr<ArenaClass> arenaClass = FindClassOf(deck);
    if (Ptr<DeckArtData> art = arenaClass ? FindArtOfClass(arenaClass->ResourceId.Id) : nullptr)
        return DeckDisplayData{art->ResourceId.Id, arenaClass->Name.RawKey};
    // Without a matching class, or if that class has no art, the first attribute in the order of
    // AllAttributes gives the name, and the art id stays invalid.
    for (ColorSubType color : AllAttributes) {
        if (deck.HasColor(color))
            return DeckDisplayData{.NameLocKey = GetAutoDeckNameSingleAttribute(color)};
    }
    return {};
}

}  // namespace UIDeckUtils
