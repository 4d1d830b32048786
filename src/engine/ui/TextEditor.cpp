/*
 * Turns input events and presses into changes of Edited, and answers whether an event was taken,
 * submits or leaves. Take passes written characters to Write and keys to TakeKey, which tries
 * shortcuts first, then editing keys, then moves of the caret. Typing, pasting and ending a
 * composition all go through Write and so share its checks. Unfinished letters stay in
 * `_composed`, outside Edited; Shown adds them for display only, so places behind the caret differ
 * between the two texts.
 */
#include "engine/ui/TextEditor.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/Text.h"
#include "engine/GameTime.h"
#include "engine/device/Clipboard.h"
#include "engine/draw/TextLayout.h"
#include "engine/input/InputEvents.h"

std::string TextEditor::Text() const {
    return Text::FromCharacters(Edited.Characters());
}

void TextEditor::SetText(std::string_view text) {
    // Unfinished letters belonged to the old text and would otherwise turn up in the new one.
    _composed.clear();
    Edited.SetCharacters(Text::ToCharacters(text));
}

std::string TextEditor::Shown() const {
    // One dot for each character keeps the places equal, so caret and selection fit the hidden
    // text as well.
    std::u32string shown = IsSecret ? std::u32string(Edited.Characters().size(), U'•') : Edited.Characters();
    shown.insert(static_cast<size_t>(Edited.Caret()), _composed);
    return Text::FromCharacters(shown);
}

TextEditor::Answer TextEditor::Take(const InputEvent& event, TextLayout* shown) {
    Answer answer = Answer::Taken;
    // The flag holds for a single event: each one clears it here, and only TakeKey sets it again
    // for the next.
    const bool skipsLetter = std::exchange(_skipsLetter, false);
    if (event.Kind == InputKind::Written || event.Kind == InputKind::Composed) {
        std::u32string characters = Text::ToCharacters(event.Text);
        // Each composed event brings the unfinished letters as a whole, so they are replaced, not
        // added to. A written one ends the composition.
        _composed = event.Kind == InputKind::Composed && !IsReadOnly ? characters : std::u32string();
        if (event.Kind == InputKind::Written && !skipsLetter)
            Write(characters);
    } else if (event.Kind == InputKind::KeyDown && _composed.empty()) {
        answer = TakeKey(event, shown);
    } else {
        // Also reached by keys pressed during a composition: they belong to the input method, and
        // Backspace must not delete finished text meanwhile.
        return Answer::NotForIt;
    }
    WakeCaret();
    return answer;
}

void TextEditor::Press(int place, int clickCount, bool selects) {
    WakeCaret();
    if (clickCount >= 3)
        Edited.Select(0, Edited.Length());
    else if (clickCount == 2)
        Edited.SelectWordAt(place);
    else
        Edited.MoveTo(place, selects);
}

// --- Keys ---

TextEditor::Answer TextEditor::TakeKey(const InputEvent& event, TextLayout* shown) {
    // Control together with Alt writes characters on many keyboards, so it must not set off
    // shortcuts.
    bool hasControl = event.HasControl && !event.HasAlt;
    const bool isShortcut = hasControl && TakeShortcut(event);
    // The right Control key writes letters such as œ on some keyboards.
    _skipsLetter = isShortcut || (hasControl && Keyboard::IsHeld(Key::LeftControl));
    if (isShortcut)
        return Answer::Taken;
    int caret = Edited.Caret();
    switch (event.Key) {
        case Key::Escape:
            return Answer::Leaves;
        case Key::Return:
        case Key::KeypadEnter:
            // A held Return is swallowed here, so that it submits only once.
            if (!IsMultiLine)
                return event.IsRepeat ? Answer::Taken : Answer::Submits;
            Write(U"\n");
            return Answer::Taken;
        case Key::Backspace:
            Delete(hasControl ? Edited.WordBefore(caret) : caret - 1);
            return Answer::Taken;
        case Key::Delete:
            Delete(hasControl ? Edited.WordAfter(caret) : caret + 1);
            return Answer::Taken;
        default:
            break;
    }
    // A key that leads nowhere is still taken. Letters end up here, too; their text arrives in an
    // event of its own.
    if (auto place = PlaceFor(event, shown))
        Edited.MoveTo(*place, event.HasShift);
    return Answer::Taken;
}

bool TextEditor::TakeShortcut(const InputEvent& event) {
    switch (event.Key) {
        case Key::A:
            Edited.Select(0, Edited.Length());
            return true;
        case Key::X:
            Copy();
            // Copy leaves a secret text out, so cutting it would destroy what the clipboard never
            // got. In a read-only text the copy is made and Delete refuses.
            if (!IsSecret && Edited.HasSelection())
                Delete(Edited.Caret());
            return true;
        case Key::C:
            Copy();
            return true;
        case Key::V:
            Paste(Text::MakeValid(Clipboard::Text()));
            return true;
        default:
            return false;
    }
}

std::optional<int> TextEditor::PlaceFor(const InputEvent& event, TextLayout* shown) const {
    int caret = Edited.Caret();
    // An arrow without Shift or Control first lets go of the selection: with 2 to 5 selected, Left
    // leads to 2 and Right to 5, wherever the caret is.
    bool byWord = event.HasControl, leavesSelection = Edited.HasSelection() && !event.HasShift && !byWord;
    switch (event.Key) {
        case Key::Left:
            return leavesSelection ? Edited.SelectionStart() : byWord ? Edited.WordBefore(caret) : caret - 1;
        case Key::Right:
            return leavesSelection ? Edited.SelectionEnd() : byWord ? Edited.WordAfter(caret) : caret + 1;
        case Key::Home:
            return byWord ? 0 : PlaceInLine(shown, 0, LineEnd::First);
        case Key::End:
            return byWord ? Edited.Length() : PlaceInLine(shown, 0, LineEnd::Last);
        case Key::Up:
            return IsMultiLine ? PlaceInLine(shown, -1) : 0;
        case Key::Down:
            return IsMultiLine ? PlaceInLine(shown, 1) : Edited.Length();
        default:
            return std::nullopt;
    }
}

// So many lines below the caret, or at an end of its own line.
int TextEditor::PlaceInLine(TextLayout* shown, int linesBelow, LineEnd end) const {
    // Lines are known only from the layout; without one the caret stays.
    if (!shown)
        return Edited.Caret();
    Rect caret = shown->CaretAt(Edited.Caret()), text = shown->TextBounds();
    // A point just outside the text's bounds makes PositionAt land at that end of the line. The y
    // axis points up, so lines below are subtracted: from a centre at -10 and a height of 20, one
    // line down is -30.
    float x = end == LineEnd::First ? text.x - 1 : end == LineEnd::Last ? text.Max().x + 1 : caret.x;
    return shown->PositionAt({x, caret.Centre().y - static_cast<float>(linesBelow) * caret.height});
}

void TextEditor::Write(std::u32string_view characters) {
    if (IsReadOnly)
        return;
    for (char32_t character : characters) {
        bool isControl = (character < U' ' && character != U'\n') || character == 0x7F;
        // What is selected does not count: with a limit of 5 and 2 of 5 characters selected, 3
        // remain and there is room to overwrite them.
        int lengthWithout = Edited.Length() - (Edited.SelectionEnd() - Edited.SelectionStart());
        if (isControl || (CharacterLimit > 0 && lengthWithout >= CharacterLimit))
            continue;
        // Asked for each character with the text as it stands by then, so within a paste the
        // filter sees those already put in.
        if (Accepts)
            character = Accepts(Text(), Edited.SelectionStart(), character);
        // After the filter, so that a line break it answers with becomes a space as well.
        if (character == U'\n' && !IsMultiLine)
            character = U' ';
        if (character)
            Edited.Insert(character);
    }
}

// Who copies a line often copies its end, too.
void TextEditor::Paste(std::string_view text) {
    constexpr const char* LineEnds = "\r\n";
    if (!IsMultiLine) {
        // Text of nothing but line ends gives npos, which min turns into the full size, leaving an
        // empty text; below, npos + 1 wraps to 0. From "\nab\r\n" one character goes in front and
        // 4 - 2 = 2 behind. Breaks in between are left to Write.
        text.remove_prefix(std::min(text.find_first_not_of(LineEnds), text.size()));
        text.remove_suffix(text.size() - (text.find_last_not_of(LineEnds) + 1));
    }
    Write(Text::ToCharacters(text));
}

// The selection, or else what lies between the caret and a place.
void TextEditor::Delete(int upTo) {
    if (IsReadOnly)
        return;
    // Selecting up to the place first lets both cases end in the same deletion.
    if (!Edited.HasSelection())
        Edited.MoveTo(upTo, true);
    Edited.DeleteSelection();
}

void TextEditor::Copy() const {
    if (!IsSecret && Edited.HasSelection())
        Clipboard::SetText(Text::FromCharacters(Edited.Selected()));
}

// --- Looks ---

void TextEditor::WakeCaret() {
    _lastAction = GameTime::RealSinceStart();
}

void TextEditor::ForEachMark(TextLayout& shown, FunctionRef<void(const Rect& area, bool isCaret)> see) const {
    constexpr float Thin = 2;
    int caret = Edited.Caret(), composed = static_cast<int>(_composed.size());
    for (const Rect& part : shown.Selection(Edited.Anchor(), caret))
        see(part, false);
    // In the laid out text the composed letters follow the caret directly; they get a thin line
    // instead of a filled area.
    for (const Rect& part : shown.Selection(caret, caret + composed))
        see({part.x, part.y, part.width, Thin}, true);

    // Lit in the first half of each second since the last action: at 0.3 and 1.2 seconds it is
    // seen, at 0.7 it is not. Typing therefore keeps it visible.
    bool isLit = std::fmod(GameTime::RealSinceStart() - _lastAction, 1.0) < 0.5;
    if (!isLit || IsReadOnly)
        return;
    Rect place = shown.CaretAt(caret + composed);
    see({place.x - Thin / 2, place.y, Thin, place.height}, true);
}

float TextEditor::ShiftToShow(float shift, Span caret, Span text, Span view) {
    // A text that fits needs no shift. This also keeps the bounds of the clamp below in order,
    // which need a text longer than the view.
    if (text.Length() <= view.Length())
        return 0;
    // With a view of 0 to 100, a text of 0 to 300 and a caret at 150 to 152, a shift of 0 becomes
    // 100 - 152 = -52, just enough to show the caret. The last clamp, here -200 to 0, leaves no
    // gap at either end.
    shift = std::min(shift, view.End - caret.End);
    shift = std::max(shift, view.Start - caret.Start);
    return std::clamp(shift, view.End - text.End, view.Start - text.Start);
}
