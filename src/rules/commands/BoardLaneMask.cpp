/*
 * Keeps sets of lanes as bits of one integer and translates between lane indices, bits and the
 * lane targets of the protocol. Whatever takes a plain lane index goes through `BitOf`, which
 * alone checks the range, while the conversions at the end work on the four lanes of the board and
 * answer anything else with `Invalid` or `None`.
 */
#include "rules/commands/BoardLaneMask.h"

#include <string>

#include "base/Log.h"

static constexpr int32_t MaxLanes = 32;
static constexpr const char* TooManyLanes =
    " Error: We can't handle more than 32 lanes. We compress the lanes into a 32 bit integer value for network "
    "messages.";

static int32_t BitOf(int32_t laneIndex, const char* operation) {
    // The shift is unsigned because lane 31 needs the sign bit. An index out of range yields 0,
    // which adds nothing, clears nothing and tests as not set.
    if (laneIndex < MaxLanes)
        return laneIndex < 0 ? 0 : static_cast<int32_t>(1u << laneIndex);
    Log::Error(std::string(operation) + TooManyLanes);
    return 0;
}

int32_t BoardLaneMaskUtilities::ConvertLaneIndexToMaskValue(int32_t laneIndex) {
    return BitOf(laneIndex, "ConvertLaneIndexToMaskValue");
}

void BoardLaneMaskUtilities::AddLaneIndexToMask(BoardLaneMask& mask, int32_t laneIndex) {
    mask.Value |= BitOf(laneIndex, "ConvertLaneIndexToMask");
}

void BoardLaneMaskUtilities::ClearLaneIndexOnMask(BoardLaneMask& mask, int32_t laneIndex) {
    mask.Value &= ~BitOf(laneIndex, "ConvertLaneIndexToMask");
}

void BoardLaneMaskUtilities::AddLaneToMask(BoardLaneMask& mask, BoardLaneMask::Bit bit) {
    mask.Value |= static_cast<int32_t>(bit);
}

bool BoardLaneMaskUtilities::IsLaneSet(BoardLaneMask mask, int32_t laneIndex) {
    return (mask.Value & ConvertLaneIndexToMaskValue(laneIndex)) != 0;
}

bool BoardLaneMaskUtilities::IsLaneSet(BoardLaneMask mask, BoardLaneMask::Bit bit) {
    auto bits = static_cast<int32_t>(bit);
    // Without the first check, `None` would count as set in every mask.
    return bits != 0 && (mask.Value & bits) == bits;
}

bool BoardLaneMaskUtilities::AreAnyLanesSet(BoardLaneMask mask) {
    return mask.Value != 0;
}

BoardLaneMask::Bit BoardLaneMaskUtilities::FindFirstSet(BoardLaneMask mask) {
    constexpr int32_t AllOfBoard = (1 << static_cast<int32_t>(BoardLaneMask::Index::Count)) - 1;
    const int32_t ofBoard = mask.Value & AllOfBoard;
    // A number and its negative share only the lowest set bit. A mask of 28 is cut to 12 by
    // `AllOfBoard`, and 12 & -12 gives 4, which is `OtherLeft`.
    return static_cast<BoardLaneMask::Bit>(ofBoard & -ofBoard);
}

BoardLaneMask::Index BoardLaneMaskUtilities::ConvertBitToIndex(BoardLaneMask::Bit bit) {
    switch (bit) {
        case BoardLaneMask::Bit::MyLeft:
            return BoardLaneMask::Index::MyLeft;
        case BoardLaneMask::Bit::MyRight:
            return BoardLaneMask::Index::MyRight;
        case BoardLaneMask::Bit::OtherLeft:
            return BoardLaneMask::Index::OtherLeft;
        case BoardLaneMask::Bit::OtherRight:
            return BoardLaneMask::Index::OtherRight;
        default:
            return BoardLaneMask::Index::Invalid;
    }
}

BoardLaneMask::Bit BoardLaneMaskUtilities::ConvertIndexToBit(BoardLaneMask::Index index) {
    // The range is checked before the shift, since shifting by a negative index is undefined.
    if (index < BoardLaneMask::Index::MyLeft || index >= BoardLaneMask::Index::Count)
        return BoardLaneMask::Bit::None;
    return static_cast<BoardLaneMask::Bit>(1 << static_cast<int32_t>(index));
}

// `OtherRight` has index 3 and becomes target 4; `None` or several bits at once give `Invalid`,
// -1, and so target 0.
CcgRpc::BoardLaneTarget BoardLaneMaskUtilities::ConvertBitToLaneTarget(BoardLaneMask::Bit bit) {
    // Targets are numbered like the lanes, from 1 on.
    return static_cast<CcgRpc::BoardLaneTarget>(static_cast<int32_t>(ConvertBitToIndex(bit)) + 1);
}
