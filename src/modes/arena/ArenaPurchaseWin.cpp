/*
 * Describes the purchase window to the engine, with no fields named.
 */
#include "modes/arena/ArenaPurchaseWin.h"

DESCRIBE(ArenaPurchaseWin) {}
