#pragma once

#include <cstdint>

#include "config/match/MatchMode.h"
#include "rules/host/GameState.h"
#include "rules/state/MatchLists.h"

struct GameProperties;
struct TurnState;

// How long whoever acts may think. Nested states of one player share a clock; time that is left passes to the other
// player as a bonus.
class TurnTimer {
public:
    static constexpr int32_t MaxBonusMilliseconds_ = 60000;

    void SetTimes(const GameProperties& times) { _gameProperties = &times; }
    void SetUseChallengeTurnTimers(bool use) { _usingChallengeTurnTimers = use; }
    void SetPaused(bool isPaused) { _debugPauseTurn = isPaused; }

    // `below` is the state that this one is put on; the first of a turn has none.
    void Start(TurnState& state, TurnState* below);
    // What the state has left goes to the one that it uncovers, or to the next turn.
    void Finish(const TurnState& state, TurnState* below);

    static int32_t CalcUnusedBonusMilliseconds(const TurnState* turnState);
    // The player has seen what came before, and has the usual time from now on.
    static void DropBonus(TurnState& state);

    bool IsUsingTimeLimits(PlayerSpan players, MatchType matchType, GamePhase phase) const;
    int32_t GetInitialMilliseconds(const TurnState& state, const PlayerState& player) const;
    int32_t GetTimeRemainingMilliseconds(const TurnState& state, const PlayerState& player,
                                         bool includeLatencySlop) const;
    // Whether the clients must hear now how much is left. They are warned once that it runs out.
    static bool TakeUpdate(TurnState& state, int32_t remaining);

private:
    const GameProperties* _gameProperties = nullptr;
    // For the next turn.
    int32_t _bonusMillisecondTransfer = 0;
    bool _usingChallengeTurnTimers = false;
    bool _debugPauseTurn = false;
};
