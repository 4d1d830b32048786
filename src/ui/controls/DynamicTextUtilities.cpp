#include "ui/controls/DynamicTextUtilities.h"

#include <algorithm>
#include <cctype>

#include "base/Text.h"

// `markup` is given in lower case and found in any.
static size_t FindMarkup(std::string_view text, std::string_view markup, size_t from) {
    auto found = std::search(text.begin() + static_cast<ptrdiff_t>(from), text.end(), markup.begin(), markup.end(),
                             [](unsigned char a, char b) { return std::tolower(a) == b; });
    return found == text.end() ? std::string::npos : static_cast<size_t>(found - text.begin());
}

std::string DynamicTextUtilities::FixupStringTags(const std::string& inString) {
    constexpr std::string_view Colour = "color=", Icon = "img=texticons/";
    // Digits that nobody sees, struck through by a line that everybody sees.
    constexpr char Line[] =
        "<br><nobr><align=center><color=#8B826EFF><s><color=#00000000>000000000000000</color></s></color></align>"
        "</nobr><br>";
    std::string text = inString;
    for (size_t at = 0; (at = FindMarkup(text, Colour, at)) != std::string::npos;) {
        at += Colour.size();
        if (at < text.size() && text[at] != '#')
            text.insert(at, 1, '#');
    }
    // Only the first icon has to be written exactly so.
    for (size_t at = text.find("img=TextIcons/"); at != std::string::npos; at = FindMarkup(text, Icon, at)) {
        text.replace(at, Icon.size(), "sprite name=\"");
        at = text.find('/', at);
        if (at == std::string::npos)
            break;
        text[at] = '"';
    }
    return Text::Replace(std::move(text), "<sep>", Line);
}
