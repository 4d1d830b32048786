#include "collection/decks/DeckLooks.h"

#include <algorithm>
#include <limits>
#include <set>

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Text.h"
#include "collection/UIDeckUtils.h"
#include "config/GameManager.h"
#include "config/modes/SoloArenaData.h"
#include "engine/draw/Markup.h"

namespace UIDeckUtils {
namespace {

struct NameParts {
    std::string_view Base;
    std::string_view Count = "0";
};

NameParts SplitName(std::string_view name) {
    size_t open = name.rfind(" (");
    if (open == name.npos || !name.ends_with(')'))
        return {name};
    std::string_view digits = name.substr(open + 2, name.size() - open - 3);
    if (digits.empty() || digits.find_first_not_of("0123456789") != digits.npos)
        return {name};
    return {name.substr(0, open), digits};
}

// None for a count that has no successor.
std::optional<int32_t> CountOf(std::string_view name) {
    std::optional<int32_t> count = Text::ToInt(SplitName(name).Count);
    return count == std::numeric_limits<int32_t>::max() ? std::nullopt : count;
}

const GameConfiguration& Config() {
    return *GameManager::Instance().Config;
}

Ptr<DeckArtData> FindArtOfClass(int32_t arenaClassId) {
    return Lists::Find(Config().DeckArt, arenaClassId,
                       [](const Ptr<DeckArtData>& entry) { return entry->ArenaClassId.resourceId; });
}

// The class with just the deck's attributes.
Ptr<ArenaClass> FindClassOf(const InventoryDeck& deck) {
    auto isInDeck = [&](CardSubtype color) {
        return color == CardSubtype::Neutral || deck.HasColor(GetInventorySubtypeFromQUVRAColorSubtype(color));
    };
    return Lists::FindIf(Config().SoloArenaData->ArenaClasses, [&](const Ptr<ArenaClass>& candidate) {
        return std::ssize(candidate->Colors) == NonNeutralColorCount(deck) &&
               std::ranges::all_of(candidate->Colors, isInDeck);
    });
}

}  // namespace

// --- Names ---

std::string GetUnparsedDeckName(std::string_view displayName) {
    return Markup::Escape(displayName);
}

std::string GetDeckBaseName(std::string_view name) {
    return std::string(SplitName(name).Base);
}

bool DeckNamesMatch(std::string_view name, std::string_view other) {
    return SplitName(name).Base == SplitName(other).Base;
}

std::string GenerateUniqueDeckName(std::string_view name, std::span<const std::string> existingNames) {
    std::set<int64_t> taken;
    for (const std::string& other : existingNames) {
        if (auto count = Text::ToInt64(SplitName(other).Count); count && DeckNamesMatch(name, other))
            taken.insert(*count);
    }
    int64_t candidate = CountOf(name).value_or(-1) + 1;
    while (taken.contains(candidate))
        candidate++;
    return candidate == 0 ? GetDeckBaseName(name) : Format("{0} ({1})", GetDeckBaseName(name), candidate);
}

std::string GetValidDeckName(InventoryDeck& deck, std::span<const Ptr<InventoryDeck>> decks,
                             std::optional<std::string> attemptedName) {
    std::string name = attemptedName.value_or(deck.DisplayName());
    std::vector<std::string> others;
    for (const Ptr<InventoryDeck>& other : decks) {
        if (other->id != deck.id)
            others.push_back(other->DisplayName());
    }
    return std::ranges::count(others, name) == 0 ? name : GenerateUniqueDeckName(GetDeckBaseName(name), others);
}

// --- Art ---

int32_t GetDefaultDeckArtHashForUserDeck() {
    Ptr<DeckArtData> art = FindArtOfClass(UniqueResourceId::InvalidResourceId_);
    return art ? art->ResourceId.Id : 0;
}

Ptr<DeckArtData> FindDeckArt(int32_t artTypeHash) {
    return FindById(Config().DeckArt, artTypeHash == 0 ? GetDefaultDeckArtHashForUserDeck() : artTypeHash);
}

std::string GetAutoDeckNameSingleAttribute(ColorSubType color) {
    return std::ranges::count(AllAttributes, color) == 0 ? "" : Format("deckEditor.autoDeckName.{0}", color);
}

std::optional<DeckDisplayData> GetDeckDisplayDataByClass(const InventoryDeck& deck) {
    Ptr<ArenaClass> arenaClass = FindClassOf(deck);
    if (Ptr<DeckArtData> art = arenaClass ? FindArtOfClass(arenaClass->ResourceId.Id) : nullptr)
        return DeckDisplayData{art->ResourceId.Id, arenaClass->Name.RawKey};
    for (ColorSubType color : AllAttributes) {
        if (deck.HasColor(color))
            return DeckDisplayData{.NameLocKey = GetAutoDeckNameSingleAttribute(color)};
    }
    return {};
}

}  // namespace UIDeckUtils
