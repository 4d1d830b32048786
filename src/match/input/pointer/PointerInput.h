#pragma once

#include "match/input/pointer/Gestures.h"
#include "match/input/pointer/InputVisualizer.h"

// Playing with the mouse or a finger. Each frame is read and becomes one command, which is carried out.
class PointerInput {
public:
    PointerInput(BoardInput& input, CastRange range) : _input(input), _range(range) {}

    // ---- PointerInput.cpp ----

    void Update();
    // Called in each frame, also while a gamepad is in use: else the others would go on seeing what the pointer held,
    // and after a secret choice where it goes.
    void TellOthers() { _visualizer.Update(_input, _rawInput, _inputState); }
    // Waits for the next frame outside of the mulligan; a later press takes its place.
    void OnButtonActionClicked(InputCommandType command);
    void ClearState();
    // Also forgets the press that is held.
    void Restart();

    InputStateType State() const { return _inputState.State; }
    // A gesture is under way that belongs to the held list.
    bool IsAnswering() const;
    void DrawOverlay() const;

private:
    Gestures Read() const { return {_input, _rawInput, _inputState}; }
    CardNetUid Source() const { return _inputState.CommandContext.SourceCardId; }
    std::vector<Ref<Card3D>> FindWhatCanBeHit(const std::vector<Ref<Card3D>>& cards) const;
    bool MayAct() const;
    bool AcceptsButton(InputCommandType command) const;
    InputCommand ChooseCommand();
    void CarryOut(const InputCommand& command);
    void ExecuteInputCommand(InputCommandType command);
    void DisplayGraveyard(PlayerControllerType side);
    void User_EmotePress();

    // ---- What ends in a decision: PointerInputDecisions.cpp ----

    void SendDecision(InputCommandType command);
    void Action_PlayCard();
    void Action_PlayCardWithDiscard();

    // ---- What only changes the picture: PointerInputPresentation.cpp ----

    void FocusOn(InputStateType state, CardNetUid card);
    void ShowPreview(const CardPreviewRequest& request);
    void HandFocus_Card();
    void BoardFocus_Card();
    void Mulligan_FocusCard();
    void Mulligan_ShowPreview();
    void Mulligan_Toggle();

    void Drag_Start();
    void Drag_Move();
    bool HighlightDragTargets(const CcgRpc::CardCommandState& state);
    void Targeting_Force();
    void Targeting_Start();
    void Targeting_Move();
    void BeginAiming(const CcgRpc::CardCommandState& state, BoardHighlights::HighlightType targets);
    void Betray_Start();
    void OfferToDeclineBetrayPlay();
    void Discard_Start();
    void Discard_Toggle();

    void Move_UpdateHighlights(const Ref<Card3D>& card, InputCommandType ifMoveEnded, bool isReticle);
    void ShowViableLanes(const CcgRpc::CardCommandState& state) const;
    void LightLaneUnderPointer(const CcgRpc::CardCommandState& state, bool canEndHere);
    void DragTarget_ShowPreview();

    BoardInput& _input;
    CastRange _range;
    InputVisualizer _visualizer;

    RawInput _rawInput;
    InputState _inputState;
    InputCommandType _buttonCommand = InputCommandType::None;
    CardNetUid _lastCardUnderPointerId;
    // When the pointer came onto a card while aiming; 0 while it is on none.
    double _initialDragPreviewTime = 0;
};
