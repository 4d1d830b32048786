/*
 * Lists the described fields of a preset deck and of the custom deck that holds presets of several
 * difficulties in Decks.
 */
#include "config/CustomDeck.h"

DESCRIBE(PresetDeck) {
    FIELD(Difficulty);
    FIELD(Cards, NotBinary);
    FIELD(HumanReadable, NotBinary);
}

DESCRIBE(CustomDeck) {
    FIELD(ResourceId);
    FIELD(RequiresCoverLane);
    FIELD(AvailableInPractice);
    FIELD(AvailableInArena);
    FIELD(Production);
    FIELD(AssignedCardBack);
    FIELD(OpponentName);
    FIELD(Colors);
    FIELD(DeckElo);
    FIELD(ValidAvatars);
    FIELD(Decks);
}
