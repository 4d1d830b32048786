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
    FIELD(Lane);
    FIELD(Offset);
}

DESCRIBE(Card::Price) {
    FIELD(Gold);
}

DESCRIBE(Card) {
    FIELD(Name);
    FIELD(Rarity);
    FIELD(Keywords);
    FIELD(IsPremium);
    FIELD(Level);
    FIELD(Hash);
    FIELD(Weight);
    FIELD(Odds);
    FIELD(Flavour);
    FIELD(Tint);
    FIELD(Turn);
    FIELD(Place);
    FIELD(Growth);
    FIELD(Cost);
    FIELD(OnPlay);
    FIELD(Sets);
    FIELD(Slots);
    FIELD(Stats);
    FIELD(Names);
    FIELD(Offers);
    FIELD(TimesPlayed, NotJson);
    FIELD_AS("lastFrame", LastFrame, DebugOnly);
    OPERATION(Rename);
    OPERATION(Pay);
    OPERATION(Promote);
    OPERATION(Reset);
}

}  // namespace Examples
