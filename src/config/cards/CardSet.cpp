/*
 * Lists the described fields of card sets and content packs.
 */
#include "config/cards/CardSet.h"

DESCRIBE(CardSet, Name, DisplayName, Cards, ContentPackIndex, DisplayAsPromo, DisplayIcon);
DESCRIBE(ContentPack, name, directory, state, packIndex);
