#pragma once

#include <string>
#include <string_view>

#include "base/Fields.h"

// A key that authored objects may have beside `active`, `layer` and their like. Its value holds the fields of a
// component that the object gets. Stands as a static object in the `.cpp` file of that class:
//
//     static const ObjectKey rect("rect", Rectangle::StaticClass);
class ObjectKey {
public:
    ObjectKey(std::string name, const ClassInfo& (*componentClass)());
    ObjectKey(const ObjectKey&) = delete;

    const std::string Name;
    const ClassInfo& (*const Class)();

    static const ObjectKey* Find(std::string_view name);
};
