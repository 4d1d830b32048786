#pragma once

#include <cstdint>

#include "base/Neighbour.h"
#include "engine/Ref.h"
#include "match/protocol/Messages.h"

class BoardState;
class Card3D;
class SceneObject;

// What teaches the game: hints and the glossary.
class Tutorial : public Neighbour<Tutorial> {
public:
    // The board has learned which scenario is played on it.
    virtual void InitScenario(BoardState&) {}
    virtual void OnSetDragCard(BoardState&) {}
    // The player has let go of a card without playing it.
    virtual void OnReturnDragCard() {}
    virtual void OnPlayDragCard() {}
    virtual void OnTargetingDragStart(BoardState&) {}
    virtual void OnEndTurnButtonPressed(BoardState&) {}

    // False when the lesson wants something else first; it then tells the player.
    virtual bool TryBoardStartTargetingDrag(const CcgRpc::CardCommandList&) { return true; }
    virtual bool TryAttackCard(const CcgRpc::CardCommandList&, Ref<Card3D> /*attacker*/, Ref<Card3D> /*target*/) {
        return true;
    }
    virtual bool TryEndTurnButtonPress(const CcgRpc::CardCommandList&) { return true; }

    // The tutorial waits for the player to confirm a text.
    virtual bool IsConfirmTextboxVisible() { return false; }
    // What holds the tutorial's texts, while the player can read one; else none.
    virtual Ref<SceneObject> VisibleTextbox() { return nullptr; }

    virtual void ShowGlossaryWindow() {}
    virtual void HideGlossaryWin() {}
    virtual bool IsGlossaryWinVisible() { return false; }

    // From the history of a match. The ids are those of the tutorial's pointers; 0 for none.
    virtual void ReceiveDoinkerData(int32_t /*idToShow*/, int32_t /*idToHide*/) {}
    // A hint of the match wants to be confirmed, also while an open window still hides it.
    virtual bool HasConfirmBoxVisible() { return false; }
    virtual void OnTurnStart(bool /*isLocalPlayersTurn*/) {}
    virtual void OnMatchEnd() {}
    // After the player has come back to a match: how many turns each has begun.
    virtual void SetLocalPlayerTurnCount(int32_t /*turnCount*/, int32_t /*opponentsTurnCount*/,
                                         bool /*isLocalPlayersTurn*/) {}
};
