/*
 * Declares the tutorial's side of the Tutorial interface, through which windows and match report
 * events and ask for leave. It keeps no state of its own; the calls go on to the current lesson,
 * the text boxes or the glossary.
 */
#pragma once

#include "ui/neighbours/Tutorial.h"

// What the windows and the match reach of the tutorial.
class ClientTutorial : public Tutorial {
    void InitScenario(BoardState& board) override;
    void OnSetDragCard(BoardState&) override;
    void OnReturnDragCard() override;
    void OnPlayDragCard() override;
    void OnTargetingDragStart(BoardState&) override;
    void OnEndTurnButtonPressed(BoardState&) override;

    // The three Try methods are asked about a move and answer false to refuse it. Without a lesson
    // they answer true.
    bool TryBoardStartTargetingDrag(const CcgRpc::CardCommandList& commands) override;
    bool TryAttackCard(const CcgRpc::CardCommandList& commands, Ref<Card3D> attacker, Ref<Card3D> target) override;
    bool TryEndTurnButtonPress(const CcgRpc::CardCommandList& commands) override;

    bool IsConfirmTextboxVisible() override;
    Ref<SceneObject> VisibleTextbox() override;

    void ShowGlossaryWindow() override;
    void HideGlossaryWin() override;
    bool IsGlossaryWinVisible() override;

    void ReceiveDoinkerData(int32_t idToShow, int32_t idToHide) override;
    bool HasConfirmBoxVisible() override;
    void OnTurnStart(bool isLocalPlayersTurn) override;
    void OnMatchEnd() override;
    void SetLocalPlayerTurnCount(int32_t turnCount, int32_t opponentsTurnCount, bool isLocalPlayersTurn) override;
};
