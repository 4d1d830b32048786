/*
 * Describes the records for the look of the board and picks a visual by lane type, then a path by
 * side.
 */
#include "config/looks/BoardVisuals.h"

#include "base/Lists.h"

DESCRIBE(BoardLaneTypeVisual, LaneType, AssetReference, PlayCardFxAsset, PersistentFxAssetLeft, PersistentFxAssetRight,
         GameHistorySmallImage, GameHistoryLargeImage);
DESCRIBE(BoardVisuals, LaneTypeVisuals);
DESCRIBE(BoardBackgroundData, ResourceId, ImagePath, DisplayNameKey, ContentPackIndex);

std::string BoardLaneTypeVisual::GetPersisteFxAssetPath(ClientGameZonePosition position) const {
    switch (position) {
        case ClientGameZonePosition::Left:
            return PersistentFxAssetLeft;
        case ClientGameZonePosition::Right:
            return PersistentFxAssetRight;
    }
    // Reached for a position that is neither left nor right; the empty path means that there is no
    // effect for it.
    return {};
}

const BoardLaneTypeVisual* BoardVisuals::FindLaneTypeVisual(CardLaneType type) const {
    // The first entry of that type wins.
    return Lists::Find(LaneTypeVisuals, type, &BoardLaneTypeVisual::LaneType);
}
