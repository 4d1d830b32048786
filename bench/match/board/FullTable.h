/*
 * Brings a test match to its first turn and then puts the same crowded board on the table for both
 * sides, so that benchmarks have a heavy scene to measure. It returns false if the match does not
 * get that far, and then no cards have been added.
 */
#pragma once

#include <iterator>

#include "match/board/PerPlayer.h"
#include "tests/support/app/TestTable.h"

// 16 creatures with statuses, 8 supports, two hands of 10, and weather on both lanes.
inline bool Fill(TestTable& table) {
    if (!table.Begin({.Scenario = "two_weathers"}) || !table.PlayToTurn(1))
        return false;
    const char* creatures[] = {"ink_sprite",  "old_stump",     "night_lynx",    "iron_oak",
                               "bell_warden", "leech_blossom", "otter_courier", "standing_stone"};
    const char* supports[] = {"weather_glass", "forge_song", "smugglers_cellar", "chapel_candles"};
    for (PlayerControllerType side : BothPlayers) {
        for (int i = 0; i < 8; i++)
            table.Put(creatures[i], side, i / 4);
        for (const char* support : supports)
            table.Put(support, side);
        // Tops the hand up to 10 from what it holds: with 4 cards it adds creatures 4 to 7, then 0
        // and 1.
        for (size_t held = table.Cards(GameZoneName::Hand, side).size(); held < 10; held++)
            table.Give(creatures[held % std::size(creatures)], side);
    }
    table.SetAttribute(PlayerControllerType::Player, AttributeType::Mana, 12);
    table.Run(4);
    table.TakePicture("FullBoard");
    return true;
}
