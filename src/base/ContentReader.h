#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/ContentNode.h"
#include "base/Fields.h"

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

    // `path` leads to the value, for error lines. False when anything in it was wrong.
    bool Read(const ContentNode& node, const FieldType& type, void* value, const std::string& path);
    template <class T>
    bool Read(const ContentNode& node, T& value, const std::string& path) {
        return Read(node, FieldTypeOf<T>::Value, &value, path);
    }

    // The entries of a map as fields of an object; `object` points to it as its own class.
    bool ReadFields(const ContentNode& map, const ClassInfo& info, void* object, const std::string& path);

protected:
    // References and assets: answers what was expected, or nothing when the value was read. Within one `Read` the value
    // does not move afterwards, unless it stands in a map.
    virtual std::string ReadOpen(const ContentNode& node, const FieldType& type, void* value);

    // Answers false, for leaving early.
    bool Fail(const ContentNode& node, const std::string& path, std::string_view what);

private:
    bool ReadRecord(const ContentNode& node, const FieldType& type, void* value, const std::string& path);
    bool ReadList(const ContentNode& node, const FieldType& type, void* list, const std::string& path);
    bool ReadMap(const ContentNode& node, const FieldType& type, void* map, const std::string& path);
};
