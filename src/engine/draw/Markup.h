#pragma once

#include <string>
#include <string_view>

namespace Markup {

// Another player's name or line, for use inside a text with tags: it is shown as it is, whatever it holds.
std::string Escape(std::string_view text);

}  // namespace Markup
