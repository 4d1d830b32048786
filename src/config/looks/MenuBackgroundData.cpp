/*
 * Lists the fields of a menu background for its field description.
 */
#include "config/looks/MenuBackgroundData.h"

DESCRIBE(MenuBackgroundData, ResourceId, ImagePath, DisplayNameKey);
