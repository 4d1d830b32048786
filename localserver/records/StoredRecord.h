#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/Fields.h"
#include "base/JsonValue.h"

namespace LocalServer {

// Base of what the database keeps. A field is one line, and a record one more, DESCRIBE_STORED, in its `.cpp` file:
//
//     struct Sale : StoredRecord {
//         STORED_RECORD(Sale, StoredRecord)
//
//         STORED(isBought, bool);
//     };
//
// What is 0, empty or none is not written, and a field that is missing reads so. Where that would mean something else
// than missing, the field is a std::optional.
struct StoredRecord {
    DESCRIBED(StoredRecord)

    // What only newer or older builds know. It is written again.
    std::vector<std::pair<std::string, JsonValue>> Others;
};

namespace StoredForm {

std::string Write(const FieldType& type, const void* value);
// What is damaged costs only the smallest field around it, which is logged by its name in `place`.
void Read(const FieldType& type, void* value, const JsonValue& stored, std::string_view place);

// For clients that get a record as it is stored.
template <class T>
JsonValue ToJson(const T& value) {
    return JsonValue::Parse(Write(FieldTypeOf<T>::Value, &value));
}
template <class T>
T FromJson(const JsonValue& stored, std::string_view place) {
    T value{};
    Read(FieldTypeOf<T>::Value, &value, stored, place);
    return value;
}

// The line of a record on which a field stands.
template <int Number>
struct Line {};
constexpr int MostLines = 200;

template <class T, int Number>
void AddFieldAt(FieldList& fields) {
    if constexpr (requires { T::template AddField<T>(fields, Line<Number>()); })
        T::template AddField<T>(fields, Line<Number>());
}
template <class T, int... Numbers>
void AddFields(FieldList& fields, std::integer_sequence<int, Numbers...>) {
    (AddFieldAt<T, Numbers>(fields), ...);
}

}  // namespace StoredForm

}  // namespace LocalServer

#define STORED_RECORD(T, Base) \
    DESCRIBED(T, Base)         \
    static constexpr int FirstLine = __LINE__;

// Both the member and its place in the description. As a template, that costs nothing where the record is only used.
#define STORED(name, ...)                                                                            \
    __VA_ARGS__ name{};                                                                              \
    template <class T>                                                                               \
    static void AddField(FieldList& fields, ::LocalServer::StoredForm::Line<__LINE__ - FirstLine>) { \
        fields.Add(#name, offsetof(T, name), FieldTypeOf<decltype(T::name)>::Value);                 \
    }                                                                                                \
    static_assert(__LINE__ - FirstLine < ::LocalServer::StoredForm::MostLines, "The record is too long")

#define DESCRIBE_STORED(T)                                                                          \
    DESCRIBE(T) {                                                                                   \
        StoredForm::AddFields<T>(fields, std::make_integer_sequence<int, StoredForm::MostLines>()); \
    }                                                                                               \
    static_assert(true)
