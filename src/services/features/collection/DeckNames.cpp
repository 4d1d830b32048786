/*
 * Takes a deck name apart into a base and a count in brackets, and finds names that no other deck
 * has. SplitName alone decides what is a count; the other functions build on it and so agree on
 * which names belong together. A name without a count has the count 0, which
 * GenerateUniqueDeckName writes as the bare base.
 */
#include "services/features/collection/DeckNames.h"

#include <algorithm>
#include <limits>
#include <set>

#include "base/Format.h"
#include "base/Text.h"

namespace DeckNames {
namespace {

struct NameParts {
    std::string_view Base;
    std::string_view Count = "0";
};

NameParts SplitName(std::string_view name) {
    size_t open = name.rfind(" (");
    if (open == name.npos || !name.ends_with(')'))
        return {name};
    // For "Aggro (2)", `open` is 5 and the size 9, so one character from position 7 is taken: "2".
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

}  // namespace

std::string GetDeckBaseName(std::string_view name) {
    return std::string(SplitName(name).Base);
}

std::string ExtractCountAsString(std::string_view name) {
    return std::string(SplitName(name).Count);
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
    // "Aggro" counts as 0 and starts at 1; if "Aggro" and "Aggro (1)" are taken, it becomes "Aggro
    // (2)". Without a usable count the search starts at 0, the bare base.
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
    // Only the base is passed on, so a taken "Aggro (2)" may become "Aggro (1)" if that is free.
    return std::ranges::count(others, name) == 0 ? name : GenerateUniqueDeckName(GetDeckBaseName(name), others);
}

}  // namespace DeckNames
