/*
 * Holds a menu background's id, image path and display name key.
 */
#pragma once

#include "config/ResourceIds.h"

struct MenuBackgroundData : Record {
    DESCRIBED(MenuBackgroundData, Record)

    UniqueResourceId ResourceId;
    std::string ImagePath;
    LocalizedStringKey DisplayNameKey;
};
