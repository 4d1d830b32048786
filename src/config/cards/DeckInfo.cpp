/*
 * Lists the described fields of deck records and deck art; `DeckInfo` names only what it adds to
 * `InfoBase`.
 */
#include "config/cards/DeckInfo.h"

DESCRIBE(InfoBase, TypeName, TypeNameHash);
DESCRIBE(DeckInfo::CardInfo, Id, TypeName, Count, NumToGive);
DESCRIBE(DeckInfo, DisplayName, DisplayNameLocKey, DescriptionLocKey, UnlockLocKey, ArtTypeHash, Cards, DeckState,
         StartsLocked, IsProduction);
DESCRIBE(DeckArtData, ResourceId, ContentPackIndex, LargeImagePath, CroppedImagePath, ArenaClassId);
