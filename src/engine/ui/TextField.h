#pragma once

#include <string>

#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/TextEditor.h"

// One line or several that the player writes. While it has focus the keyboard belongs to it.
class TextField : public Selectable,
                  public PrepareDragHandler,
                  public DragHandler,
                  public SubmitHandler,
                  public UpdateSelectedHandler {
    DESCRIBED(TextField, Selectable)

public:
    // On each keystroke and on SetText.
    Event<const std::string&> OnValueChanged;
    // Return was pressed in a field of one line; OnEndEdit follows, unless one line is written after another.
    Event<const std::string&> OnSubmitted;
    // Return or Escape was pressed, or the focus goes elsewhere.
    Event<const std::string&> OnEndEdit;

    const std::string& Text() const { return _text; }
    void SetText(const std::string& text) { Change(text, true); }
    void SetTextSilently(const std::string& text) { Change(text, false); }

    // In characters; 0 = none.
    int CharacterLimit() const { return _editor.CharacterLimit; }
    void SetCharacterLimit(int limit);
    void SetFilter(TextEditor::Filter filter) { _editor.Accepts = std::move(filter); }
    // Can be selected and copied, not changed.
    bool IsReadOnly() const { return _editor.IsReadOnly; }
    void SetReadOnly(bool readOnly) { _editor.IsReadOnly = readOnly; }
    bool IsMultiLine() const { return _editor.IsMultiLine; }
    // Shows dots and is never copied.
    bool IsSecret() const { return _editor.IsSecret; }
    void SetSecret(bool secret);
    Ref<Graphic> Placeholder() const { return _placeholder; }

    bool HasFocus() const { return _hasFocus; }
    // An inactive one gets it when it becomes active.
    void Focus();
    void Unfocus();

    // Caret and selection.
    const EditedText& Edited() const { return _editor.Edited; }
    void SelectText(int from, int to);
    void SelectAllText() { SelectText(0, Edited().Length()); }

    void OnSelect(UiEvent& event) override;
    void OnDeselect(UiEvent& event) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPrepareDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnSubmit(UiEvent& event) override;
    void OnUpdateSelected(UiEvent& event) override;

protected:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void LateFrame() override;
    void FieldsWritten() override;

private:
    friend class TextFieldMarks;

    void Change(std::string text, bool tells);
    void BeginEdit();
    void EndEdit();

    void TakeText();
    void Show();
    void KeepCaretVisible();
    int PlaceAt(const PointerEvent& event);
    Rect OnScreen(const Rect& inLabel) const;

    std::string _text;
    Ref<Label> _label;
    Ref<Graphic> _placeholder;
    Colour _caretColour;
    Colour _selectionColour{0.4f, 0.6f, 1, 0.5f};

    TextEditor _editor;
    bool _takesLineAfterLine = false;
    // A line that is too long for the field is shown on several.
    bool _wraps = false;
    bool _hasFocus = false;
    bool _wantsFocus = false;
    // Where the label stands as long as its text is not moved to show the caret.
    Vector2 _labelPlace;
};
