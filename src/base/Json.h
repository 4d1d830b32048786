#pragma once

#include <string>
#include <string_view>

#include "base/Fields.h"
#include "base/JsonText.h"

// Described values as JSON text. Records keep their declaration order, fields of the bases first; a pointer to a record
// of a derived class carries its name first, under the key "$type".
namespace Json {

std::string WriteValue(const FieldType& type, const void* value, const WriteOptions& options = {});

// The text goes straight into the value: an absent key keeps what is there, an unknown one is ignored, null makes none
// or 0, of double keys the last one counts. A list or map is replaced as a whole. Throws Error with the place of the
// fault; what stands before it has been read by then.
void ReadValue(const FieldType& type, void* value, std::string_view text, const ReadOptions& options = {});

template <class T>
std::string Write(const T& value, const WriteOptions& options = {}) {
    return WriteValue(FieldTypeOf<T>::Value, &value, options);
}

template <class T>
T Read(std::string_view text, const ReadOptions& options = {}) {
    T value{};
    ReadValue(FieldTypeOf<T>::Value, &value, text, options);
    return value;
}

template <class T>
void ReadInto(T& value, std::string_view text, const ReadOptions& options = {}) {
    ReadValue(FieldTypeOf<T>::Value, &value, text, options);
}

}  // namespace Json
