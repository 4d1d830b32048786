#pragma once

#include "engine/Component.h"
#include "match/input/InputCommand.h"
#include "match/input/choices/ICustomInputController.h"

// Opens the window for a question that no gesture can answer, feeds it, and takes it away with its list.
class CustomCommandController : public Component {
    DESCRIBED(CustomCommandController, Component)

public:
    void Initialize(BoardState& board);

    // Opens the window when the commands are such a question and it is a new one. True while a window is open.
    bool CreateCommandUi(const std::shared_ptr<const CommandStates>& validCommands, PlayerControllerType side);
    void InvalidateCommandList();
    bool IsInputControllerActive() const { return static_cast<bool>(_inputController); }

    InputCommandType GenerateInputCommand(const RawInput& rawInput, float castDepth);
    GamepadBoardInput::CommandType GenerateGamepadCommand(GamepadBoardInput::ButtonPress button);
    // True when what is marked in the window is an answer.
    bool ChooseMarked();
    // None, and a line in the log, without a window or a choice.
    std::optional<int32_t> GetCustomChoiceIndex() const;

    // Opens or closes the list to choose from. False unless the commands ask about that side's discard pile; they may
    // still wait for their window.
    bool HandleOnCardPickerIconClicked(PlayerControllerType pileOwner,
                                       const std::shared_ptr<const CommandStates>& validCommands,
                                       PlayerControllerType side);
    // The same for that side's deck, whose icon works only with the window.
    void HandleOnDeckIconClicked(PlayerControllerType deckOwner);
    void HandleCardPickerClose();

private:
    bool Asks(CustomCardUiType type) const { return _question.Command && _question.Type() == type; }
    void TogglePicker();
    // `specialCardUiEnum` is a CustomCardUiType, as the host sent it.
    Ref<ICustomInputController> CreateCustomCommandUI(int specialCardUiEnum);

    // Without a command while nothing is asked.
    CustomQuestion _question;
    Ref<ICustomInputController> _inputController;
};
