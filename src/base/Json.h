#pragma once

#include <cstddef>
#include <stdexcept>
#include <string>
#include <string_view>

#include "base/Fields.h"

// Described values as JSON text. Records keep their declaration order, fields of the bases first; a pointer to a record
// of a derived class carries its name first, under the key "$type".
namespace Json {

class Error : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

struct WriteOptions {
    bool Indented = false;
    // Backend records have numbers, configuration sources have names.
    bool EnumerationsAsNumbers = false;
    // A text of none as "" instead of null.
    bool MissingTextAsEmpty = false;
    // Characters above 127 as \uxxxx, in lower case.
    bool AsciiOnly = false;
    // Leaves out optional members that are none.
    bool SkipMissing = false;
};

struct ReadOptions {
    size_t MostBytes = size_t{256} << 20;
    int MostDepth = 200;
    // What follows the first value is ignored instead of refused.
    bool IgnoreRest = false;
};

std::string WriteValue(const FieldType& type, const void* value, const WriteOptions& options = {});

// Parse events go straight into the value: an absent key keeps what is there, an unknown key is ignored. Throws Error
// with the place of the fault.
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

// Text with quotes and escapes, for the few texts that are put together by hand.
std::string Quote(std::string_view text, bool asciiOnly = false);

}  // namespace Json
