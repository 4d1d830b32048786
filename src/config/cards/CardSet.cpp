#include "config/cards/CardSet.h"

DESCRIBE(CardSet) {
    FIELDS(Name, DisplayName, Cards, ContentPackIndex, DisplayAsPromo, DisplayIcon);
}

DESCRIBE(ContentPack) {
    FIELDS(name, directory, state, packIndex);
}
