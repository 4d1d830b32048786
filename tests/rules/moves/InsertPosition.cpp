/*
 * Reads insert positions from JSON and evaluates them against one fixed board, so that a row's
 * result depends on its text alone. The answer is a lane and an index within that lane, or an
 * empty position when no place is found.
 */
#include "rules/moves/InsertPosition.h"

#include <gtest/gtest.h>

#include "base/Json.h"
#include "tests/support/rules/TestMatch.h"

// The left lane is full of rats, the right one holds a bear, which acts. {} is no place.
TEST(InsertPosition, FindsTheLaneThatContentMeans) {
    // The bear stands at {1, 0}, so {1, 1} is the place behind it, and {1, 0}, which Top asks for,
    // is the place before it.
    struct {
        const char* Position;
        GameZone::Position Expected;
    } cases[] = {
        {R"({"Type": "Constant", "Lane": "Right"})", {1, 1}},
        {R"({"Type": "Constant", "Lane": "Right", "InsertionType": "Top"})", {1, 0}},
        {R"({"Type": "Constant", "Lane": "Left"})", {}},
        {R"({"Type": "Constant", "Lane": "Left", "UseOtherLaneIfFull": true})", {1, 1}},
        {R"({"Type": "Random"})", {1, 1}},
        {R"({"Type": "Relative"})", {1, 1}},
        {R"({"Type": "Relative", "Comparison": "OtherLane"})", {}},
        {R"({"Type": "Relative", "Lhs": "Inciter", "UseOtherLaneIfFull": true})", {}},
        {R"({"Type": "Selected"})", {1, 1}},
        {R"({"Type": "Selected", "Comparison": "OtherLane"})", {}},
        {R"({"Type": "ByType", "LaneType": "Stealth"})", {1, 1}},
        {R"({"Type": "ByType", "LaneType": "Water", "UseOtherLaneIfFull": true})", {1, 1}},
    };
    TestMatch match;
    // Four rats leave no room in lane 0. With a free place there, Random could answer with either
    // lane.
    for (int i = 0; i < 4; i++)
        match.Put("Rat");
    ServerCard& bear = match.Put("Bear", GameZoneName::CreatureBoard, 1);
    // No Inciter is set here, so the row that starts from one finds no place, and
    // UseOtherLaneIfFull does not help it.
    CardConditionalArguments cards{.CardCatalog = &match.Cards,
                                   .SelfCard = &bear,
                                   .LaneDecision = {GameZoneName::CreatureBoard, match.Me.NetId, 1}};
    for (auto& [position, expected] : cases)
        EXPECT_EQ(Json::Read<InsertPosition>(position).EvaluateValue(cards, match.Me.NetId, GameZoneName::CreatureBoard,
                                                                     match.Generator),
                  expected)
            << position;
}
