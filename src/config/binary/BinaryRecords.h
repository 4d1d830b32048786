#pragma once

#include <cstdint>
#include <string_view>

#include "base/FieldType.h"

// The shipped form of content: the records of the platform's binary object format, [MS-NRBF]. Numbers are
// little-endian; a text begins with its length, seven bits a byte.

enum class BinaryRecord : uint8_t {
    Header = 0,
    // An object of a class that an earlier record has described.
    ClassAgain = 1,
    SystemClass = 2,
    Class = 3,
    SystemClassWithTypes = 4,
    ClassWithTypes = 5,
    Text = 6,
    Array = 7,
    Primitive = 8,
    Reference = 9,
    None = 10,
    End = 11,
    Library = 12,
    // Runs of empty entries.
    ShortNoneRun = 13,
    NoneRun = 14,
    PrimitiveArray = 15,
    ObjectArray = 16,
    TextArray = 17,
};

// What stands in a member or an array.
enum class BinaryType : uint8_t {
    Primitive = 0,
    Text = 1,
    Object = 2,
    SystemClass = 3,
    Class = 4,
    ObjectArray = 5,
    TextArray = 6,
    PrimitiveArray = 7,
};

enum class BinaryPrimitive : uint8_t {
    Bool = 1,
    Byte = 2,
    Double = 6,
    Int16 = 7,
    Int32 = 8,
    Int64 = 9,
    SByte = 10,
    Single = 11,
    UInt16 = 14,
    UInt32 = 15,
    UInt64 = 16,
};

bool IsArray(BinaryRecord record);

// Numbers and flags, which stand in a record as they are. Anything else is a record of its own.
bool IsPrimitive(const FieldType& type);
BinaryPrimitive PrimitiveOf(const FieldType& type);
// In bytes; 0 for what content does not use.
size_t SizeOf(BinaryPrimitive primitive);
size_t SizeOfPrimitive(std::string_view name);
// As the platform names it, such as "System.Int32".
std::string_view NameOf(BinaryPrimitive primitive);

// How the platform records what is no class of content.
namespace BinaryNames {

inline constexpr std::string_view List = "System.Collections.Generic.List`1";
inline constexpr std::string_view Map = "System.Collections.Generic.Dictionary`2";
inline constexpr std::string_view Pair = "System.Collections.Generic.KeyValuePair`2";
inline constexpr std::string_view EnumerationValue = "value__";

}  // namespace BinaryNames
