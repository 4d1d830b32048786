#pragma once

#include "base/Neighbour.h"

class BoardState;

// What teaches the game: hints and the glossary.
class Tutorial : public Neighbour<Tutorial> {
public:
    // The board has learned which scenario is played on it.
    virtual void InitScenario(BoardState&) {}
    virtual void OnSetDragCard(BoardState&) {}

    // The tutorial waits for the player to confirm a text.
    virtual bool IsConfirmTextboxVisible() { return false; }

    virtual void ShowGlossaryWindow() {}
    virtual void HideGlossaryWin() {}
    virtual bool IsGlossaryWinVisible() { return false; }
};
