#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "base/Fields.h"

// What can be done with any described value, going by its type. Objects are passed as their own class.
namespace Values {

// Lists and maps are copied, records behind a `Ptr` are shared.
void Copy(const FieldType& type, void* to, const void* from);
void CopyFields(const ClassInfo& info, void* to, const void* from);
// A new record of the same class with the same fields; none for none.
Ptr<Record> CopyRecord(const Record* record);

// Two pointers are equal when they name the same record.
bool Equal(const FieldType& type, const void* a, const void* b);
bool EqualFields(const ClassInfo& info, const void* a, const void* b);

// Makes the value none, empty or 0, whatever its constructor's default is.
void Clear(const FieldType& type, void* value);
void ClearFields(const ClassInfo& info, void* object);

// Whole numbers, flags and enumerations of any size. An unsigned 64-bit number keeps its bits.
int64_t GetInteger(const FieldType& type, const void* value);
// False, and nothing changed, when the number does not fit.
bool SetInteger(const FieldType& type, void* value, __int128 number);
// Reads a number in digits. False, and nothing changed, when it is none or does not fit.
bool ParseInteger(const FieldType& type, void* value, std::string_view digits);
double GetFloat(const FieldType& type, const void* value);
void SetFloat(const FieldType& type, void* value, double number);

// The record behind a pointer, ready to be written to: of the wanted class, and seen by nobody else. Keeps the fields
// of a record of that class. None when the class cannot be created or is not the pointer's.
Record* OwnRecord(const FieldType& type, void* pointer, const ClassInfo& wanted);

// `t` beyond 0 to 1 overshoots, but not for rotations. What has no values in between changes when `t` reaches 1.
void Blend(const FieldType& type, void* to, const void* a, const void* b, float t);

// How many floats a vector, quaternion or colour is made of; 0 for other kinds.
int PartCount(FieldKind kind);
// "xyzw" or "rgba".
std::string_view PartNames(FieldKind kind);

// A field, a field of a record inside the object, or one number of a vector or colour.
struct Place {
    const FieldType* Type;
    uint32_t Offset;

    void* In(void* object) const { return static_cast<char*>(object) + Offset; }
};
// Finds "_size", "_style.Margin" or "position.y".
std::optional<Place> Find(const ClassInfo& info, std::string_view path);

}  // namespace Values
