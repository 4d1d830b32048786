#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Format.h"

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
