#include "config/cards/DeckInfo.h"

DESCRIBE(InfoBase) {
    FIELD(TypeName);
    FIELD(TypeNameHash);
}

DESCRIBE(DeckInfo::CardInfo) {
    FIELD(Id);
    FIELD(TypeName);
    FIELD(Count);
    FIELD(NumToGive);
}

DESCRIBE(DeckInfo) {
    FIELD(DisplayName);
    FIELD(DisplayNameLocKey);
    FIELD(DescriptionLocKey);
    FIELD(UnlockLocKey);
    FIELD(ArtTypeHash);
    FIELD(Cards);
    FIELD(DeckState);
    FIELD(StartsLocked);
    FIELD(IsProduction);
}

DESCRIBE(DeckArtData) {
    FIELD(ResourceId);
    FIELD(ContentPackIndex);
    FIELD(LargeImagePath);
    FIELD(CroppedImagePath);
    FIELD(ArenaClassId);
}
