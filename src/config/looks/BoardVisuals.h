/*
 * Holds the asset paths with which the board shows each lane type. `FindLaneTypeVisual` picks the
 * entry, which then chooses its lasting effect by side.
 */
#pragma once

#include "config/ResourceIds.h"
#include "config/match/CardLaneType.h"
#include "config/match/GameZoneName.h"

// How the board shows a lane type. All texts are asset paths.
struct BoardLaneTypeVisual {
    DESCRIBED(BoardLaneTypeVisual)

    CardLaneType LaneType = CardLaneType::None;
    std::string AssetReference;
    std::string PlayCardFxAsset;
    std::string PersistentFxAssetLeft;
    std::string PersistentFxAssetRight;
    std::string GameHistorySmallImage;
    std::string GameHistoryLargeImage;

    // Empty for a position other than left or right, so test it before loading.
    std::string GetPersisteFxAssetPath(ClientGameZonePosition position) const;
};

struct BoardVisuals : Record {
    DESCRIBED(BoardVisuals, Record)

    std::vector<BoardLaneTypeVisual> LaneTypeVisuals;

    // Points into `LaneTypeVisuals`, so do not keep it across a change of that list; null when the
    // type has no entry.
    const BoardLaneTypeVisual* FindLaneTypeVisual(CardLaneType type) const;
};

// In reserve.
struct BoardBackgroundData : Record {
    DESCRIBED(BoardBackgroundData, Record)

    UniqueResourceId ResourceId;
    std::string ImagePath;
    LocalizedStringKey DisplayNameKey;
    uint32_t ContentPackIndex = 0;
};
