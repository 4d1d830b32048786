#pragma once

// The time that a player has for a decision, in seconds.
struct TurnClock {
    // Shorter allowances are for answers during the other's turn.
    static constexpr float FullTurn = 60;

    // What remained when the clock was set.
    float Length = 0;
    // 0 = without limit.
    float InitialTimeAllowed = 0;
    float Passed = 0;
    // In game time.
    float SetAt = 0;

    float Remaining() const { return Length - Passed; }
    bool IsUp() const { return InitialTimeAllowed > 0 && Remaining() <= 0; }
    bool IsForAnswer() const { return InitialTimeAllowed < FullTurn; }
    // The share that is left of the last seconds, in which the timer is shown; above 1 before them.
    float Percent() const { return Remaining() / (IsForAnswer() ? 10.0f : 30.0f); }
};
