#pragma once

#include <string_view>

#include "base/Fields.h"

// Reads a record in the shipped form with everything below it. Fields that the form leaves out keep their defaults.
//
// The bytes come from the network: nothing in them is trusted, only described classes that fit are built, and neither
// memory nor time grow beyond what their number allows. Throws std::runtime_error for damaged ones and for a record of
// another class.
void ReadBinaryForm(std::string_view bytes, const FieldType& type, void* pointer);

template <class T>
Ptr<T> ReadBinaryForm(std::string_view bytes) {
    Ptr<T> record;
    ReadBinaryForm(bytes, FieldTypeOf<Ptr<T>>::Value, &record);
    return record;
}
