/*
 * Keeps a list of all keys, to which each adds itself when constructed, and finds them by name.
 */
#include "engine/content/ObjectKey.h"

#include <vector>

#include "base/Lists.h"

static std::vector<const ObjectKey*>& Keys() {
    // Made at first use, since keys in other files may be constructed before this file's statics.
    static std::vector<const ObjectKey*> keys;
    return keys;
}

ObjectKey::ObjectKey(std::string name, const ClassInfo& (*componentClass)())
    : Name(std::move(name)), Class(componentClass) {
    Keys().push_back(this);
}

const ObjectKey* ObjectKey::Find(std::string_view name) {
    return Lists::Find(Keys(), name, &ObjectKey::Name);
}
