#pragma once

#include <string>
#include <string_view>

class Label;

// Names and lines that other players wrote: always plain text, and never longer than their place.
namespace ForeignText {

inline constexpr size_t LongestName = 36;

// One line of at most so many characters.
std::string Cut(std::string_view text, size_t length = LongestName);

// Shows the text in a label of one line, whose width must be final.
void Show(Label& label, std::string_view text);

// The text of a key, with tags, and the name for its {0}.
std::string Localized(const std::string& key, std::string_view name);

}  // namespace ForeignText
