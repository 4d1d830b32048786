#include "config/looks/MenuBackgroundData.h"

DESCRIBE(MenuBackgroundData) {
    FIELDS(ResourceId, ImagePath, DisplayNameKey);
}
