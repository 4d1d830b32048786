/*
 * Feeds the board one random pointer gesture per call: a click, tap, drag, hover, or a press or
 * release on its own. Because a press and its release are separate draws, a caller that repeats
 * this gets presses that overlap with moves and drags.
 */
#pragma once

#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "match/input/pointer/PointerInput.h"
#include "tests/support/app/TestTable.h"

// Does anything with the mouse or a finger, on a card of the board or elsewhere; a button may stay down.
inline void PressWildly(TestTable& table, RandomIntegerGenerator& chance) {
    auto anyPoint = [&] {
        const auto cards = TestTable::Board().GatherAllCards();
        const Vector3 at = cards[size_t(chance.GenerateInRange(0, int(cards.size()) - 1))]->Transform().Position();
        // Two draws in three aim at the card picked above, which needs at least one card on the
        // board. The third takes a point within the first eight tenths of the screen's height.
        return chance.GenerateInRange(0, 2) > 0 ? Vector2(TestTable::Board().InputCamera->WorldToScreen(at))
                                                : Vector2{float(chance.GenerateInRange(0, Screen::Width())),
                                                          float(chance.GenerateInRange(0, Screen::Height() * 8 / 10))};
    };
    const Vector2 point = anyPoint();
    switch (chance.GenerateInRange(0, 11)) {
        case 0:
            return table.Click(point, MouseButton::Right);
        case 1:
            return table.Tap(point);
        case 2:
        case 3:
            table.MoveMouse(point);
            table.Step();
            return table.Drag(point, anyPoint());
        case 4:
            return table.PressMouse(point);
        case 5:
            return table.ReleaseMouse(point);
        case 6:
            return table.Click(point);
        // Draws 7 to 11 land here, so five calls in twelve merely move the mouse.
        default:
            table.MoveMouse(point);
    }
}
