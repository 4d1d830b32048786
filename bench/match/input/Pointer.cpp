/*
 * Measures what pointer input and card highlights cost in a frame while an attack is dragged over
 * a crowded board. The attacker is pressed once before the loop and stays held, and each iteration
 * moves the mouse through 200 places between two lanes of the opponent. Only the update is timed,
 * not the moving of the mouse.
 */
#include <benchmark/benchmark.h>

#include "bench/engine/ThreadTime.h"
#include "match/input/pointer/PointerInput.h"
#include "tests/support/app/BoardPlayer.h"
#include "tests/support/app/TestTable.h"

// The mouse drags an attack back and forth over a full board. A frame of input may take 0.2 ms.
static void AimingOverAFullBoard(benchmark::State& state) {
    using Side = TestTable::Side;
    TestTable table({.IsTester = true});
    table.Begin({.Deck = "moss_pup", .OpponentDeck = "standing_stone"});
    table.PlayToTurn(1);
    for (Side side : {Side::Player, Side::Opponent}) {
        // `i % 2` deals the eight creatures to the two lanes in turn, four to each.
        for (int i = 0; i < 8; i++)
            table.Put("kettle_ram", side, i % 2);
        for (int i = 0; i < 4; i++)
            table.Put("weather_glass", side);
    }

    // In place of the scene's own, so that nothing else of the frame is measured.
    BoardPlayer::Controller()->SetEnabled(false);
    PointerInput pointer(BoardPlayer::Input(), {100, 6});
    auto update = [&] {
        pointer.Update();
        table.Board().Highlights.UpdateHighlightedCards();
    };
    const Vector2 attacker = BoardPlayer::PointOn(table.Cards(GameZoneName::CreatureBoard).front());
    // The pointer gets an update over the attacker before the press and another after it, so that
    // both are seen in order.
    table.MoveMouse(attacker);
    update();
    table.PressMouse(attacker);
    update();

    constexpr int Frames = 200;
    const Vector2 left = BoardPlayer::PointOn(CcgRpc::OTHER_LEFT_LANE);
    const Vector2 right = BoardPlayer::PointOn(CcgRpc::OTHER_RIGHT_LANE);
    double sum = 0;
    for (auto _ : state) {
        for (int frame = 0; frame < Frames; frame++) {
            // Runs from 0 to 199/200 of the way, then the next iteration starts at the left again.
            table.MoveMouse(Lerp(left, right, static_cast<float>(frame) / Frames));
            sum += Milliseconds(update);
        }
    }
    // If the drag had not begun or had ended, the figures would be those of mere hovering.
    if (pointer.State() != InputStateType::Dragging)
        state.SkipWithError("The attacker was not taken");
    state.counters["input, ms a frame"] = sum / static_cast<double>(state.iterations() * Frames);
}
BENCHMARK(AimingOverAFullBoard)->Iterations(3)->Unit(benchmark::kMillisecond);
