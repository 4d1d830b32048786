#pragma once

#include <vector>

#include "base/Fields.h"

ENUM(CardHandDisplayState, int32_t, Minimized, Grid, Scaling, Centered, CountOf);

struct CardHandDisplayStyle {
    DESCRIBED(CardHandDisplayStyle)

    CardHandDisplayState State = CardHandDisplayState::Scaling;
    Vector3 CardScale{1, 1, 1};
    // Below 0 the cards overlap.
    float CardSpacingX = -1;
    float CardSpacingY = 0.1f;
    float CardSpacingZ = 0;
    // In a grid it is the gap between two rows.
    float HandOffsetZ = 0;
    float CardRotationZ = 0;
    float CardRotationX = 0;
    float ZOffset = 0;
    bool allowInspection = true;
};

// Where the cards of a hand belong.
struct HandLayout {
    // A `Scaling` hand of so many cards has exactly the style's scale; a smaller hand has larger cards.
    static constexpr int MaxHandSize_ = 10;

    struct Room {
        Vector3 Origin;
        // The size of a card at scale 1.
        Vector3 CardSize;
        // A `Scaling` hand stays between them.
        float Left = 0;
        float Right = 0;
        int GridColumns = 4;
    };

    std::vector<Vector3> Targets;
    Vector3 CardScale;
    // The width of a hand that lies in a single row.
    float Width = 0;
    float CentreX = 0;

    static HandLayout Compute(const CardHandDisplayStyle& style, const Room& room, int cardCount);
};
