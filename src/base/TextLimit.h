#pragma once

#include <string>
#include <string_view>

#include "base/Text.h"

// Texts that strangers choose, cut where they enter: a very long one would cover the screen or hold it up.
namespace TextLimit {

// More than any account may have.
inline constexpr size_t LongestName = 50;
inline constexpr size_t LongestMessage = 10'000;

inline std::string Name(std::string_view text) {
    return std::string(Text::First(text, LongestName));
}
inline std::string Message(std::string_view text) {
    return std::string(Text::First(text, LongestMessage));
}

}  // namespace TextLimit
