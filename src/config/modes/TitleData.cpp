#include "config/modes/TitleData.h"

DESCRIBE(TitleData) {
    FIELDS(ResourceId, Title, Description, Rarity, Hidden);
}
