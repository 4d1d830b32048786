#pragma once

#include <string>
#include <vector>

#include "config/cards/CardSubtype.h"
#include "config/looks/CardSharedGraphics.h"
#include "engine/Asset.h"
#include "engine/draw/Texture.h"

// What a match shows of one player.
struct MatchPlayerData : Record {
    std::string Name;
    // The unique name of a title.
    std::string Title;
    bool isAIPlayer = false;
    int32_t Rank = 0;
    int32_t LegendRank = 0;
    std::string AvatarUniqueName;
    std::string AvatarUniqueVoName;
    // The portrait; without one the frame stays dark.
    Asset<Texture> Tex;
    std::vector<CardSubtype> DeckColorTypes;
    Ptr<::CardBackData> CardBackData;
};
