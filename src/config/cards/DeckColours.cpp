#include "config/cards/DeckColours.h"

#include <algorithm>
#include <array>

using enum CardSubtype;

// In the order of their keys. Of four colours, the first row that fits names the deck.
static constexpr std::array<CardSubtype, 3> Triples[] = {
    {Endurance, Intelligence, Agility},   {Strength, Agility, Endurance},      {Willpower, Agility, Endurance},
    {Intelligence, Agility, Strength},    {Intelligence, Willpower, Agility},  {Agility, Strength, Willpower},
    {Endurance, Intelligence, Willpower}, {Strength, Intelligence, Endurance}, {Endurance, Strength, Willpower},
    {Strength, Intelligence, Willpower},
};

// Neutral is named only when it stands alone.
static std::string KeyOf(std::span<const CardSubtype> colours) {
    std::string names;
    for (CardSubtype colour : colours) {
        if (SubtypeUtils::IsColorSubtype(colour) && (colour != Neutral || colours.size() == 1))
            names += ToString(colour);
    }
    return names.empty() ? names : "playmat.deck.colors." + names;
}

std::string DeckColours::GetPlaymatDeckColorsLabel(std::span<const CardSubtype> colours) {
    if (colours.size() < 3)
        return KeyOf(colours);
    for (const auto& triple : Triples) {
        if (std::ranges::all_of(triple, [&](CardSubtype colour) { return std::ranges::count(colours, colour) > 0; }))
            return KeyOf(triple);
    }
    return {};
}
