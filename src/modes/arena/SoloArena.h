#pragma once

#include <vector>

#include "modes/arena/ArenaState.h"

class ArenaBossCoin;
class ArenaChalkLine;
class ArenaMatchCoin;
class ArenaOpponentCoin;
class ArenaWinCoin;

// The arena against the computer: a coin for each opponent, to be played in any order, and the boss after all of them.
class SoloArena : public ArenaState {
    DESCRIBED(SoloArena, ArenaState)

public:
    // The player's run; may be none.
    static Run GetSoloArenaInstanceData();

private:
    const Kind& OwnKind() const override;
    void Created() override;
    void ShowRankCoin() override;
    void HandleScreenChosen(const Run& run) override;
    void Announce(ArenaAudioTriggerType line) override;
    void ClearTable() override;

    struct CoinOptions {
        bool AllowCoinClick = false;
        bool ToggleBossLock = false;
    };
    void UpdateReadyForMatchUi(const Run& run) override;
    void UpdateOpponentCoins(const Run& run, CoinOptions options);
    Routine ShowOpponentsWinAfterEnterAnimFinishes(Run run, bool comesFromDraft);
    // Turns the coin of the match that was just won, which shows its star then.
    void CelebrateWin(const Run& run);
    void UpdateDefaultOpponentSelection(bool showBossUnlockAnim);

    bool IgnoreCoinPresses() const;
    void HandleOpponentCoinPressed(size_t coinIndex);
    void HandleBossCoinPressed();
    void Choose(ArenaMatchCoin& coin);
    void HandlePlayButtonPressed() override { RequestMatch(_selectedMatchOrderIndex); }
    void HandleMatchRequested() override;
    Routine WaitForMatch();

    Routine PlayEndSequence(Run run, RoutineWait profileNews) override;
    Routine DestroyBoss();
    Routine DoEndSequenceRankUpgrade(int32_t actualRank);
    Routine RemoveUnbeatenCoins(Run run);
    Routine CollectBeatenCoins(Run run);

    float _timeUntilRewardsVisible = 1;
    // The share of a coin's flight after which the next one starts.
    float _winAnimOverlap = 0.85f;

    std::vector<Ref<ArenaOpponentCoin>> _arenaOpponentCoins;
    Ref<ArenaBossCoin> _arenaBossCoin;
    Ref<ArenaWinCoin> _winCoin;
    Ref<ArenaChalkLine> _chalkLine;
    int32_t _selectedMatchOrderIndex = 0;
    ArenaPhase _lastShownPhase = ArenaPhase::ClassSelection;
};
