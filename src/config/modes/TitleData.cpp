#include "config/modes/TitleData.h"

DESCRIBE(TitleData) {
    FIELD(ResourceId);
    FIELD(Title);
    FIELD(Description);
    FIELD(Rarity);
    FIELD(Hidden);
}
