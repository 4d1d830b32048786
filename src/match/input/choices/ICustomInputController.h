#pragma once

#include <memory>
#include <optional>

#include "config/effects/TriggeredEffect.h"
#include "engine/Ref.h"
#include "match/board/CommandStates.h"
#include "match/input/gamepad/GamepadRecords.h"
#include "match/session/PlayerControllerType.h"

class BoardState;
class LocalizeScrivenTelvo;
struct RawInput;

// What the host asks.
struct CustomQuestion {
    Ref<BoardState> Board;
    std::shared_ptr<const CcgRpc::CardCommandState> Command;
    // Who chooses; `Opponent` only for spectators.
    PlayerControllerType Side = PlayerControllerType::Player;

    CustomCardUiType Type() const { return static_cast<CustomCardUiType>(Command->custom_card_ui_enum()); }
};

// The component of a window that answers one of the host's special questions. Spectators see the window, too, but
// nobody asks it for their answer.
class ICustomInputController {
public:
    virtual ~ICustomInputController() = default;

    // Called once, before anything else.
    virtual void Open(const CustomQuestion& question) = 0;
    // Where the player reads what to choose.
    virtual Ref<LocalizeScrivenTelvo> Prompt() const = 0;
    // Called once, before the window is destroyed.
    virtual void Cleanup() {}

    virtual void HandlePointer(const RawInput& /*rawInput*/, float /*castDepth*/) {}
    virtual void HandleButton(GamepadBoardInput::ButtonPress button) = 0;
    // As if the player had pressed the window's button. Nothing where too little is marked.
    virtual void ChooseMarked() {}

    // None until the player has chosen.
    virtual std::optional<int32_t> GetCustomChoiceIndex() const = 0;
    virtual bool IsDeclined() const { return false; }

    // For choices from a pile: the player closed its list, or pressed its icon.
    virtual void OnCardPickerClose() {}
    virtual void OnCardPickerToggle() {}
};
