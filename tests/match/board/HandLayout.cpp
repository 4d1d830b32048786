/*
 * Checks the card positions HandLayout::Compute returns, with no board or running game. A table of
 * cases covers the rows by their outermost cards, and a second test looks at single cells of a
 * grid.
 */
#include "match/board/zones/HandLayout.h"

#include <gtest/gtest.h>

TEST(HandLayout, RowsStayCentredOrWithinTheirBounds) {
    using enum CardHandDisplayState;
    // Five cards at scale 0.8 lie 4 * 0.9 - 1 = 2.6 apart, twelve 4 * 0.76 - 1 = 2.04. Nine within
    // a width of 12 keep half a card free at both ends, so their centres span -4 to 4.
    const struct {
        const char* What;
        CardHandDisplayState State;
        float Scale, Left, Right;
        int Count;
        float FirstX, LastX;
    } cases[] = {
        {"centred, whatever the bounds", Centered, 1, -1, 1, 3, -3, 3},
        {"room to spare", Scaling, 1, -20, 20, 3, -3, 3},
        {"half a hand is spaced for half the shrinking", Scaling, 0.8f, -20, 20, 5, -5.2f, 5.2f},
        {"more than a full hand shrinks on", Scaling, 0.8f, -20, 20, 12, -11.22f, 11.22f},
        {"squeezed to the bounds' width", Scaling, 1, -6, 6, 9, -4, 4},
        {"pushed away from the right bound", Scaling, 1, -20, 2, 3, -8, -2},
        {"one card that is wider than the bounds", Scaling, 1, -1, 2, 1, 0, 0},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.What);
        HandLayout layout =
            HandLayout::Compute({.State = one.State, .CardScale = Vector3::One * one.Scale},
                                {.CardSize = {4, 0, 6}, .Left = one.Left, .Right = one.Right}, one.Count);
        ASSERT_EQ(std::ssize(layout.Targets), one.Count);
        EXPECT_NEAR(layout.Targets.front().x, one.FirstX, 0.001);
        EXPECT_NEAR(layout.Targets.back().x, one.LastX, 0.001);
    }
}

// Cards 4 wide with 1 between them step by 5, so four fill -7.5 to 7.5. Rows step by 6 + 1 = 7.
TEST(HandLayout, GridCentresEachOfItsRows) {
    HandLayout layout = HandLayout::Compute({.State = CardHandDisplayState::Grid, .CardSpacingX = 1, .HandOffsetZ = 1},
                                            {.CardSize = {4, 0, 6}}, 9);
    EXPECT_EQ(layout.Targets[0], Vector3(-7.5f, 0.1f, 0));
    EXPECT_EQ(layout.Targets[7], Vector3(7.5f, 0.1f, 7));
    EXPECT_EQ(layout.Targets[8], Vector3(0, 0.1f, 14));
}
