/*
 * Lets the player write into a label and tells listeners what was written. Text runs two ways:
 * Change puts text from code into the editor, while OnUpdateSelected feeds the frame's input to
 * the editor and TakeText copies the result back into _text. Both ways end in Show, and
 * OnValueChanged is raised only for a real difference. BeginEdit and EndEdit bound the time of
 * focus; selection, pointer and code can each ask for them, so _hasFocus turns a repeated call
 * into nothing. LateFrame then shifts the label to keep the caret in view.
 */
#include "engine/ui/TextField.h"

#include "base/Text.h"
#include "engine/input/InputEvents.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Selection.h"
#include "engine/ui/TextFieldMarks.h"

DESCRIBE(TextField) {
    PROPERTY(_text);
    FIELD_AS("characterLimit", _editor.CharacterLimit);
    FIELD_AS("readOnly", _editor.IsReadOnly);
    FIELD_AS("multiLine", _editor.IsMultiLine);
    FIELD_AS("secret", _editor.IsSecret);
    PROPERTIES(_label, _placeholder, _caretColour, _selectionColour, _takesLineAfterLine, _wraps);
}

void TextField::Created() {
    if (!_label)
        return;
    TextFormat format = _label->Format();
    format.IsPlain = true;
    format.Wraps = _editor.IsMultiLine || _wraps;
    _label->SetFormat(format);
    _label->SetRunsOut(true);
    // KeepCaretVisible measures its shifts from this place, so it must be read before the label is
    // first moved.
    _labelPlace = _label->Rectangle().AnchoredPosition();

    SceneObject& area = *_label->Object().Parent();
    // The label is moved about to follow the caret, so its parent has to cut off what lies
    // outside.
    if (!area.GetComponent<Mask>())
        area.AddComponent<Mask>();
    // Looked up by name first, so that an area which already has marks doesn't get a second set.
    Ref<SceneObject> marks = area.FindChild(TextFieldMarks::ObjectName);
    if (!marks) {
        marks = SceneObject::Make(TextFieldMarks::ObjectName, &area);
        marks->SetLayer(Object().Layer());
        // Taking the label's own index puts the marks before it among the siblings, and so behind
        // the letters.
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
    _editor.SetText(_text);
    Show();
}

// --- Text ---

void TextField::Change(std::string text, bool tells) {
    if (_editor.CharacterLimit > 0)
        text = Text::First(text, static_cast<size_t>(_editor.CharacterLimit));
    if (text == _text)
        return;
    _text = std::move(text);
    _editor.SetText(_text);
    Show();
    if (tells)
        OnValueChanged(_text);
}

void TextField::SetCharacterLimit(int limit) {
    _editor.CharacterLimit = limit;
    // Puts the present text through the new limit: with 3, "hello" becomes "hel" and listeners
    // hear of it. A text that fits is left alone.
    Change(_text, true);
}

void TextField::SetSecret(bool secret) {
    _editor.IsSecret = secret;
    Show();
}

void TextField::SelectText(int from, int to) {
    _editor.Edited.Select(from, to);
}

// After the player has changed the text.
void TextField::TakeText() {
    // The exchange hands out the old text, and the comparison reads _text after it, so old is
    // compared with new.
    bool isChanged = std::exchange(_text, _editor.Text()) != _text;
    Show();
    if (isChanged)
        OnValueChanged(_text);
}

// --- Focus ---

void TextField::Focus() {
    // An inactive field only remembers the wish, and Enabled calls this again. EndEdit drops the
    // wish.
    _wantsFocus = !IsActiveAndEnabled();
    if (_wantsFocus)
        return;
    Select();
    // Select may have led here already through OnSelect. The direct call serves a field that is
    // still selected but no longer edited.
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
    _editor.WakeCaret();
    // A half line goes on. All else is marked, so that the next letter replaces it.
    const int end = _editor.Edited.Length();
    _editor.Edited.Select(_takesLineAfterLine ? end : 0, end);
}

void TextField::EndEdit() {
    _wantsFocus = false;
    // The flag falls before any event is raised, so a handler that unfocuses the field again
    // causes no second OnEndEdit.
    if (!std::exchange(_hasFocus, false))
        return;
    _editor.EndComposing();
    InputEvents::EndWriting();
    // Nobody waits for what a closed window has to say.
    if (IsDestroyed())
        return;
    TakeText();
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

// EndEdit leaves the object selected, so a later submit can start the edit again.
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
    // Must follow BeginEdit, whose selection of the whole text would otherwise replace the place
    // that was pressed.
    _editor.Press(PlaceAt(event), event.ClickCount, Keyboard::IsShiftHeld());
}

void TextField::OnPrepareDrag(PointerEvent& event) {
    // The second of two quick presses selects a word, and a trembling hand would begin a selection of its own.
    event.WaitsForDistance = event.ClickCount > 1;
}

void TextField::OnDrag(PointerEvent& event) {
    if (_hasFocus && Takes(event))
        _editor.Edited.MoveTo(PlaceAt(event), true);
}

// --- Keys ---

void TextField::OnUpdateSelected(UiEvent& event) {
    if (!_hasFocus)
        return;
    event.Use();
    // A copy, because the callbacks below run in the middle of the loop and must not disturb what
    // it walks over.
    for (const InputEvent& input : std::vector(InputEvents::OfFrame())) {
        // An earlier input or a callback may have ended the edit; the rest of the frame's input is
        // then not for this field.
        if (!_hasFocus)
            return;
        auto answer = _editor.Take(input, _label ? &_label->UpToDate() : nullptr);
        if (answer == TextEditor::Answer::NotForIt)
            continue;
        // Taken before OnSubmitted, so that listeners get the text with this input in it.
        // OnValueChanged thus comes first, OnEndEdit last.
        TakeText();
        const bool isSubmitted = answer == TextEditor::Answer::Submits;
        if (isSubmitted)
            OnSubmitted(_text);
        if (answer == TextEditor::Answer::Leaves || (isSubmitted && !_takesLineAfterLine))
            EndEdit();
    }
}

// --- Looks ---

void TextField::Show() {
    // While letters are being composed _text can still be empty, yet the placeholder would cover
    // them.
    if (_placeholder)
        _placeholder->Object().SetActive(_text.empty() && !_editor.IsComposing());
    if (_label)
        _label->SetText(_editor.Shown());
}

void TextField::LateFrame() {
    Selectable::LateFrame();
    if (!_label)
        return;
    // A field that stops being interactable during the edit has to give the keyboard back.
    if (_hasFocus && !IsInteractable())
        EndEdit();
    KeepCaretVisible();
    // Repeated each frame, since the caret's place on the screen changes with the text, the shift
    // and the window.
    if (_hasFocus && !_editor.IsReadOnly)
        InputEvents::BeginWriting(OnScreen(_label->UpToDate().CaretAt(_editor.Edited.Caret())));
}

void TextField::KeepCaretVisible() {
    auto& label = _label->Rectangle();
    Vector2 shift = label.AnchoredPosition() - _labelPlace;
    // Without focus a line goes back to its resting place. A wrapped text goes on, to show its
    // beginning.
    if (!_hasFocus && !_wraps) {
        label.SetAnchoredPosition(_labelPlace);
        return;
    }
    // Everything as it would be without the shift, in the space of the visible area.
    constexpr float Room = 2;
    // Taking the old shift out keeps it from being counted twice when the new one is worked out.
    Vector2 origin = static_cast<Vector2>(label.LocalPosition()) - shift;
    // Too many lines would run out above and below, and hide how the text begins.
    const int place = _hasFocus ? _editor.Edited.Caret() : 0;
    Rect caret = _label->UpToDate().CaretAt(place), text = _label->UpToDate().TextBounds();
    Rect view = ::Rectangle::Of(_label->Object().Parent()->Transform()).Area();
    // Text and caret get the same extra width, so that a caret behind the last letter still fits
    // into the view.
    text.width += Room;
    caret.width += Room;
    for (Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        auto spanOf = [axis](const Rect& area, Vector2 from) {
            Vector2 low = from + area.Min(), high = from + area.Max();
            return TextEditor::Span{Along(low, axis), Along(high, axis)};
        };
        // A reference into shift, so the assignment below changes that axis alone.
        float& along = Along(shift, axis);
        along = TextEditor::ShiftToShow(along, spanOf(caret, origin), spanOf(text, origin), spanOf(view, {}));
    }
    label.SetAnchoredPosition(_labelPlace + shift);
}

// Maps two opposite corners and spans the rectangle between them. Without a camera, world
// coordinates are taken as screen coordinates.
Rect TextField::OnScreen(const Rect& inLabel) const {
    auto camera = Canvas::CameraOf(Object());
    auto toScreen = [&](Vector2 point) {
        Vector3 world = _label->Rectangle().ToWorld(Vector3(point));
        return static_cast<Vector2>(camera ? camera->WorldToScreen(world) : world);
    };
    Vector2 low = toScreen(inLabel.Min()), high = toScreen(inLabel.Max());
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}
