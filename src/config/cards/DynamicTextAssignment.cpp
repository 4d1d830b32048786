/*
 * Lists the described fields of a text tag's assignment.
 */
#include "config/cards/DynamicTextAssignment.h"

DESCRIBE(DynamicTextAssignment, Tag, Method, CardAttribute, PlayerAttribute, CardRareAttribute, PlayerRareAttribute,
         HuntType, HuntIndex);
