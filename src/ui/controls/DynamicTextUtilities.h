#pragma once

#include <string>

namespace DynamicTextUtilities {

// Turns the markup that translators write into that of labels: colours get their "#", icons become sprites, and <sep> a
// line across.
std::string FixupStringTags(const std::string& inString);

}  // namespace DynamicTextUtilities
