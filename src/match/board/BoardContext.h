#pragma once

#include <cstdint>

// What lies at a point of the board.
struct BoardContext {
    bool overMyLaneLeft = false;
    bool overMyLaneRight = false;
    bool overOpponentLaneLeft = false;
    bool overOpponentLaneRight = false;
    bool overAnyLane = false;
    bool overMyHand = false;
    bool overMyPositionlessPlayArea = false;
    int32_t positionIndexMyLaneLeft = 0;
    int32_t positionIndexMyLaneRight = 0;
};
