#pragma once

#include <optional>

#include "base/Enum.h"
#include "config/match/MatchIds.h"
#include "engine/Ref.h"

class Card3D;

ENUM(InputStateType, int32_t, None, LogPreview, HandFocus, BoardFocus, AvatarFocus, Discarding, Dragging, Targeting,
     Betraying, MulliganFocus);

// Where a gesture of the pointer stands. A new state means that there is none.
struct InputState {
    struct Focus {
        CardNetUid FocusCardId;
        double InitialUnscaledTime = 0;
    };

    // What is known of a decision before its gesture ends.
    struct Command {
        CardNetUid SourceCardId = {};
        // The creature that an item goes on.
        CardNetUid EquipCardId = {};
        int32_t LaneIndex = 0;
        int32_t SlotIndex = 0;
    };

    InputStateType State = InputStateType::None;
    Focus FocusContext = {};
    Command CommandContext = {};
    // The last card that was to be shown large, also while that waits.
    Ref<Card3D> ActivePreview = {};
    // The lower half of a double card, if that is pointed at.
    Ref<Card3D> ActivePreviewHalf = {};
    // The dragged card has left the area in which it goes back to the hand.
    bool IsOutsideReturnToHandBounds = false;
    // The lane under the pointer, while it keeps the dragged card out.
    std::optional<int32_t> RefusingLane = {};
};

// How long the pointer rests on a card before it is shown large, in seconds.
inline constexpr float RestInspectionTimeThreshold_ = 0.4f;
