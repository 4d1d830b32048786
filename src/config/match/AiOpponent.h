#pragma once

#include "config/ResourceIds.h"

// Whom a computer player pretends to be.
struct AiOpponent : Record {
    DESCRIBED(AiOpponent, Record)

    UniqueResourceId ResourceId;
    LocalizedStringKey DisplayNameKey;
    UniqueResourceReference TitleRef;
    std::string Image;
    uint32_t ContentPackIndex = 0;
};
