/*
 * Turns a style, the room on the table and a number of cards into one scale and a resting place
 * for each card. It keeps no state and moves nothing itself. Compute chooses between a grid and a
 * single row; the row helpers work along x only, with `FirstX` as the centre of the first card.
 */
#include "match/board/zones/HandLayout.h"

#include <algorithm>

DESCRIBE(CardHandDisplayStyle, State, CardScale, CardSpacingX, CardSpacingY, CardSpacingZ, HandOffsetZ, CardRotationZ,
         CardRotationX, ZOffset, allowInspection);

namespace {

struct Row {
    float FirstX;
    float StepX;
    float Width;
};

Row CentredRow(float centreX, float cardWidth, float spacing, int count) {
    float width = ((cardWidth + spacing) * static_cast<float>(count)) - spacing;
    return {centreX - (width / 2) + (cardWidth / 2), cardWidth + spacing, width};
}

// The style's spacing can only shrink here: six cards of width 2 in a room of 10 get (10 - 12) / 5
// = -0.4, so they overlap and fill it exactly. A single card has no gap to divide by.
Row BoundedRow(const HandLayout::Room& room, float cardWidth, float spacing, int count) {
    float available = room.Right - room.Left;
    if (count > 1)
        spacing =
            std::min(spacing, (available - (cardWidth * static_cast<float>(count))) / static_cast<float>(count - 1));
    Row row = CentredRow(room.Origin.x, cardWidth, spacing, count);
    // A row that is pushed away from the right bound ends half a card before it.
    if (room.Right - room.Origin.x < row.Width / 2)
        row.FirstX = room.Right - row.Width;
    return row;
}

std::vector<Vector3> GridTargets(const CardHandDisplayStyle& style, const HandLayout::Room& room, int cardCount) {
    Vector3 size = room.CardSize.ScaledBy(style.CardScale);
    int columns = std::max(room.GridColumns, 1);
    std::vector<Vector3> targets;
    for (int i = 0; i < cardCount; i++) {
        int line = i / columns;
        // The last line may be short and is centred by itself: 6 cards in 4 columns give lines of
        // 4 and 2.
        Row row =
            CentredRow(room.Origin.x, size.x, style.CardSpacingX, std::min(columns, cardCount - (line * columns)));
        targets.emplace_back(row.FirstX + (row.StepX * static_cast<float>(i % columns)),
                             room.Origin.y + style.CardSpacingY,
                             room.Origin.z + style.ZOffset + ((size.z + style.HandOffsetZ) * static_cast<float>(line)));
    }
    return targets;
}

}  // namespace

HandLayout HandLayout::Compute(const CardHandDisplayStyle& style, const Room& room, int cardCount) {
    if (style.State == CardHandDisplayState::Grid)
        return {GridTargets(style, room, cardCount), style.CardScale};

    bool isScaling = style.State == CardHandDisplayState::Scaling;
    float fullness = static_cast<float>(cardCount) / MaxHandSize_;
    // With a style scale of 0.6, five cards get 0.8 and ten get 0.6; beyond ten the cards go on
    // shrinking. The card width below depends on it.
    Vector3 scale = isScaling ? Vector3::One - ((Vector3::One - style.CardScale) * fullness) : style.CardScale;
    float cardWidth = room.CardSize.x * scale.x;
    Row row = isScaling ? BoundedRow(room, cardWidth, style.CardSpacingX, cardCount)
                        : CentredRow(room.Origin.x, cardWidth, style.CardSpacingX, cardCount);

    Vector3 first{row.FirstX, room.Origin.y, room.Origin.z + style.ZOffset + style.HandOffsetZ};
    Vector3 step{row.StepX, style.CardSpacingY * (isScaling ? scale.y : 1), style.CardSpacingZ};
    // `CentreX` is the middle between the first and the last card, which is not the origin when
    // the row was pushed left.
    HandLayout layout{.CardScale = scale, .Width = row.Width, .CentreX = row.FirstX + ((row.Width - cardWidth) / 2)};
    for (int i = 0; i < cardCount; i++)
        layout.Targets.push_back(first + (step * static_cast<float>(i)));
    return layout;
}
