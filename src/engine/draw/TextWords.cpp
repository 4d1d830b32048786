/*
 * Turns a layout into a list of word widths and breaks lines with plain sums over it. The
 * constructor reads the widths once through Add; Break then walks the words for a given width, and
 * WidthWithoutRemnant calls it again with ever smaller ones.
 */
#include "engine/draw/TextWords.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include <pango/pango.h>

TextWords::TextWords(PangoLayout* layout) {
    const char* text = pango_layout_get_text(layout);
    const PangoLogAttr* characters = pango_layout_get_log_attrs_readonly(layout, nullptr);
    std::vector<int> widths;
    for (GSList* line = pango_layout_get_lines_readonly(layout); line; line = line->next) {
        _words.emplace_back();
        for (GSList* item = static_cast<PangoLayoutLine*>(line->data)->runs; item; item = item->next) {
            auto* run = static_cast<PangoLayoutRun*>(item->data);
            widths.resize(static_cast<size_t>(run->item->num_chars));
            pango_glyph_item_get_logical_widths(run, text, widths.data());
            const PangoLogAttr* character = characters + g_utf8_pointer_to_offset(text, text + run->item->offset);
            for (int width : widths) {
                // The flag allows a break before this character. The sum check avoids an empty
                // word at the start of a line.
                if (character->is_line_break && _words.back().Width + _words.back().SpaceBehind > 0)
                    _words.emplace_back();
                Add(width, character->is_white);
                ++character;
            }
        }
        _words.back().EndsLine = true;
    }
}

void TextWords::Add(int width, bool isSpace) {
    Word& word = _words.back();
    if (isSpace)
        word.SpaceBehind += width;
    else
        word.Width += std::exchange(word.SpaceBehind, 0) + width;
}

TextWords::Lines TextWords::Break(int width) const {
    Lines lines;
    int64_t start = 0;
    for (const Word& word : _words) {
        // A word that starts a line stays there even if it is too wide.
        if (start > 0 && start + word.Width > width) {
            ++lines.Count;
            start = 0;
        }
        const int64_t end = start + word.Width + (word.EndsLine ? word.SpaceBehind : 0);
        lines.Last = static_cast<int>(end);
        lines.Widest = std::max(lines.Widest, lines.Last);
        start = end + word.SpaceBehind;
        if (word.EndsLine) {
            ++lines.Count;
            start = 0;
        }
    }
    return lines;
}

int TextWords::WidthWithoutRemnant(int width) const {
    const size_t count = Break(width).Count;
    // Each step moves a word to the next line.
    while (true) {
        const Lines lines = Break(width);
        if (lines.Count > count || lines.Widest > width)
            return 0;
        if (!IsRemnant(static_cast<float>(lines.Last), static_cast<float>(lines.Widest)))
            return width;
        // One unit less than the widest line is the largest width that changes anything. Words of
        // 40, 40 and 10 with spaces of 10 give lines of 90 and 10 at width 100; at 89 they give 40
        // and 60.
        width = lines.Widest - 1;
    }
}
