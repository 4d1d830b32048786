#pragma once

#include <vector>

#include "modes/arena/ArenaState.h"

class ArenaOpponentCoin;

// The arena against other players: one unknown opponent after another, and a coin for each that was beaten.
class VersusArena : public ArenaState {
    DESCRIBED(VersusArena, ArenaState)

public:
    // The player's run; may be none.
    static Run GetVersusArenaInstanceData();
    Routine StartExiting(std::string newState) override;

private:
    const Kind& OwnKind() const override;
    void Created() override;
    // Keeps the coin hidden: in this arena the windows show a rank.
    void ShowRankCoin() override;
    void ClearTable() override;

    void UpdateReadyForMatchUi(const Run& run) override { ShowTable(run, false); }
    void ShowTable(const Run& run, bool isMatchSeeking);
    void ShowCoins(const Run& run, bool isMatchSeeking);
    Routine ShowOpponentsWinWhenEntered(Run run, bool isMatchSeeking);

    void HandlePlayButtonPressed() override;
    void HandleMatchRequested() override;
    Routine UpdateSeekStatusUI();
    void HandleCancelButtonPressed();
    void EndSearch();
    // Ends the search for an opponent without showing that.
    void GiveUpSearch();

    Routine PlayEndSequence(Run run, RoutineWait profileNews) override;
    void HandleCoinKeyframe(int32_t coinIndex);
    Routine WaitToFinishCompleteAnim();
    Routine ShowTopTierResult();

    Ref<ArenaOpponentCoin> _arenaOpponentCoin;
    std::vector<Ref<ArenaOpponentCoin>> _defeatedOpponentCoins;

    // The run for which an opponent is looked for.
    Run _seekingRun;
    RoutineHandle _seekStatus;
};
