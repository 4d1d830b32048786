#pragma once

#include <string>

#include "base/Fields.h"

// What lists know of an entry.
struct InfoBase : Record {
    std::string TypeName;
    int32_t TypeNameHash = 0;
};
