#include "config/cards/DynamicTextAssignment.h"

DESCRIBE(DynamicTextAssignment) {
    FIELDS(Tag, Method, CardAttribute, PlayerAttribute, CardRareAttribute, PlayerRareAttribute, HuntType, HuntIndex);
}
