#pragma once

#include <unordered_map>
#include <vector>

#include "base/Fields.h"
#include "config/binary/BinaryCursor.h"

// One member of an object as it is stored.
struct BinaryMember {
    enum class What : uint8_t {
        Bytes,  // plain numbers that stand in the object as they do here
        Flag,
        Value,  // has a record of its own
        UnwantedBytes,
        UnwantedValue,
    } Is;
    uint32_t Size = 0;
    // Where it belongs in an object of content.
    uint32_t Offset = 0;
    const FieldType* Type = nullptr;
};

// How to read the objects of one class, found out once.
struct BinaryClass {
    enum class Shape : uint8_t { Content, List, Map, Pair, Enumeration, Other } Is = Shape::Other;
    const ClassInfo* Info = nullptr;
    std::vector<BinaryMember> Members;
    // Where the members of the first object begin, behind the description that no other object has.
    size_t FirstMembers = 0;
};

// The classes of one stored content.
class BinaryClasses {
public:
    // Takes what the record tells of its class, up to the members. `id` is the object's number.
    const BinaryClass& Take(BinaryCursor& cursor, BinaryRecord record, int32_t id);

private:
    // The key is the number of the first object of the class.
    std::unordered_map<int32_t, BinaryClass> _classes;
};
