#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "base/Enum.h"

// One value to put into a pattern: a text, a whole number, a bool as True or False, an enumeration by name, a float in
// its shortest form, or none, which prints as nothing. Numbers always use ".".
// Texts that live elsewhere are not copied, so an argument is for use within one call.
class FormatArgument {
public:
    FormatArgument(std::nullptr_t) {}
    FormatArgument(const char* text) : _text(text ? text : "") {}
    FormatArgument(const std::string& text) : _text(text) {}
    FormatArgument(std::string&& text) : _kind(Kind::OwnText), _ownText(std::move(text)) {}
    FormatArgument(std::string_view text) : _text(text) {}
    FormatArgument(float value) : _kind(Kind::Float), _real(value) {}
    FormatArgument(double value) : _kind(Kind::Double), _real(value) {}
    template <std::same_as<bool> T>
    FormatArgument(T value) : _text(value ? "True" : "False") {}
    template <std::integral T>
        requires(!std::same_as<T, bool> && !std::same_as<T, char>)
    FormatArgument(T value)
        : _kind(value < 0 ? Kind::Negative : Kind::Whole),
          _magnitude(value < 0 ? 0 - static_cast<uint64_t>(value) : static_cast<uint64_t>(value)) {}
    template <DescribedEnum E>
    FormatArgument(E value) : FormatArgument(ToString(value)) {}
    template <class T>
    FormatArgument(const std::optional<T>& value)
        : FormatArgument(value ? FormatArgument(*value) : FormatArgument(nullptr)) {}

    // Throws std::invalid_argument when the format does not fit the value. Texts have no format and ignore it.
    void AppendTo(std::string& result, std::string_view format) const;

private:
    enum class Kind : uint8_t { Text, OwnText, Whole, Negative, Float, Double };

    bool IsReal() const { return _kind == Kind::Float || _kind == Kind::Double; }
    void AppendPlainNumber(std::string& result) const;

    Kind _kind = Kind::Text;
    std::string _ownText;
    std::string_view _text;
    union {
        uint64_t _magnitude = 0;
        double _real;
    };
};

std::string FormatWith(std::string_view pattern, const FormatArgument* arguments, size_t count);
std::string FormatOrLog(std::string_view pattern, const FormatArgument* arguments, size_t count);

// `{n}`, `{n,w}` (w above 0 right-aligned, below 0 left), `{{` and `}}`. Formats of numbers: `{n:D2}` and `{n:00}` (at
// least two digits), `{n:N2}` ("1,234.50"), `{n:0.00}`, `{n:#,#}` ("1,234"). `{n:|card|cards}` is the word that goes
// with the number, see `Plurals`. Arguments may be unused or repeated. A bad pattern or missing argument throws
// std::invalid_argument.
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
