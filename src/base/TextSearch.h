#pragma once

#include <string>
#include <string_view>

namespace TextSearch {

// What finds a text: without case, accents, apostrophes and soft hyphens, with plain blanks and hyphens, and with
// ligatures taken apart, because people leave such things out or have no keys for them. Holds for all languages. What
// was typed and what is searched must both go through here.
std::string Simplify(std::string_view text);
// Only in small letters, and with what keyboards have in place of soft hyphens, no-break spaces and minus signs.
std::string ToTyped(std::string_view text, std::string_view language);

}  // namespace TextSearch
