#include "tests/base/ExampleRecords.h"

namespace Examples {

DESCRIBE(Effect) {
    FIELD(Target);
}

DESCRIBE(Effects::Damage) {
    FIELD(Amount);
}

DESCRIBE(Effects::Chain) {
    FIELD(Links);
}

int Effects::Chain::Strength() const {
    int sum = 0;
    for (const Ptr<Effect>& link : Links)
        sum += link->Strength();
    return sum;
}

DESCRIBE(Slot) {
    FIELDS(Lane, Offset);
}

DESCRIBE(Card::Price) {
    FIELD(Gold);
}

DESCRIBE(Card) {
    FIELDS(Name, Rarity, Keywords, IsPremium, Level, Hash, Weight, Odds, Flavour, Tint, Turn, Place, Growth, Cost,
           OnPlay, Sets, Slots, Stats, Names, Offers);
    FIELD(TimesPlayed, NotJson);
    FIELD_AS("lastFrame", LastFrame, DebugOnly);
    OPERATION(Rename);
    OPERATION(Pay);
    OPERATION(Promote);
    OPERATION(Reset);
}

}  // namespace Examples
