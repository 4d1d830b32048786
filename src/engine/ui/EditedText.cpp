/*
 * Edits a text and moves through it by words, counted in UTF-32 characters. Caret and anchor
 * change only through MoveTo, which keeps both between 0 and the length; the other methods index
 * the text relying on that. Inserting and deleting leave no selection behind.
 */
#include "engine/ui/EditedText.h"

#include <algorithm>

namespace {

enum class Kind : uint8_t { Blank, Sign, Letter };

// What is in neither list counts as a letter, digits and the underscore included, so "max_2" is
// one word.
Kind KindOf(char32_t character) {
    constexpr std::u32string_view Blanks = U" \t\n\u00A0\u3000", Signs = U"!\"#$%&'()*+,-./:;<=>?@[\\]^`{|}~";
    if (Blanks.find(character) != std::u32string_view::npos)
        return Kind::Blank;
    return Signs.find(character) != std::u32string_view::npos ? Kind::Sign : Kind::Letter;
}

}  // namespace

void EditedText::SetCharacters(std::u32string characters) {
    _characters = std::move(characters);
    // Selecting the old places again clamps them: a caret at 10 goes to 3 when the new text is
    // "abc".
    Select(_anchor, _caret);
}

std::u32string EditedText::Selected() const {
    return _characters.substr(static_cast<size_t>(SelectionStart()),
                              static_cast<size_t>(SelectionEnd() - SelectionStart()));
}

void EditedText::MoveTo(int place, bool selects) {
    _caret = std::clamp(place, 0, Length());
    if (!selects)
        _anchor = _caret;
}

void EditedText::Select(int from, int to) {
    // The first move sets both places and the second only the caret, so the caret may end up
    // before the anchor.
    MoveTo(from, false);
    MoveTo(to, true);
}

void EditedText::SelectWordAt(int place) {
    if (_characters.empty())
        return;
    // A place behind the last character takes that character, so the end of "hello" still selects
    // the word.
    int start = std::clamp(place, 0, Length() - 1), end = start;
    auto kindAt = [&](int at) { return KindOf(_characters[static_cast<size_t>(at)]); };
    Kind kind = kindAt(start);
    while (start > 0 && kindAt(start - 1) == kind)
        start--;
    while (end < Length() && kindAt(end) == kind)
        end++;
    Select(start, end);
}

// Leaves the run that it stands in, then skips blanks. In "ab, cd" it goes from 0 to 2, where the
// comma is a run of its own, and from there to 4.
int EditedText::WordAfter(int place) const {
    auto at = _characters.begin() + place;
    if (at != _characters.end()) {
        Kind kind = KindOf(*at);
        at = std::find_if(at, _characters.end(), [&](char32_t one) { return KindOf(one) != kind; });
    }
    at = std::find_if(at, _characters.end(), [](char32_t one) { return KindOf(one) != Kind::Blank; });
    return static_cast<int>(at - _characters.begin());
}

int EditedText::WordBefore(int place) const {
    // The reverse iterator points at the character before the place. In "ab, cd" it skips the
    // blank from 4, passes the comma and returns 2.
    auto at = _characters.rbegin() + (Length() - place);
    at = std::find_if(at, _characters.rend(), [](char32_t one) { return KindOf(one) != Kind::Blank; });
    if (at != _characters.rend()) {
        Kind kind = KindOf(*at);
        at = std::find_if(at, _characters.rend(), [&](char32_t one) { return KindOf(one) != kind; });
    }
    return static_cast<int>(_characters.rend() - at);
}

void EditedText::Insert(char32_t character) {
    // Also puts the caret at the start of the selection, where the character then goes.
    DeleteSelection();
    _characters.insert(static_cast<size_t>(_caret), 1, character);
    MoveTo(_caret + 1, false);
}

void EditedText::DeleteSelection() {
    int start = SelectionStart();
    _characters.erase(static_cast<size_t>(start), static_cast<size_t>(SelectionEnd() - start));
    MoveTo(start, false);
}
