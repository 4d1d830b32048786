#pragma once

#include "menu/State.h"
#include "services/features/progress/Rewards.h"
#include "store/rewards/RewardsStateOrigin.h"
#include "ui/windows/UiInputController.h"

class RewardContainer;
class Rewards3d;
class RewardsWin;

// Hands out what the player has earned. `InfoFor` tells what, and where the way leads on.
class RewardsState : public State, public UiInputController::EscHandler {
    DESCRIBED(RewardsState, State)

public:
    NESTED_ENUM(RewardDisplayMode, int32_t, Standard, SoloArena, VsArena, SeasonRollover, BalanceChange, Events, All);

    static StateInfo InfoFor(RewardDisplayMode displayMode, RewardsStateOrigin origin = RewardsStateOrigin::Unknown);
    static std::vector<RewardSource> GetRewardSources(RewardDisplayMode displayMode);
    // Whether something that this mode shows waits to be opened.
    static bool ShouldEnterRewardsState(const Ref<Rewards>& rewards, RewardDisplayMode displayMode);

    bool OnBack() override;
    // Else the options would open.
    bool HandleEscape() override { return true; }

private:
    enum class CompletionDestination { Onboarding, MainMenu, Story, SoloArena, VersusArena, Events };
    enum class ExitMode { CompletionDestination, PackOpenState };

    void Created() override;
    void Enabled() override;
    void Disabled() override;

    CompletionDestination ChooseDestination() const;
    void HandleWindowLoaded(SceneObject& window);
    Routine WaitForRewards();
    void PlayArenaAnnouncer() const;

    void HandleOnRewardOpened(RewardContainer& container);
    Routine ShowLongWait();
    Routine ExplainCurrencies(bool hasGems, bool hasTickets);
    void AllowAdvance();
    Routine AllowLeaving();
    void HandleOnNext();
    void HandleOnCheatAll();
    void HandleOnDefaultSelectableRewardReady(const Ref<Selectable>& rewardItem,
                                              const std::vector<Ref<Selectable>>& bottomRow);

    // Leaves the screen. A new quest is shown before, if there is one.
    Routine GoOn();
    Routine TryShowNewOnboardingQuest();
    void ExitState(ExitMode exitMode);
    Routine Leave(ExitMode exitMode);
    void ClearTable();
    void GoToDestination();

    Ref<Rewards3d> _rewards3d;

    RewardDisplayMode _displayMode = RewardDisplayMode::Standard;
    RewardsStateOrigin _origin = RewardsStateOrigin::Unknown;
    Ref<RewardsWin> _rewardsWin;
    CompletionDestination _completionDestination = CompletionDestination::MainMenu;
    bool _isExiting = false;
    // Claimed on this visit. The list of the service changes only later.
    std::vector<RewardId> _claimed;
    int _unanswered = 0;
    RoutineHandle _waiting;
};
