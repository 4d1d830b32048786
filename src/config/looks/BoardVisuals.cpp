#include "config/looks/BoardVisuals.h"

#include <algorithm>

DESCRIBE(BoardLaneTypeVisual) {
    FIELD(LaneType);
    FIELD(AssetReference);
    FIELD(PlayCardFxAsset);
    FIELD(PersistentFxAssetLeft);
    FIELD(PersistentFxAssetRight);
    FIELD(GameHistorySmallImage);
    FIELD(GameHistoryLargeImage);
}

DESCRIBE(BoardVisuals) {
    FIELD(LaneTypeVisuals);
}

DESCRIBE(BoardBackgroundData) {
    FIELD(ResourceId);
    FIELD(ImagePath);
    FIELD(DisplayNameKey);
    FIELD(ContentPackIndex);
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
