#pragma once

#include <cstdint>

#include "base/Enum.h"
#include "match/protocol/Messages.h"

// A set of board lanes, one bit for each lane index. The bits also name the lanes as the acting player sees them.
struct BoardLaneMask {
    NESTED_ENUM(Bit, int32_t, None = 0, MyLeft = 1, MyRight = 2, OtherLeft = 4, OtherRight = 8, First = 1, Last = 8);
    NESTED_ENUM(Index, int32_t, Invalid = -1, MyLeft = 0, MyRight = 1, OtherLeft = 2, OtherRight = 3, Count = 4);

    int32_t Value = 0;

    friend bool operator==(const BoardLaneMask&, const BoardLaneMask&) = default;
};

// At most 32 lanes fit; a higher index is logged and changes nothing, a negative one is passed over.
namespace BoardLaneMaskUtilities {

int32_t ConvertLaneIndexToMaskValue(int32_t laneIndex);
void AddLaneIndexToMask(BoardLaneMask& mask, int32_t laneIndex);
void ClearLaneIndexOnMask(BoardLaneMask& mask, int32_t laneIndex);
void AddLaneToMask(BoardLaneMask& mask, BoardLaneMask::Bit bit);

bool IsLaneSet(BoardLaneMask mask, int32_t laneIndex);
// True when the mask has all bits of `bit`.
bool IsLaneSet(BoardLaneMask mask, BoardLaneMask::Bit bit);
bool AreAnyLanesSet(BoardLaneMask mask);
// The lowest bit that is set for one of the four lanes of the board, or `None`.
BoardLaneMask::Bit FindFirstSet(BoardLaneMask mask);

// These know single lanes of the board only.
BoardLaneMask::Index ConvertBitToIndex(BoardLaneMask::Bit bit);
BoardLaneMask::Bit ConvertIndexToBit(BoardLaneMask::Index index);
CcgRpc::BoardLaneTarget ConvertBitToLaneTarget(BoardLaneMask::Bit bit);

}  // namespace BoardLaneMaskUtilities
