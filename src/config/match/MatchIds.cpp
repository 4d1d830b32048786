/*
 * Describes CardInstanceId by its number, the sole field it has.
 */
#include "config/match/MatchIds.h"

DESCRIBE(CardInstanceId, Id);
