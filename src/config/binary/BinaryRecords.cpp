/*
 * Classifies binary records and field types, and gives the size and platform name of each
 * primitive. IsPrimitive decides whether PrimitiveOf may be asked about a field type, and the kind
 * that it returns leads to a size or a name. Those lookups, by kind or by name, search one
 * constant table from front to back.
 */
#include "config/binary/BinaryRecords.h"

#include <algorithm>

namespace {

struct Row {
    BinaryPrimitive Kind;
    size_t Size;
    std::string_view Name;
};

// Every enumerator of BinaryPrimitive needs a row: without one SizeOf gives 0, and NameOf, which
// does not check the search, has no row to read.
constexpr Row Primitives[] = {
    {BinaryPrimitive::Bool, 1, "System.Boolean"},  {BinaryPrimitive::Byte, 1, "System.Byte"},
    {BinaryPrimitive::SByte, 1, "System.SByte"},   {BinaryPrimitive::Int16, 2, "System.Int16"},
    {BinaryPrimitive::UInt16, 2, "System.UInt16"}, {BinaryPrimitive::Int32, 4, "System.Int32"},
    {BinaryPrimitive::UInt32, 4, "System.UInt32"}, {BinaryPrimitive::Int64, 8, "System.Int64"},
    {BinaryPrimitive::UInt64, 8, "System.UInt64"}, {BinaryPrimitive::Single, 4, "System.Single"},
    {BinaryPrimitive::Double, 8, "System.Double"},
};

}  // namespace

bool IsArray(BinaryRecord record) {
    // Array has the number 7, apart from the run 15 to 17, so it needs a test of its own.
    return record == BinaryRecord::Array ||
           (record >= BinaryRecord::PrimitiveArray && record <= BinaryRecord::TextArray);
}

bool IsPrimitive(const FieldType& type) {
    return type.Kind == FieldKind::Bool || type.Kind == FieldKind::Integer || type.Kind == FieldKind::Float;
}

BinaryPrimitive PrimitiveOf(const FieldType& type) {
    if (type.Kind == FieldKind::Bool)
        return BinaryPrimitive::Bool;
    if (type.Kind == FieldKind::Float)
        return type.Size == sizeof(float) ? BinaryPrimitive::Single : BinaryPrimitive::Double;
    // Only integers get here, provided that IsPrimitive held. A signed one of 2 bytes gives Int16.
    switch (type.Size) {
        case 1:
            return type.Signed ? BinaryPrimitive::SByte : BinaryPrimitive::Byte;
        case 2:
            return type.Signed ? BinaryPrimitive::Int16 : BinaryPrimitive::UInt16;
        case 4:
            return type.Signed ? BinaryPrimitive::Int32 : BinaryPrimitive::UInt32;
        default:
            return type.Signed ? BinaryPrimitive::Int64 : BinaryPrimitive::UInt64;
    }
}

size_t SizeOf(BinaryPrimitive primitive) {
    auto found = std::ranges::find(Primitives, primitive, &Row::Kind);
    return found == std::end(Primitives) ? 0 : found->Size;
}

size_t SizeOfPrimitive(std::string_view name) {
    auto found = std::ranges::find(Primitives, name, &Row::Name);
    return found == std::end(Primitives) ? 0 : found->Size;
}

std::string_view NameOf(BinaryPrimitive primitive) {
    return std::ranges::find(Primitives, primitive, &Row::Kind)->Name;
}
