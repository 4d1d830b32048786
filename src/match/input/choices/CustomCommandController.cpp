/*
 * Runs the window for one question at a time. CreateCommandUi stores the question, builds the
 * window from a prefab and opens it; pointer and gamepad input is then passed on to it, and its
 * choice or refusal is read back straight after. InvalidateCommandList ends the question and
 * destroys the window. Initialize has to come first, because the board it stores is used without a
 * check.
 */
#include "match/input/choices/CustomCommandController.h"

#include "base/Format.h"
#include "base/Log.h"
#include "engine/content/ObjectTemplate.h"
#include "match/board/BoardState.h"
#include "match/hud/MatchUI.h"
#include "match/hud/WatcherTexts.h"
#include "match/session/GameNetworkManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(CustomCommandController) {}

void CustomCommandController::Initialize(BoardState& board) {
    _question.Board = &board;
}

bool CustomCommandController::CreateCommandUi(const std::shared_ptr<const CommandStates>& validCommands,
                                              PlayerControllerType side) {
    const CcgRpc::CardCommandState* command = OnlyCommand(*validCommands);
    // A value of 0 marks a command that needs no window of its own.
    if (!command || command->custom_card_ui_enum() == 0)
        return false;
    // The same command object means the same question, so a window with a half-made choice is
    // kept. If its window could not be made, this returns false on every call until TogglePicker
    // forgets the command.
    if (command == _question.Command.get())
        return IsInputControllerActive();

    // Has to run before the new command is stored, since it clears the stored command along with
    // the old window.
    InvalidateCommandList();
    // The pointer aims at one command but shares ownership of the whole list, so the command lives
    // as long as the question holds it.
    _question.Command = {validCommands, command};
    _question.Side = side;
    // Only the deck of the side that chooses reacts to clicks: for Player, the player's icon is
    // switched on and the opponent's off.
    if (Asks(CustomCardUiType::TargetDeck)) {
        _question.Board->MatchUI->SetPlayerDeckIconInteract(side == PlayerControllerType::Player);
        _question.Board->MatchUI->SetOpponentDeckIconInteract(side != PlayerControllerType::Player);
    }
    _inputController = CreateCustomCommandUI(command->custom_card_ui_enum());
    if (_inputController) {
        _inputController->Open(_question);
        // Comes after Open, because a window may write its own prompt there and would overwrite
        // this text.
        if (GameNetworkManager::Instance()->IsSpectating())
            _inputController->Prompt()->SetLocalizedText(WatcherTexts::WhoChooses(*_question.Board, side));
    }
    return IsInputControllerActive();
}

Ref<ICustomInputController> CustomCommandController::CreateCustomCommandUI(int specialCardUiEnum) {
    BoardState& board = *_question.Board;
    const auto& prefabs = board.CustomCommandPrefabs;
    // The number comes from the host, so it is checked before it is used as an index: with 5
    // prefabs, 0 to 4 pass. A slot within the range may still be empty.
    bool isInRange = specialCardUiEnum >= 0 && specialCardUiEnum < std::ssize(prefabs);
    if (!isInRange || !prefabs[specialCardUiEnum]) {
        Log::Error(Format("Unknown Custom Command UI requested. {0}", specialCardUiEnum));
        return nullptr;
    }
    board.CurrentCustomUI = board.MatchUI->OpenQuestion(prefabs[specialCardUiEnum]);
    return board.CurrentCustomUI->GetComponent<ICustomInputController>();
}

void CustomCommandController::InvalidateCommandList() {
    _question.Command.reset();
    // The member is emptied before Cleanup runs, so anything that asks meanwhile already finds no
    // active window.
    if (Ref<ICustomInputController> window = std::exchange(_inputController, nullptr))
        window->Cleanup();
    // Comes last, because the controller just cleaned up is a component of this object.
    SceneObject::Destroy(std::exchange(_question.Board->CurrentCustomUI, nullptr));
}

InputCommandType CustomCommandController::GenerateInputCommand(const RawInput& rawInput, float castDepth) {
    if (!_inputController)
        return InputCommandType::None;
    // Input goes first, so a choice made by this very input is reported in the same call. A choice
    // outranks a refusal.
    _inputController->HandlePointer(rawInput, castDepth);
    if (_inputController->GetCustomChoiceIndex())
        return InputCommandType::Custom_Complete;
    return _inputController->IsDeclined() ? InputCommandType::Action_DeclineToPlay : InputCommandType::None;
}

GamepadBoardInput::CommandType CustomCommandController::GenerateGamepadCommand(GamepadBoardInput::ButtonPress button) {
    using GamepadBoardInput::CommandType;
    if (!_inputController)
        return CommandType::None;
    _inputController->HandleButton(button);
    if (_inputController->GetCustomChoiceIndex())
        return CommandType::Action_Custom_Complete;
    return _inputController->IsDeclined() ? CommandType::Action_Decline : CommandType::None;
}

bool CustomCommandController::ChooseMarked() {
    if (!_inputController)
        return false;
    _inputController->ChooseMarked();
    return _inputController->GetCustomChoiceIndex().has_value();
}

std::optional<int32_t> CustomCommandController::GetCustomChoiceIndex() const {
    const std::optional<int32_t> index = _inputController ? _inputController->GetCustomChoiceIndex() : std::nullopt;
    if (!index)
        Log::Error(_inputController ? "Choice Queried before input complete." : "Custom UI not found");
    return index;
}

// ---- Choices from a pile ----

bool CustomCommandController::HandleOnCardPickerIconClicked(PlayerControllerType pileOwner,
                                                            const std::shared_ptr<const CommandStates>& validCommands,
                                                            PlayerControllerType side) {
    const CcgRpc::CardCommandState* command = validCommands ? OnlyCommand(*validCommands) : nullptr;
    // The pile is judged relative to the chooser: when the opponent chooses and the opponent's
    // pile is clicked, the question must be TargetCemetery, not TargetOpponentCemetery.
    const auto asksForPile =
        pileOwner == side ? CustomCardUiType::TargetCemetery : CustomCardUiType::TargetOpponentCemetery;
    if (!command || static_cast<CustomCardUiType>(command->custom_card_ui_enum()) != asksForPile)
        return false;
    TogglePicker();
    return true;
}

void CustomCommandController::HandleOnDeckIconClicked(PlayerControllerType deckOwner) {
    if (Asks(CustomCardUiType::TargetDeck) && deckOwner == _question.Side)
        TogglePicker();
}

// A window that could not be made is tried again.
void CustomCommandController::TogglePicker() {
    // Without a window the command is forgotten, so the next CreateCommandUi no longer takes the
    // question for a known one and builds the window again.
    if (_inputController)
        _inputController->OnCardPickerToggle();
    else
        _question.Command.reset();
}

void CustomCommandController::HandleCardPickerClose() {
    if (_inputController)
        _inputController->OnCardPickerClose();
}
