#include "config/match/MatchIds.h"

DESCRIBE(CardInstanceId) {
    FIELD(Id);
}
