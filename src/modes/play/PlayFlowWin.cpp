#include "modes/play/PlayFlowWin.h"

DESCRIBE(PlayFlowWin) {}
