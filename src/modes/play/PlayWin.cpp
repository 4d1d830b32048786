#include "modes/play/PlayWin.h"

DESCRIBE(PlayWin) {}
