#pragma once

#include <memory>

#include "base/Ptr.h"
#include "config/match/UserEmoteType.h"
#include "match/input/InputCommand.h"
#include "match/protocol/Messages.h"
#include "match/session/PlayerControllerType.h"
#include "ui/settings/SettingsManager.h"

class BoardInput;
class GamepadUi;
class MatchNetworkClient;
class PointerInput;
struct ActionSequenceInstance;

namespace GamepadBoardInput {
class Updater;
}

// The local player's hands in a match: takes what the host offers, and gives each frame to the pointer or the gamepad.
// Stands beside the board's conductor.
class BoardInputController : public Component {
    DESCRIBED(BoardInputController, Component)

public:
    BoardInputController();
    ~BoardInputController() override;

    // ---- From the history ----

    // Passes it on to the conductor.
    void ReceiveNewActionSequence(const Ptr<ActionSequenceInstance>& instance);
    // None = nothing is offered. Each list keeps the history queue alive that it came in.
    void ReceiveCardCommandState(std::shared_ptr<const CcgRpc::CardCommandList> list);
    void ReceiveOpponentCardCommandState(std::shared_ptr<const CcgRpc::OpponentCardCommandList> list);
    void UpdateTurnTimer(bool isThisPlayer, int32_t initialAllowedMilliseconds, int32_t timeRemainingMilliseconds);
    void ReceiveInputInstantMessage(PlayerControllerType side, CcgRpc::HistoryType type,
                                    const CcgRpc::HistoryInputVisualization& visualization);

    // ---- From the HUD ----

    // Carried out in the next frame, if the offered commands allow it.
    void OnButtonActionClicked(InputCommandType command);

    BoardInput& Input() const { return *_input; }
    const PointerInput& Pointer() const { return *_pointer; }
    const GamepadBoardInput::Updater& Gamepad() const { return *_gamepad; }

    bool DrawDebugInfo = false;

private:
    void Created() override;
    void FirstFrame() override;
    void EachFrame() override;
    void GuiPass() override;

    void ListenToHud();
    void HandleOnUserEmote(UserEmoteType emoteType);
    void ReceiveScenarioId(int32_t scenarioId);
    void HandleOnOfferChanged();
    void DropList();
    void ForgetEarlierStart(CcgRpc::HistoryItem& start);
    void InputUpdate();
    void ChangeInputType(SettingsManager::InputType type);

    Ref<MatchNetworkClient> NetworkClient;
    // How far the rays reach that look for cards.
    float CastDepth = 100;
    float DragCardVPlaneHeight = 14;

    std::unique_ptr<BoardInput> _input;
    std::unique_ptr<PointerInput> _pointer;
    std::unique_ptr<GamepadBoardInput::Updater> _gamepad;
    Ref<GamepadUi> _gamepadUi;
    SettingsManager::InputType _inputType = SettingsManager::InputType::Mouse;
};
