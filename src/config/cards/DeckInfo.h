#pragma once

#include "config/ResourceIds.h"

struct InfoBase : Record {
    DESCRIBED(InfoBase, Record)

    std::string TypeName;
    // The hash of the name.
    int32_t TypeNameHash = 0;
};

// A deck that players can own as a whole.
struct DeckInfo : InfoBase {
    DESCRIBED(DeckInfo, InfoBase)
    NESTED_ENUM(State, int32_t, Unknown, Valid, Invalid, Illegal);

    struct CardInfo {
        DESCRIBED(CardInfo)

        // 0: the card is found by `TypeName`.
        int32_t Id = 0;
        std::string TypeName;
        int32_t Count = 0;
        int32_t NumToGive = -1;
    };

    std::string DisplayName;
    std::string DisplayNameLocKey;
    std::string DescriptionLocKey;
    std::string UnlockLocKey;
    int32_t ArtTypeHash = 0;
    std::vector<CardInfo> Cards;
    State DeckState = State::Unknown;
    bool StartsLocked = false;
    bool IsProduction = false;
};

struct DeckArtData : Record {
    DESCRIBED(DeckArtData, Record)

    UniqueResourceId ResourceId;
    uint32_t ContentPackIndex = 0;
    std::string LargeImagePath;
    std::string CroppedImagePath;
    UniqueResourceReference ArenaClassId;
};
