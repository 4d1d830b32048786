/*
 * Splits a text at its line breaks and gathers as many whole lines into each block as the limits
 * allow. A line that is too long even alone is wrapped at its spaces instead, and gets blocks of
 * its own.
 */
#include "ui/display/TextBlocks.h"

#include <algorithm>
#include <span>

#include "base/Text.h"

namespace {

constexpr float WidthOfCharacter = 16;

using Lines = std::vector<std::string>;

std::string Join(std::span<const std::string> lines) {
    return Text::Join({lines.begin(), lines.end()}, "\n");
}

// How many lines fit into one block; 0 when not even the first does.
size_t CountFitting(std::span<const std::string> lines) {
    size_t characters = 0, count = 0;
    for (const std::string& line : lines.first(std::min(lines.size(), TextBlocks::MAX_LINES_PER_LABEL))) {
        characters += Text::Length(line);
        // Lines of 600 and 399 characters share a block; with 600 and 400 the second has to wait
        // for the next one.
        if (characters >= TextBlocks::MAX_CHARS_PER_LABEL)
            break;
        count++;
    }
    return count;
}

// The width is an estimate of 16 a character. At a label width of 100, words of 3, 2 and 4 letters
// add up to 48, 80 and 144, so the third opens a new line and counts 64 there. A word is never
// broken, however long it is.
Lines Wrap(const std::string& line, float labelWidth) {
    Lines wrapped;
    float width = 0;
    for (const std::string& word : Text::Split(line, ' ')) {
        float wordWidth = WidthOfCharacter * static_cast<float>(Text::Length(word));
        width += wordWidth;
        if (wrapped.empty() || width >= labelWidth) {
            wrapped.push_back(word);
            width = wordWidth;
        } else {
            wrapped.back() += " " + word;
        }
    }
    return wrapped;
}

}  // namespace

std::vector<std::string> TextBlocks::Split(std::string_view text, float labelWidth) {
    std::vector<std::string> blocks;
    const Lines all = Text::Split(text, '\n');
    for (std::span<const std::string> lines = all; !lines.empty();) {
        // 0 means that the first line alone reaches the limit of characters. Each way takes at
        // least one line off the front, so the loop ends.
        if (size_t count = CountFitting(lines)) {
            blocks.push_back(Join(lines.first(count)));
            lines = lines.subspan(count);
            continue;
        }
        const Lines wrapped = Wrap(lines.front(), labelWidth);
        for (size_t from = 0; from < wrapped.size(); from += MAX_LINES_PER_LABEL) {
            size_t count = std::min(MAX_LINES_PER_LABEL, wrapped.size() - from);
            blocks.push_back(Join(std::span(wrapped).subspan(from, count)));
        }
        lines = lines.subspan(1);
    }
    return blocks;
}
