#pragma once

#include <optional>

#include "menu/State.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/settings/SettingsData.h"
#include "ui/windows/UiInputController.h"

class EndGameWin;
struct ClientMatchRequest;
struct ClientMatchRequestResult;

// What follows a match: its result, the experience, quests and rank, and then the screen that is due.
class EndGameState : public State, public UiInputController::EscHandler {
    DESCRIBED(EndGameState, State)

public:
    bool HandleEscape() override { return true; }

private:
    void Enabled() override;
    void Disabled() override;

    Routine Run(SettingsData::EndGameType result);
    // Ends when the player has left the window.
    Routine ShowGain(Ref<EndGameWin> window, SettingsData::EndGameType result);
    Routine WaitForRewards();
    Routine ShowQuestProgress();
    Routine ShowRankedResult();
    void DetermineNextState();
    void RequestRetry();
    void HandleRetryAnswered(const ClientMatchRequest& request, const ClientMatchRequestResult& answer);
    Routine WaitForRetriedMatch();
    void LeaveForRewardsOrMenu();

    // Authors can have this result shown in place of the true one.
    SettingsData::EndGameType _debugEndGameType = SettingsData::EndGameType::None;
    // Covers the screen after a press on Retry, until a match begins or is refused.
    std::optional<LoadingScreenRequest> _retrying;
};
