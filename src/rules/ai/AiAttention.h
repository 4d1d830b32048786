#pragma once

#include <cstdint>

enum class DeckDifficulty : int32_t;

// What a computer player pays attention to. Each level overlooks less than the one before.
struct AiAttention {
    // Knows when one more magica is worth a use of the ring.
    bool UsesRing = false;
    // Spends its magica on the cards that are worth most together, not one after the other.
    bool PlansTurn = false;
    // Plays all attacks through before the first one, so that several bring down what none can alone.
    bool PlansAttacks = false;
    // Defends when the next blow could be the last.
    bool SeesDanger = false;
    // Thinks of how the opponent will attack next.
    bool ForeseesAnswer = false;
    // Counts each rune of the opponent's that it breaks as a small gain.
    bool MindsRunes = false;
    // Every level uses both. `play_decks` takes one away, to see what the opponent makes of an empty lane.
    bool UsesLeftLane = true;
    bool UsesRightLane = true;

    static AiAttention For(DeckDifficulty difficulty);
};
