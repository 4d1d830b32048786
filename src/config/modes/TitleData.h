#pragma once

#include "config/ResourceIds.h"
#include "config/cards/CardRarity.h"

// A title that a player can earn and show.
struct TitleData : Record {
    DESCRIBED(TitleData, Record)

    UniqueResourceId ResourceId;
    LocalizedStringKey Title;
    LocalizedStringKey Description;
    CardRarity Rarity = CardRarity::Common;
    // Until earned.
    bool Hidden = false;
};
