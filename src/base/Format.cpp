/*
 * Fills the places of a pattern with arguments and writes numbers in the asked shape. FormatWith
 * copies the text between braces, has ReadPlace split each place into argument, width and format,
 * and lets the argument append itself to the one growing result, which Align then pads. A
 * formatted number first gets its NumberShape from ReadShape; to_chars makes the plain digits, and
 * AppendShaped adds sign, zeros, commas and point. Mistakes in a pattern end in Refuse, whose
 * exception FormatOrLog turns into a warning.
 */
#include "base/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>

#include "base/Log.h"
#include "base/Plurals.h"
#include "base/Text.h"

namespace {

constexpr int MaxWidth = 1000;
// Keeps the 512 characters in AppendTo sufficient: the largest double has 309 digits before the
// point, and with the point and 99 decimals that makes 409.
constexpr int MaxDigits = 99;

[[noreturn]] void Refuse(std::string_view pattern, const char* mistake) {
    throw std::invalid_argument("The pattern \"" + std::string(pattern) + "\" " + mistake);
}

// How a number is written when a format says more than "as it is".
struct NumberShape {
    int MinDigits = 0;
    int MinDecimals = 0;
    int MaxDecimals = 0;
    bool IsGrouped = false;
};

// The number after the letter, such as 2 for "N2", or `otherwise` when the letter stands alone, so
// "N" means two decimals and "D" one digit.
int CountAfterLetter(std::string_view format, int otherwise) {
    if (format.size() == 1)
        return otherwise;
    auto count = Text::ToInt(format.substr(1));
    if (!count || *count < 0 || *count > MaxDigits)
        Refuse(format, "is no format of numbers.");
    return *count;
}

// Of the kind "00", "0.00" and "#,#".
NumberShape ShapeFromDigits(std::string_view format) {
    // For "0.0#" MinDigits becomes 1, MinDecimals 1 and MaxDecimals 2. A 0 after the point raises
    // MinDecimals to its own position, so a # before it counts as well: "0.#0" asks for two
    // decimals.
    NumberShape shape;
    bool isAfterPoint = false;
    for (char c : format) {
        if (c == '.' && !isAfterPoint)
            isAfterPoint = true;
        else if (c == ',' && !isAfterPoint)
            shape.IsGrouped = true;
        else if (c != '0' && c != '#')
            Refuse(format, "is no format of numbers.");
        else if (!isAfterPoint)
            shape.MinDigits += c == '0';
        else if (++shape.MaxDecimals; c == '0')
            shape.MinDecimals = shape.MaxDecimals;
    }
    if (format.size() > MaxDigits)
        Refuse(format, "asks for too many digits.");
    return shape;
}

// `format` must not be empty, which AppendTo sees to. A D for a float falls through to
// ShapeFromDigits, which refuses the letter.
NumberShape ReadShape(std::string_view format, bool isReal) {
    if (format[0] == 'D' && !isReal)
        return {.MinDigits = CountAfterLetter(format, 1)};
    if (format[0] == 'N') {
        int decimals = CountAfterLetter(format, 2);
        return {.MinDigits = 1, .MinDecimals = decimals, .MaxDecimals = decimals, .IsGrouped = true};
    }
    return ShapeFromDigits(format);
}

// Halves go away from zero, as readers expect; the plain conversion would send them to the even neighbour.
double WithHalfRoundedUp(double magnitude, int decimals) {
    // With 2 decimals 0.125 becomes 12.5, which is exactly half, so 13 / 100 is returned. Other
    // values go back unchanged and are left to to_chars; so does one whose scaling overflows,
    // because infinity minus infinity is NaN and never equals 0.5.
    double scale = std::pow(10.0, decimals);
    double scaled = magnitude * scale;
    return scaled - std::floor(scaled) == 0.5 ? std::ceil(scaled) / scale : magnitude;
}

void AppendDigits(std::string& result, std::string_view digits, bool isGrouped) {
    for (size_t i = 0; i < digits.size(); i++) {
        // Commas are counted from the right: in "1234" three digits are left at index 1, so one
        // goes before the 2. Without `i > 0`, "123" would begin with a comma.
        if (isGrouped && i > 0 && (digits.size() - i) % 3 == 0)
            result += ',';
        result += digits[i];
    }
}

// `number` is "123" or "123.45", without a sign.
void AppendShaped(std::string& result, std::string_view number, bool isNegative, const NumberShape& shape) {
    std::string_view whole = number.substr(0, number.find('.'));
    std::string_view decimals = number.substr(std::min(whole.size() + 1, number.size()));
    while (decimals.size() > static_cast<size_t>(shape.MinDecimals) && decimals.ends_with('0'))
        decimals.remove_suffix(1);
    // Whether a 0 stands before the point is up to `MinDigits`.
    if (whole == "0")
        whole = {};

    // Digits that were rounded to zero get no minus: -0.001 as "0.00" is "0.00".
    if (isNegative && number.find_first_not_of("0.") != std::string_view::npos)
        result += '-';
    // MinDigits 3 and "5" give "005"; the zeros are added before the grouping, so commas count
    // them too.
    std::string padded(std::max<size_t>(whole.size(), shape.MinDigits) - whole.size(), '0');
    AppendDigits(result, padded.append(whole), shape.IsGrouped);
    if (shape.MinDecimals > 0 || !decimals.empty()) {
        result.append(1, '.').append(decimals);
        if (decimals.size() < static_cast<size_t>(shape.MinDecimals))
            result.append(shape.MinDecimals - decimals.size(), '0');
    }
}

// What stands between two braces: "0", "0,-12" or "1,10:N2".
struct Place {
    size_t Argument = 0;
    int Width = 0;
    std::string_view Format;
};

int ReadWhole(std::string_view pattern, std::string_view text) {
    auto value = Text::ToInt(Text::Trim(text));
    if (!value)
        Refuse(pattern, "has a place without a number.");
    return *value;
}

Place ReadPlace(std::string_view pattern, std::string_view text) {
    Place place;
    // The format is cut off first, because its own comma, as in "0:#,#", would otherwise be taken
    // for the start of a width.
    if (size_t colon = text.find(':'); colon != std::string_view::npos) {
        place.Format = text.substr(colon + 1);
        text = text.substr(0, colon);
    }
    if (size_t comma = text.find(','); comma != std::string_view::npos) {
        place.Width = ReadWhole(pattern, text.substr(comma + 1));
        text = text.substr(0, comma);
    }
    int argument = ReadWhole(pattern, text);
    if (argument < 0 || std::abs(place.Width) > MaxWidth)
        Refuse(pattern, "has a number out of range.");
    place.Argument = static_cast<size_t>(argument);
    return place;
}

void Align(std::string& result, size_t start, int width) {
    size_t length = Text::Length(std::string_view(result).substr(start));
    size_t wanted = static_cast<size_t>(std::abs(width));
    if (length < wanted)
        result.insert(width > 0 ? start : result.size(), wanted - length, ' ');
}

}  // namespace

void FormatArgument::AppendPlainNumber(std::string& result) const {
    char digits[64];
    std::to_chars_result written{};
    if (IsReal()) {
        // Beyond these sizes the digits would say nothing.
        double size = std::abs(_real);
        auto form =
            size == 0 || (size >= 1e-5 && size < 1e15) ? std::chars_format::fixed : std::chars_format::scientific;
        double value = size == 0 ? 0 : _real;  // without the sign that a 0 may have
        // A float is narrowed back first, so that 0.1f prints as 0.1 and not with the digits that
        // it has as a double.
        written = _kind == Kind::Float ? std::to_chars(digits, std::end(digits), static_cast<float>(value), form)
                                       : std::to_chars(digits, std::end(digits), value, form);
    } else {
        result.append(_kind == Kind::Negative, '-');
        written = std::to_chars(digits, std::end(digits), _magnitude);
    }
    result.append(digits, written.ptr);
}

void FormatArgument::AppendTo(std::string& result, std::string_view format) const {
    if (_kind == Kind::Text || _kind == Kind::OwnText) {
        result += _kind == Kind::Text ? _text : _ownText;
        return;
    }
    if (format.starts_with('|')) {
        result += Plurals::FormFor(IsReal() ? _real : static_cast<double>(_magnitude), format.substr(1));
        return;
    }
    if (format.empty() || (IsReal() && !std::isfinite(_real))) {
        AppendPlainNumber(result);
        return;
    }

    NumberShape shape = ReadShape(format, IsReal());
    char buffer[512];
    std::to_chars_result written =
        IsReal() ? std::to_chars(buffer, std::end(buffer), WithHalfRoundedUp(std::abs(_real), shape.MaxDecimals),
                                 std::chars_format::fixed, shape.MaxDecimals)
                 : std::to_chars(buffer, std::end(buffer), _magnitude);
    bool isNegative = IsReal() ? _real < 0 : _kind == Kind::Negative;
    AppendShaped(result, {buffer, written.ptr}, isNegative, shape);
}

std::string FormatWith(std::string_view pattern, const FormatArgument* arguments, size_t count) {
    std::string result;
    result.reserve(pattern.size() + 16 * count);
    for (size_t at = 0; at < pattern.size();) {
        size_t brace = std::min(pattern.find_first_of("{}", at), pattern.size());
        result += pattern.substr(at, brace - at);
        if (brace == pattern.size())
            break;
        // A doubled brace stands for one and is tested before a place is read, so "{{0}}" gives
        // "{0}".
        if (pattern.substr(brace + 1).starts_with(pattern[brace])) {
            result += pattern[brace];
            at = brace + 2;
            continue;
        }

        size_t end = pattern.find('}', brace);
        if (pattern[brace] == '}' || end == std::string_view::npos)
            Refuse(pattern, "has a brace without its partner.");
        Place place = ReadPlace(pattern, pattern.substr(brace + 1, end - brace - 1));
        if (place.Argument >= count)
            Refuse(pattern, "names an argument that is missing.");
        // "{0,6:N2}" with 1.5 appends "1.50" and then has two spaces inserted at `start`.
        size_t start = result.size();
        arguments[place.Argument].AppendTo(result, place.Format);
        if (place.Width != 0)
            Align(result, start, place.Width);
        at = end + 1;
    }
    return result;
}

// Only mistakes of the pattern are caught. Whatever was already filled in is dropped with the
// unfinished result.
std::string FormatOrLog(std::string_view pattern, const FormatArgument* arguments, size_t count) {
    try {
        return FormatWith(pattern, arguments, count);
    } catch (const std::invalid_argument& mistake) {
        Log::Warning(std::string(mistake.what()) + " It is shown as it is.");
        return std::string(pattern);
    }
}
