#include "config/binary/BinaryRecords.h"

bool IsArray(BinaryRecord record) {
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
    switch (primitive) {
        case BinaryPrimitive::Bool:
        case BinaryPrimitive::Byte:
        case BinaryPrimitive::SByte:
            return 1;
        case BinaryPrimitive::Int16:
        case BinaryPrimitive::UInt16:
            return 2;
        case BinaryPrimitive::Int32:
        case BinaryPrimitive::UInt32:
        case BinaryPrimitive::Single:
            return 4;
        case BinaryPrimitive::Int64:
        case BinaryPrimitive::UInt64:
        case BinaryPrimitive::Double:
        case BinaryPrimitive::TimeSpan:
        case BinaryPrimitive::DateTime:
            return 8;
    }
    return 0;
}
