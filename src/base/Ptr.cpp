/*
 * Holds the parts of the counted records that need no template: the throw for a missing one and
 * Record's class description, which has no fields.
 */
#include "base/Ptr.h"

#include <string>

#include "base/Fields.h"

void ThrowMissingReference(const char* what) {
    throw MissingReference(std::string("Reached through a missing ") + what);
}

const ClassInfo& Record::StaticClass() {
    static const ClassInfo& info =
        ClassInfo::Register({.FunctionName = "[T = Record]", .Size = sizeof(Record), .Describe = [](FieldList&) {}});
    return info;
}
