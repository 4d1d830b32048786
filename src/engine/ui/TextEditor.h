#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>

#include "base/FunctionRef.h"
#include "base/Math.h"
#include "engine/ui/EditedText.h"

class TextLayout;
struct InputEvent;

// A text while the player writes in it: what keys and presses do, and what is seen of it.
class TextEditor {
public:
    // In characters; 0 = any number.
    int CharacterLimit = 0;
    // Can be selected and copied, not changed.
    bool IsReadOnly = false;
    bool IsMultiLine = false;
    // Shows dots and is never copied.
    bool IsSecret = false;
    // Gets the text so far, the place and the character that comes in; answers what is put there, 0 = nothing.
    using Filter = std::function<char32_t(const std::string& text, int place, char32_t character)>;
    Filter Accepts;

    EditedText Edited;

    std::string Text() const;
    void SetText(std::string_view text);
    // What an input method has not finished yet stands at the caret.
    std::string Shown() const;
    bool IsComposing() const { return !_composed.empty(); }
    // Keeps what an input method has not finished yet.
    void EndComposing() { Write(std::exchange(_composed, {})); }

    enum class Answer : uint8_t { NotForIt, Taken, Submits, Leaves };
    // `shown` is the text as it is laid out, for moves from line to line; may be none.
    Answer Take(const InputEvent& event, TextLayout* shown);
    void Press(int place, int clickCount, bool selects);

    // Selection, composed letters and caret, in the plane of the text.
    void ForEachMark(TextLayout& shown, FunctionRef<void(const Rect& area, bool isCaret)> see) const;
    // Shows the caret for a while, so that it can be followed.
    void WakeCaret();

    // How far a text must be moved along one axis, so that its caret is seen and no room is wasted. Caret and text
    // stand where they would be without the shift.
    struct Span {
        float Start, End;

        float Length() const { return End - Start; }
    };
    static float ShiftToShow(float shift, Span caret, Span text, Span view);

private:
    Answer TakeKey(const InputEvent& event, TextLayout* shown);
    bool TakeShortcut(const InputEvent& event);
    // Where a key leads the caret; none for other keys.
    std::optional<int> PlaceFor(const InputEvent& event, TextLayout* shown) const;
    enum class LineEnd : uint8_t { None, First, Last };
    int PlaceInLine(TextLayout* shown, int linesBelow, LineEnd end = LineEnd::None) const;
    void Write(std::u32string_view characters);
    void Paste(std::string_view text);
    void Delete(int upTo);
    void Copy() const;

    std::u32string _composed;
    // Keyboards without Latin letters write one right behind a key that was pressed with Control.
    bool _skipsLetter = false;
    double _lastAction = 0;
};
