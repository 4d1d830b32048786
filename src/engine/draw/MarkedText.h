#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Math.h"

enum class TextMark { Bold, Italic, Strike, Unbroken, Colour, Centred, Picture };

// A stretch of shown text, in bytes, that a tag changes.
struct TextSpan {
    TextMark Mark;
    size_t Start;
    size_t End;
    // The colour of a colour tag. A strike has the one in force where it opened; none = that of the whole text.
    std::optional<::Colour> Colour;
    // Which picture a picture tag shows.
    std::string Name;
};

struct MarkedText {
    // Without tags; a picture is one U+FFFC.
    std::string Shown;
    // Later ones lie over earlier ones.
    std::vector<TextSpan> Spans;

    static MarkedText Parse(std::string_view text);
    static MarkedText Plain(std::string_view text) { return {std::string(text), {}}; }
};
