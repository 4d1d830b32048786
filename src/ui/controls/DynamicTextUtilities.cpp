#include "ui/controls/DynamicTextUtilities.h"

#include <algorithm>
#include <regex>

#include "base/Text.h"

std::string DynamicTextUtilities::FixupStringTags(const std::string& inString) {
    static const std::regex colour("(color=)([^#])", std::regex::icase);
    static const std::regex icon("img=TextIcons/([^/]*)/", std::regex::icase);
    // Digits that nobody sees, struck through by a line that everybody sees.
    constexpr char Line[] =
        "<br><nobr><align=center><color=#8B826EFF><s><color=#00000000>000000000000000</color></s></color></align>"
        "</nobr><br>";
    std::string text = inString;
    // Searching by patterns is slow, and most texts have no tag with a value.
    if (text.find('=') != std::string::npos) {
        text = std::regex_replace(text, colour, "$1#$2");
        // Only the first icon has to be written exactly so.
        const size_t first = std::min(text.find("img=TextIcons/"), text.size());
        text = text.substr(0, first) + std::regex_replace(text.substr(first), icon, "sprite name=\"$1\"");
    }
    return Text::Replace(std::move(text), "<sep>", Line);
}
