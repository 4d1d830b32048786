#include "config/cards/DeckInfo.h"

DESCRIBE(InfoBase) {
    FIELDS(TypeName, TypeNameHash);
}

DESCRIBE(DeckInfo::CardInfo) {
    FIELDS(Id, TypeName, Count, NumToGive);
}

DESCRIBE(DeckInfo) {
    FIELDS(DisplayName, DisplayNameLocKey, DescriptionLocKey, UnlockLocKey, ArtTypeHash, Cards, DeckState, StartsLocked,
           IsProduction);
}

DESCRIBE(DeckArtData) {
    FIELDS(ResourceId, ContentPackIndex, LargeImagePath, CroppedImagePath, ArenaClassId);
}
