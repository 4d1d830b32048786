#include "config/match/AiOpponent.h"

DESCRIBE(AiOpponent) {
    FIELD(ResourceId);
    FIELD(DisplayNameKey);
    FIELD(TitleRef);
    FIELD(Image);
    FIELD(ContentPackIndex);
}
