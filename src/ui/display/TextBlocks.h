#pragma once

#include <string>
#include <string_view>
#include <vector>

// Cuts a long text into parts that a label shows without effort.
namespace TextBlocks {

inline constexpr size_t MAX_LINES_PER_LABEL = 20;
inline constexpr size_t MAX_CHARS_PER_LABEL = 1000;

// Each has at most 20 lines and fewer than 1000 characters. A line that is longer by itself is wrapped to about the
// width of the label.
std::vector<std::string> Split(std::string_view text, float labelWidth);

}  // namespace TextBlocks
