#include "config/cards/CardSet.h"

DESCRIBE(CardSet) {
    FIELD(Name);
    FIELD(DisplayName);
    FIELD(Cards);
    FIELD(ContentPackIndex);
    FIELD(DisplayAsPromo);
    FIELD(DisplayIcon);
}

DESCRIBE(ContentPack) {
    FIELD(name);
    FIELD(directory);
    FIELD(state);
    FIELD(packIndex);
}
