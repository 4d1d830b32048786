#pragma once

#include <concepts>
#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

#include "base/ContentNode.h"
#include "base/Fields.h"

// Leads to a value in the words of the author. It only becomes a text for an error line, and refers to what it was made
// of.
class ContentPath {
public:
    template <std::convertible_to<std::string_view> Start>
    ContentPath(const Start& start) : _name(start) {}
    ContentPath(const ContentPath& above, char separator, std::string_view name)
        : _above(&above), _separator(separator), _name(name) {}
    ContentPath(const ContentPath& above, size_t index) : _above(&above), _separator('['), _index(index) {}

    std::string Text() const;

private:
    const ContentPath* _above = nullptr;
    char _separator = 0;
    std::string_view _name;
    size_t _index = 0;
};

// Reads authored values into described fields. What does not fit the field's type adds a line to `Errors` and keeps its
// old value; the rest is read.
//
//     record        {Name: Fire, Cost: 3}; "$type" names a derived class where the field is a pointer
//     list          [1, 2, 3]
//     enumeration   Rare, or for flags: Left | Right
//     vector        [0, 1.5, 0]
//     quaternion    degrees about x, y, z, or its four numbers
//     colour        [1, 0.5, 0] or [1, 0.5, 0, 1] or "#FF8000" or "#FF8000FF"
//     curve         [[0, 0, 1], [1, 1, 0]] with time, value and slope, or linear, ease-in, ease-out, ease-in-out,
//                   ease-out-back, strong-ease-out
//     none          null
class ContentReader {
public:
    explicit ContentReader(std::vector<std::string>& errors) : Errors(errors) {}
    virtual ~ContentReader() = default;

    std::vector<std::string>& Errors;

    // False when anything in it was wrong.
    bool Read(const ContentNode& node, const FieldType& type, void* value, const ContentPath& path);
    template <class T>
    bool Read(const ContentNode& node, T& value, const ContentPath& path) {
        return Read(node, FieldTypeOf<T>::Value, &value, path);
    }

    // The entries of a map as fields of an object; `object` points to it as its own class.
    bool ReadFields(const ContentNode& map, const ClassInfo& info, void* object, const ContentPath& path);

protected:
    // Reads references and assets. Answers what is wrong, or nothing when the value was read.
    virtual std::string ReadOpen(const ContentNode& node, const FieldType& type, void* value);

    // Answers false, for leaving early.
    bool Fail(const ContentNode& node, const ContentPath& path, std::string_view what);

private:
    bool ReadRecord(const ContentNode& node, const FieldType& type, void* value, const ContentPath& path);
    bool ReadList(const ContentNode& node, const FieldType& type, void* list, const ContentPath& path);
    bool ReadMap(const ContentNode& node, const FieldType& type, void* map, const ContentPath& path);
};
