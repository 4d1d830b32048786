#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/Enum.h"

// One value to put into a pattern: a text, a whole number, a bool as True or False, an enumeration by name, a float in
// its shortest form, or none, which prints as nothing. Numbers always use ".".
class FormatArgument {
public:
    FormatArgument(std::nullptr_t) {}
    FormatArgument(const char* text) : _text(text) {}
    FormatArgument(std::string text) : _text(std::move(text)) {}
    FormatArgument(std::string_view text) : _text(text) {}
    FormatArgument(bool value) : _text(value ? "True" : "False") {}
    FormatArgument(float value);
    FormatArgument(double value);
    template <class T>
        requires(std::is_integral_v<T> && !std::is_same_v<T, bool>)
    FormatArgument(T value) : _text(std::to_string(value)), _kind(Kind::Integer), _number(static_cast<double>(value)) {}
    template <DescribedEnum E>
    FormatArgument(E value) : _text(ToString(value)) {}

private:
    friend std::string FormatWith(std::string_view, const FormatArgument*, size_t);
    enum class Kind : uint8_t { Text, Integer, Real };

    std::string _text;
    Kind _kind = Kind::Text;
    double _number = 0;
};

std::string FormatWith(std::string_view pattern, const FormatArgument* arguments, size_t count);
std::string FormatOrLog(std::string_view pattern, const FormatArgument* arguments, size_t count);

// `{n}`, `{n,w}` (w above 0 right-aligned, below 0 left), `{n:D2}`, `{n:00}`, `{n:N2}` ("1,234.50"), `{{` and `}}`.
// Arguments may be unused or repeated. A bad pattern or missing argument throws std::invalid_argument.
template <class... Arguments>
std::string Format(std::string_view pattern, Arguments&&... arguments) {
    const FormatArgument list[] = {FormatArgument(std::forward<Arguments>(arguments))..., nullptr};
    return FormatWith(pattern, list, sizeof...(arguments));
}

// For patterns that come with the texts of a language: a bad one is logged and answered unchanged.
template <class... Arguments>
std::string FormatLocalized(std::string_view pattern, Arguments&&... arguments) {
    const FormatArgument list[] = {FormatArgument(std::forward<Arguments>(arguments))..., nullptr};
    return FormatOrLog(pattern, list, sizeof...(arguments));
}

// UTF-8 text. Comparing and lower-casing by language uses codes such as "en", "de", "tr"; the plain forms are
// invariant. Where no language is named, texts compare by their bytes.
namespace Text {

// In characters.
size_t Length(std::string_view text);
// The first `count` characters.
std::string_view First(std::string_view text, size_t count);
std::u32string ToCharacters(std::string_view text);
std::string FromCharacters(std::u32string_view characters);
// Texts from outside: bytes that are no UTF-8 become U+FFFD.
std::string MakeValid(std::string text);

std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text, std::string_view language);
std::string ToUpper(std::string_view text, std::string_view language);
bool EqualIgnoringCase(std::string_view a, std::string_view b);
// Below, equal to or above 0, in the order that readers of the language expect.
int Compare(std::string_view a, std::string_view b, std::string_view language);

std::string_view Trim(std::string_view text);
std::vector<std::string> Split(std::string_view text, char separator);
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
std::string Replace(std::string text, std::string_view what, std::string_view with);

// None unless the whole text is a number in range.
std::optional<int32_t> ToInt(std::string_view text);
std::optional<int64_t> ToInt64(std::string_view text);
std::optional<double> ToDouble(std::string_view text);

}  // namespace Text
