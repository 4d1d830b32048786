#include "config/looks/BoardVisuals.h"

#include <algorithm>

DESCRIBE(BoardLaneTypeVisual) {
    FIELDS(LaneType, AssetReference, PlayCardFxAsset, PersistentFxAssetLeft, PersistentFxAssetRight,
           GameHistorySmallImage, GameHistoryLargeImage);
}

DESCRIBE(BoardVisuals) {
    FIELD(LaneTypeVisuals);
}

DESCRIBE(BoardBackgroundData) {
    FIELDS(ResourceId, ImagePath, DisplayNameKey, ContentPackIndex);
}

std::string BoardLaneTypeVisual::GetPersisteFxAssetPath(ClientGameZonePosition position) const {
    switch (position) {
        case ClientGameZonePosition::Left:
            return PersistentFxAssetLeft;
        case ClientGameZonePosition::Right:
            return PersistentFxAssetRight;
    }
    return {};
}

const BoardLaneTypeVisual* BoardVisuals::FindLaneTypeVisual(CardLaneType type) const {
    auto found = std::ranges::find(LaneTypeVisuals, type, &BoardLaneTypeVisual::LaneType);
    return found == LaneTypeVisuals.end() ? nullptr : &*found;
}
