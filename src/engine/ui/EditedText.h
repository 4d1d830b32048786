#pragma once

#include <string>

// A text with a caret and a selection between the caret and its anchor. Places count characters.
class EditedText {
public:
    const std::u32string& Characters() const { return _characters; }
    int Length() const { return static_cast<int>(_characters.size()); }
    // Caret and anchor stay, as far as the text reaches.
    void SetCharacters(std::u32string characters);

    int Caret() const { return _caret; }
    int Anchor() const { return _anchor; }
    bool HasSelection() const { return _caret != _anchor; }
    int SelectionStart() const { return _caret < _anchor ? _caret : _anchor; }
    int SelectionEnd() const { return _caret < _anchor ? _anchor : _caret; }
    std::u32string Selected() const;

    // The anchor stays where it is when the move selects.
    void MoveTo(int place, bool selects);
    void Select(int from, int to);
    void SelectWordAt(int place);

    // Start of the next word, or of the one before.
    int WordAfter(int place) const;
    int WordBefore(int place) const;

    // In place of the selection.
    void Insert(char32_t character);
    void DeleteSelection();

private:
    std::u32string _characters;
    int _caret = 0;
    int _anchor = 0;
};
