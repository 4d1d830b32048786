/*
 * Describes the fields of `TitleData`, in their declared order.
 */
#include "config/modes/TitleData.h"

DESCRIBE(TitleData, ResourceId, Title, Description, Rarity, Hidden);
