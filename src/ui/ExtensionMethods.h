#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Math.h"
#include "config/loading/ContentValues.h"

class Label;

// Between the values of content and those of the engine, and small things for texts.
namespace ExtensionMethods {

enum class StringComparison { Ordinal, IgnoreCase };
bool CaseInsensitiveContains(std::string_view text, std::string_view value,
                             StringComparison stringComparison = StringComparison::IgnoreCase);

inline GenericColor ToGenericColor(const Colour& colour) {
    return {.a = colour.a, .b = colour.b, .g = colour.g, .r = colour.r};
}
inline Colour ToColor(const GenericColor& colour) {
    return {colour.r, colour.g, colour.b, colour.a};
}
inline Vector3 ToVector3(const Float3& value) {
    return {value.x, value.y, value.z};
}
inline Float3 ToFloat3(const Vector3& value) {
    return {value.x, value.y, value.z};
}
inline Vector3 AddFloat3(const Vector3& vector, const Float3& value) {
    return vector + ToVector3(value);
}

// New elements are as their class makes them.
template <class T>
void Resize(std::vector<T>& list, size_t size) {
    list.resize(size);
}
template <class T>
void Resize(std::vector<Ptr<T>>& list, size_t size) {
    while (list.size() < size)
        list.push_back(Make<T>());
    list.resize(size);
}

// Tags of gamepad actions become pictures if the label's object has a `GamepadActionText`.
void SetTextParseGamepadActions(Label& label, const std::string& text);

}  // namespace ExtensionMethods
