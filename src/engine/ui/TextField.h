#pragma once

#include <functional>
#include <string>

#include "engine/ui/EditedText.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"

struct InputEvent;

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
    // Return was pressed in a field of one line; OnEndEdit follows.
    Event<const std::string&> OnSubmitted;
    // Return or Escape was pressed, or the focus goes elsewhere.
    Event<const std::string&> OnEndEdit;

    const std::string& Text() const { return _text; }
    void SetText(const std::string& text) { Change(text, true); }
    void SetTextSilently(const std::string& text) { Change(text, false); }

    // In characters; 0 = none.
    int CharacterLimit() const { return _characterLimit; }
    void SetCharacterLimit(int limit);
    // Gets the text so far, the place and the character that comes in; answers what is put there, 0 = nothing.
    using Filter = std::function<char32_t(const std::string& text, int place, char32_t character)>;
    void SetFilter(Filter filter) { _filter = std::move(filter); }
    // Can be selected and copied, not changed.
    bool IsReadOnly() const { return _isReadOnly; }
    void SetReadOnly(bool readOnly) { _isReadOnly = readOnly; }
    bool IsMultiLine() const { return _isMultiLine; }
    // Shows dots and is never copied.
    bool IsSecret() const { return _isSecret; }
    void SetSecret(bool secret);
    Ref<Graphic> Placeholder() const { return _placeholder; }

    bool HasFocus() const { return _hasFocus; }
    // An inactive one gets it when it becomes active.
    void Focus();
    void Unfocus();

    // Caret and selection.
    const EditedText& Edited() const { return _edited; }
    void SelectText(int from, int to);
    void SelectAllText() { SelectText(0, _edited.Length()); }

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

    // Keys.
    void TakeKey(const InputEvent& event);
    bool TakeShortcut(const InputEvent& event);
    static constexpr int NoPlace = -2;
    int PlaceFor(const InputEvent& event);
    enum class LineEnd : uint8_t { None, First, Last };
    int PlaceInLine(int linesBelow, LineEnd end = LineEnd::None);
    void Delete(int upTo);
    void Submit();
    void Copy() const;

    void Write(std::u32string_view characters);
    void TakeOver();
    void Show();
    void KeepCaretVisible();
    int PlaceAt(const PointerEvent& event);
    Rect OnScreen(const Rect& inLabel) const;

    std::string _text;
    int _characterLimit = 0;
    bool _isReadOnly = false;
    bool _isMultiLine = false;
    bool _isSecret = false;
    Ref<Label> _label;
    Ref<Graphic> _placeholder;
    Colour _caretColour;
    Colour _selectionColour{0.4f, 0.6f, 1, 0.5f};

    Filter _filter;
    EditedText _edited;
    // What an input method has not finished yet. It stands at the caret.
    std::u32string _composed;
    bool _hasFocus = false;
    bool _wantsFocus = false;
    double _lastAction = 0;
    Vector2 _labelPlace;
};
