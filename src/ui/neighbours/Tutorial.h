#pragma once

#include "base/Neighbour.h"

// What teaches the game: hints and the glossary.
class Tutorial : public Neighbour<Tutorial> {
public:
    // The tutorial waits for the player to confirm a text.
    virtual bool IsConfirmTextboxVisible() { return false; }

    virtual void ShowGlossaryWindow() {}
    virtual void HideGlossaryWin() {}
    virtual bool IsGlossaryWinVisible() { return false; }
};
