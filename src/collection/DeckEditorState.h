#pragma once

#include "app/State.h"

// The collection, and the deck that is being built.
// STAND-IN
class DeckEditorState : public State {
    DESCRIBED(DeckEditorState, State)

public:
    static void SetPendingOpenToNewDeck(bool) {}
};
