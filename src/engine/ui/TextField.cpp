#include "engine/ui/TextField.h"

#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "engine/GameTime.h"
#include "engine/device/Clipboard.h"
#include "engine/input/InputEvents.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Selection.h"
#include "engine/ui/TextFieldMarks.h"

DESCRIBE(TextField) {
    FIELD_AS("text", _text);
    FIELD_AS("characterLimit", _characterLimit);
    FIELD_AS("readOnly", _isReadOnly);
    FIELD_AS("multiLine", _isMultiLine);
    FIELD_AS("secret", _isSecret);
    FIELD_AS("label", _label);
    FIELD_AS("placeholder", _placeholder);
    FIELD_AS("caretColour", _caretColour);
    FIELD_AS("selectionColour", _selectionColour);
}

void TextField::Created() {
    if (!_label)
        return;
    TextFormat format = _label->Format();
    format.IsPlain = true;
    format.Wraps = _isMultiLine;
    _label->SetFormat(format);
    _labelPlace = _label->Rectangle().AnchoredPosition();

    SceneObject& area = *_label->Object().Parent();
    if (!area.GetComponent<Mask>())
        area.AddComponent<Mask>();
    Ref<SceneObject> marks = area.FindChild(TextFieldMarks::ObjectName);
    if (!marks) {
        marks = SceneObject::Make(TextFieldMarks::ObjectName, &area);
        marks->SetLayer(Object().Layer());
        marks->SetSiblingIndex(_label->Object().SiblingIndex());
        marks->AddComponent<TextFieldMarks>()->SetPointerTarget(false);
    }
    auto graphic = marks->GetComponent<TextFieldMarks>();
    graphic->Field = this;
    graphic->Rectangle().Fill();
}

void TextField::Enabled() {
    Selectable::Enabled();
    Show();
    if (_wantsFocus)
        Focus();
}

void TextField::Disabled() {
    Selectable::Disabled();
    EndEdit();
}

void TextField::FieldsWritten() {
    _edited.SetCharacters(Text::ToCharacters(_text));
    Show();
}

// --- Text ---

void TextField::Change(std::string text, bool tells) {
    if (_characterLimit > 0)
        text = Text::First(text, static_cast<size_t>(_characterLimit));
    if (text == _text)
        return;
    _text = std::move(text);
    _composed.clear();
    _edited.SetCharacters(Text::ToCharacters(_text));
    Show();
    if (tells)
        OnValueChanged(_text);
}

void TextField::SetCharacterLimit(int limit) {
    _characterLimit = limit;
    Change(_text, true);
}

void TextField::SetSecret(bool secret) {
    _isSecret = secret;
    Show();
}

void TextField::SelectText(int from, int to) {
    _edited.Select(from, to);
}

void TextField::Write(std::u32string_view characters) {
    if (_isReadOnly)
        return;
    for (char32_t character : characters) {
        if (character == U'\n' && !_isMultiLine)
            character = U' ';
        bool isControl = (character < U' ' && character != U'\n') || character == 0x7F;
        int lengthWithout = _edited.Length() - (_edited.SelectionEnd() - _edited.SelectionStart());
        if (isControl || (_characterLimit > 0 && lengthWithout >= _characterLimit))
            continue;
        if (_filter)
            character = _filter(Text::FromCharacters(_edited.Characters()), _edited.SelectionStart(), character);
        if (character)
            _edited.Insert(character);
    }
    TakeOver();
}

// After the player has changed the text.
void TextField::TakeOver() {
    std::string text = Text::FromCharacters(_edited.Characters());
    if (text == _text)
        return;
    _text = std::move(text);
    Show();
    OnValueChanged(_text);
}

// --- Focus ---

void TextField::Focus() {
    _wantsFocus = !IsActiveAndEnabled();
    if (_wantsFocus)
        return;
    Select();
    BeginEdit();
}

void TextField::Unfocus() {
    if (Selection::Current() == &Object())
        Selection::Clear();
    EndEdit();
}

void TextField::BeginEdit() {
    if (_hasFocus || !IsActiveAndEnabled() || !IsInteractable())
        return;
    _hasFocus = true;
    _lastAction = GameTime::RealSinceStart();
    _edited.Select(0, _edited.Length());
}

void TextField::EndEdit() {
    _wantsFocus = false;
    if (!std::exchange(_hasFocus, false))
        return;
    _composed.clear();
    InputEvents::EndWriting();
    Show();
    // Nobody waits for what a closed window has to say.
    if (!IsDestroyed())
        OnEndEdit(_text);
}

void TextField::OnSelect(UiEvent& event) {
    Selectable::OnSelect(event);
    BeginEdit();
}

void TextField::OnDeselect(UiEvent& event) {
    Selectable::OnDeselect(event);
    EndEdit();
}

void TextField::OnSubmit(UiEvent&) {
    BeginEdit();
}

// --- Pointer ---

int TextField::PlaceAt(const PointerEvent& event) {
    auto point = _label ? _label->Rectangle().ScreenToLocal(event.Position, event.PressCamera.Get()) : std::nullopt;
    return point ? _label->UpToDate().PositionAt(*point) : 0;
}

void TextField::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (!Takes(event))
        return;
    BeginEdit();
    _lastAction = GameTime::RealSinceStart();
    if (event.ClickCount >= 3)
        SelectAllText();
    else if (event.ClickCount == 2)
        _edited.SelectWordAt(PlaceAt(event));
    else
        _edited.MoveTo(PlaceAt(event), Keyboard::IsShiftHeld());
}

void TextField::OnPrepareDrag(PointerEvent& event) {
    // The second of two quick presses selects a word; a trembling hand must not undo it.
    event.WaitsForDistance = event.ClickCount > 1;
}

void TextField::OnDrag(PointerEvent& event) {
    if (_hasFocus && Takes(event))
        _edited.MoveTo(PlaceAt(event), true);
}

// --- Keys ---

void TextField::OnUpdateSelected(UiEvent& event) {
    if (!_hasFocus)
        return;
    event.Use();
    for (const InputEvent& input : std::vector(InputEvents::OfFrame())) {
        if (!_hasFocus)
            return;
        if (input.Kind == InputKind::Written || input.Kind == InputKind::Composed) {
            std::u32string characters = Text::ToCharacters(input.Text);
            _composed = input.Kind == InputKind::Composed && !_isReadOnly ? characters : std::u32string();
            if (input.Kind == InputKind::Written)
                Write(characters);
            Show();
        } else if (input.Kind == InputKind::KeyDown && _composed.empty()) {
            TakeKey(input);
        } else {
            continue;
        }
        _lastAction = GameTime::RealSinceStart();
    }
}

void TextField::TakeKey(const InputEvent& event) {
    bool hasControl = event.HasControl && !event.HasAlt;
    if (hasControl && TakeShortcut(event))
        return;
    int caret = _edited.Caret();
    switch (event.Key) {
        case Key::Escape:
            return EndEdit();
        case Key::Return:
        case Key::KeypadEnter:
            return _isMultiLine ? Write(U"\n") : Submit();
        case Key::Backspace:
            return Delete(hasControl ? _edited.WordBefore(caret) : caret - 1);
        case Key::Delete:
            return Delete(hasControl ? _edited.WordAfter(caret) : caret + 1);
        default:
            break;
    }
    int place = PlaceFor(event);
    if (place != NoPlace)
        _edited.MoveTo(place, event.HasShift);
}

bool TextField::TakeShortcut(const InputEvent& event) {
    switch (event.Key) {
        case Key::A:
            SelectAllText();
            return true;
        case Key::X:
            Copy();
            if (!_isSecret && _edited.HasSelection())
                Delete(_edited.Caret());
            return true;
        case Key::C:
            Copy();
            return true;
        case Key::V:
            Write(Text::ToCharacters(Text::MakeValid(Clipboard::Text())));
            return true;
        default:
            return false;
    }
}

// Where a key leads the caret.
int TextField::PlaceFor(const InputEvent& event) {
    int caret = _edited.Caret();
    bool byWord = event.HasControl, leavesSelection = _edited.HasSelection() && !event.HasShift && !byWord;
    switch (event.Key) {
        case Key::Left:
            return leavesSelection ? _edited.SelectionStart() : byWord ? _edited.WordBefore(caret) : caret - 1;
        case Key::Right:
            return leavesSelection ? _edited.SelectionEnd() : byWord ? _edited.WordAfter(caret) : caret + 1;
        case Key::Home:
            return byWord ? 0 : PlaceInLine(0, LineEnd::First);
        case Key::End:
            return byWord ? _edited.Length() : PlaceInLine(0, LineEnd::Last);
        case Key::Up:
            return _isMultiLine ? PlaceInLine(-1) : 0;
        case Key::Down:
            return _isMultiLine ? PlaceInLine(1) : _edited.Length();
        default:
            return NoPlace;
    }
}

// So many lines below the caret, or at an end of its own line.
int TextField::PlaceInLine(int linesBelow, LineEnd end) {
    if (!_label)
        return _edited.Caret();
    TextLayout& layout = _label->UpToDate();
    Rect caret = layout.CaretAt(_edited.Caret()), text = layout.TextBounds();
    float x = end == LineEnd::First ? text.x - 1 : end == LineEnd::Last ? text.Max().x + 1 : caret.x;
    return layout.PositionAt({x, caret.Centre().y - static_cast<float>(linesBelow) * caret.height});
}

// The selection, or else what lies between the caret and a place.
void TextField::Delete(int upTo) {
    if (_isReadOnly)
        return;
    if (!_edited.HasSelection())
        _edited.MoveTo(upTo, true);
    _edited.DeleteSelection();
    TakeOver();
}

void TextField::Submit() {
    OnSubmitted(_text);
    EndEdit();
}

void TextField::Copy() const {
    if (!_isSecret && _edited.HasSelection())
        Clipboard::SetText(Text::FromCharacters(_edited.Selected()));
}

// --- Looks ---

void TextField::Show() {
    if (_placeholder)
        _placeholder->Object().SetActive(_text.empty() && _composed.empty());
    if (!_label)
        return;
    std::u32string shown = _isSecret ? std::u32string(_edited.Characters().size(), U'•') : _edited.Characters();
    shown.insert(static_cast<size_t>(_edited.Caret()), _composed);
    _label->SetText(Text::FromCharacters(shown));
}

void TextField::LateFrame() {
    Selectable::LateFrame();
    if (!_label)
        return;
    if (_hasFocus && !IsInteractable())
        EndEdit();
    KeepCaretVisible();
    if (_hasFocus && !_isReadOnly)
        InputEvents::BeginWriting(OnScreen(_label->UpToDate().CaretAt(_edited.Caret())));
}

// How far a text must be moved along one axis, so that its caret is seen and no room is wasted.
static float ShiftFor(float shift, Vector2 caret, Vector2 text, Vector2 view) {
    if (text.y - text.x <= view.y - view.x)
        return 0;
    shift = std::min(shift, view.y - caret.y);
    shift = std::max(shift, view.x - caret.x);
    return std::clamp(shift, view.y - text.y, view.x - text.x);
}

void TextField::KeepCaretVisible() {
    auto& label = _label->Rectangle();
    Vector2 shift = label.AnchoredPosition() - _labelPlace;
    if (!_hasFocus) {
        label.SetAnchoredPosition(_labelPlace);
        return;
    }
    // Everything as it would be without the shift, in the space of the visible area.
    constexpr float Room = 2;
    Vector2 origin = static_cast<Vector2>(label.LocalPosition()) - shift;
    Rect caret = _label->UpToDate().CaretAt(_edited.Caret()), text = _label->UpToDate().TextBounds();
    Rect view = ::Rectangle::Of(_label->Object().Parent()->Transform()).Area();
    text.width += Room;
    caret.width += Room;
    Vector2 low = origin + caret.Min(), high = origin + caret.Max();
    Vector2 textLow = origin + text.Min(), textHigh = origin + text.Max();
    shift = {ShiftFor(shift.x, {low.x, high.x}, {textLow.x, textHigh.x}, {view.x, view.Max().x}),
             ShiftFor(shift.y, {low.y, high.y}, {textLow.y, textHigh.y}, {view.y, view.Max().y})};
    label.SetAnchoredPosition(_labelPlace + shift);
}

Rect TextField::OnScreen(const Rect& inLabel) const {
    auto canvas = Canvas::Of(Object());
    auto camera = canvas ? canvas->Camera() : nullptr;
    auto toScreen = [&](Vector2 point) {
        Vector3 world = _label->Rectangle().ToWorld(Vector3(point));
        return static_cast<Vector2>(camera ? camera->WorldToScreen(world) : world);
    };
    Vector2 low = toScreen(inLabel.Min()), high = toScreen(inLabel.Max());
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}
