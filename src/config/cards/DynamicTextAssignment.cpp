#include "config/cards/DynamicTextAssignment.h"

DESCRIBE(DynamicTextAssignment) {
    FIELD(Tag);
    FIELD(Method);
    FIELD(CardAttribute);
    FIELD(PlayerAttribute);
    FIELD(CardRareAttribute);
    FIELD(PlayerRareAttribute);
    FIELD(HuntType);
    FIELD(HuntIndex);
}
