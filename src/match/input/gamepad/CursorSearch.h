#pragma once

#include <functional>

#include "base/Math.h"
#include "engine/Ref.h"
#include "match/input/gamepad/GamepadRecords.h"

class BoardState;
class Card3D;
class IClientGameZone;

namespace GamepadBoardInput {

// `None` for all but creature lanes.
BoardLaneMask::Bit ConvertClientGameZoneToBoardLaneMaskBit(const IClientGameZone& zone);
// None for no lane.
Ref<IClientGameZone> FindCreatureLane(const BoardState& board, BoardLaneMask::Bit lane);
// The cursor that stands on a lane, and the lane on which one stands.
Cursor CursorOn(BoardLaneMask::Bit lane);
BoardLaneMask::Bit LaneOf(InputZone band, ClientGameZonePosition side);

// Finds the way from card to card and from lane to lane by where they are on the screen.
class CursorSearch {
public:
    // Whether the cursor may stand on a card.
    using Filter = std::function<bool(const Card3D&)>;

    CursorSearch(const BoardState& board, Filter isValid, BoardLaneMask validLanes = {})
        : _board(board), _isValid(std::move(isValid)), _validLanes(validLanes) {}

    // Nowhere when there is nothing in that direction, or the press has none.
    Cursor ButtonPressToNextCursorPosition(const Cursor& cursor, ButtonPress button) const;
    // Where the cursor belongs now: on its card, or, when that has left, on the one that is nearest to its place.
    Cursor FindIdleSelection(const Cursor& cursor, const CursorMemory& memory) const;

private:
    struct PermissibleCard {
        Cursor Place;
        // In heights of the screen.
        float ScreenX;
    };
    using Cards = std::vector<PermissibleCard>;

    struct Start {
        InputZone Band;
        ClientGameZonePosition Side;
        CardNetUid Card;
        float ScreenX;
    };

    Cards GatherCards(InputZone band) const;
    float ScreenXOf(const Vector3& position) const;
    bool IsValidLane(InputZone band, ClientGameZonePosition side) const;
    // Directions are -1, 0 or 1; the bands count downwards.
    Cursor SearchVertically(const Start& start, int down, int right) const;
    Cursor SearchSideways(const Start& start, int right) const;
    static const PermissibleCard* FindNearest(const Cards& cards, float fromX, int right, float margin);
    static Cursor FindClosestToSlot(const Cards& cards, const Cursor& slot);

    const BoardState& _board;
    Filter _isValid;
    BoardLaneMask _validLanes;
};

}  // namespace GamepadBoardInput
