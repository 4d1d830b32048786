/*
 * Fills the field tables of the example classes, through which readers and tests reach their
 * members by name.
 */
#include "tests/base/ExampleRecords.h"

namespace Examples {

DESCRIBE(Effect, Target);
DESCRIBE(Effects::Damage, Amount);
DESCRIBE(Effects::Chain, Links);

// Adds up nested chains by calling itself; an empty chain gives 0, and a null link throws.
int Effects::Chain::Strength() const {
    int sum = 0;
    for (const Ptr<Effect>& link : Links)
        sum += link->Strength();
    return sum;
}

DESCRIBE(Slot, Lane, Offset);
DESCRIBE(Card::Price, Gold);

DESCRIBE(Card) {
    FIELDS(Name, Rarity, Keywords, IsPremium, Level, Hash, Weight, Odds, Flavour, Tint, Turn, Place, Growth, Cost,
           OnPlay, Sets, Slots, Stats, Names, Offers);
    FIELD(TimesPlayed, NotJson);
    FIELD_AS("lastFrame", LastFrame, NotJson);
    OPERATION(Rename);
    OPERATION(Pay);
    OPERATION(Promote);
    OPERATION(Reset);
}

}  // namespace Examples
