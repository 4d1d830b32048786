/*
 * Describes the field of CardInstanceId so that generic code can reach it.
 */
#include "config/MatchIds.h"

DESCRIBE(CardInstanceId) {
    FIELD(Id);
}
