#include "config/match/AiOpponent.h"

DESCRIBE(AiOpponent) {
    FIELDS(ResourceId, DisplayNameKey, TitleRef, Image, ContentPackIndex);
}
