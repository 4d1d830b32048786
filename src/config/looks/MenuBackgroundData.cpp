#include "config/looks/MenuBackgroundData.h"

DESCRIBE(MenuBackgroundData) {
    FIELD(ResourceId);
    FIELD(ImagePath);
    FIELD(DisplayNameKey);
}
