#include "modes/play/MatchSeekingWin.h"

DESCRIBE(MatchSeekingWin) {}
