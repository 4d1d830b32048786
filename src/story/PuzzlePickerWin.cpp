#include "story/PuzzlePickerWin.h"

DESCRIBE(PuzzlePickerWin) {}
