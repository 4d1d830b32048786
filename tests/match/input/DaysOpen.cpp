#include "engine/GameTime.h"
#include "tests/match/input/InputTable.h"

// In a float, the seconds of a month go in steps of a quarter, and in 32 bits its milliseconds have no room.
TEST(DaysOpen, TurnsAndPressesKeepTheirTime) {
    TestTable table({.IsTester = true});
    GameTime::BeginFrame(30 * 86400.0);
    ASSERT_TRUE(table.Begin({.Deck = "moss_pup", .OpponentDeck = "standing_stone", .IsOpponentHuman = true}));
    ASSERT_TRUE(table.PlayToTurn(1));
    EXPECT_GT(table.Board().MatchUI->GetTurnTimingRemaining(PlayerControllerType::Player), 30);

    table.SetAttribute(TestTable::Side::Player, AttributeType::Mana, 12);
    const Vector2 card = BoardPlayer::PointOn(table.Give("kettle_ram"));
    for (const double pause : {0.6, 0.65, 0.7, 0.75, 0.8}) {
        table.MoveMouse(card);
        table.Run(pause);
        table.PressMouse(card);
        table.Run(0.1);
        table.ReleaseMouse(card);
        table.Run(0.2);
        EXPECT_EQ(InputTable::State(), InputStateType::Dragging);
        table.Click(card, MouseButton::Right);
    }
}
