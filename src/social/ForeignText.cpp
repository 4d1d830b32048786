/*
 * Makes text from other players fit for display: line breaks become spaces, long text ends in an
 * ellipsis, and markup is switched off or escaped. Show first cuts to the general limit and then
 * shortens further until the label is wide enough.
 */
#include "social/ForeignText.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Text.h"
#include "engine/draw/Markup.h"
#include "engine/ui/Label.h"
#include "ui/localisation/LocalizationManager.h"

std::string ForeignText::Cut(std::string_view text, size_t length) {
    std::u32string characters = Text::ToCharacters(text);
    auto breaksLine = [](char32_t c) { return c < U' ' || c == U'\x85' || c == U'\u2028' || c == U'\u2029'; };
    std::ranges::replace_if(characters, breaksLine, U' ');
    // The ellipsis counts too: 40 characters with a length of 36 keep 35 and gain one. The length
    // must be at least 1.
    if (characters.size() > length)
        characters.replace(length - 1, std::u32string::npos, U"…");
    return Text::FromCharacters(characters);
}

void ForeignText::Show(Label& label, std::string_view text) {
    TextFormat format = label.Format();
    format.IsPlain = true;
    format.Wraps = false;
    label.SetFormat(format);

    size_t length = std::min(Text::Length(text), LongestName);
    label.SetText(Cut(text));
    // Some labels write what is long in smaller letters.
    const bool shrinks = format.SmallestSize > 0 && format.LargestSize > 0;
    const float size = shrinks ? format.LargestSize : format.Size;
    // Width is compared at the largest size: a label 200 wide that shrinks from 30 to 15 has room
    // for 400.
    const float width = label.Rectangle().Width() * (shrinks ? size / format.SmallestSize : 1);
    // Measuring is slow, and no letter is much wider than the font is high.
    while (length > 1 && static_cast<float>(length) * size * 1.5f > width && label.PreferredWidth() > width)
        label.SetText(Cut(text, --length));
}

std::string ForeignText::Localized(const std::string& key, std::string_view name) {
    // Cuts before escaping, so that the limit counts the name's own characters and no escape is
    // cut in half.
    return ::Localized(key, Markup::Escape(Cut(name)));
}
