#pragma once

#include "engine/Routine.h"

class BoardState;

// Ends when the line is over, after half a minute, or when the player concedes; at once for an unknown line.
Routine SpeakMatchDialogue(Ref<BoardState> board, int32_t dialogueId);
