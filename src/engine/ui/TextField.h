#pragma once

#include <functional>
#include <string>

#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"

// One line or several that the player writes. While it has focus the keyboard belongs to it.
class TextField : public Selectable,
                  public PointerClickHandler,
                  public PrepareDragHandler,
                  public DragHandler,
                  public SubmitHandler,
                  public UpdateSelectedHandler {
    DESCRIBED(TextField, Selectable)

public:
    // On each keystroke and on SetText.
    Event<const std::string&> OnValueChanged;
    // Return was pressed in a field of one line.
    Event<const std::string&> OnSubmitted;
    // Return, Escape, or the focus went elsewhere; before the selection is cleared.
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
    // Shows dots and never copies.
    bool IsSecret() const { return _isSecret; }
    void SetSecret(bool secret);
    Ref<Graphic> Placeholder() const { return _placeholder; }

    bool HasFocus() const { return _hasFocus; }
    void Focus();
    void Unfocus();

    // Places count characters. Without a selection both are the caret.
    int Caret() const { return _caret; }
    int SelectionStart() const { return _anchor; }
    void SelectText(int from, int to);
    void SelectAllText();

    void OnSelect(UiEvent& event) override;
    void OnDeselect(UiEvent& event) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnPrepareDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnSubmit(UiEvent& event) override;
    void OnUpdateSelected(UiEvent& event) override;

protected:
    void Enabled() override;
    void Disabled() override;
    void LateFrame() override;
    void FieldsWritten() override;

private:
    void Change(std::string text, bool tells);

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
    bool _hasFocus = false;
    int _caret = 0;
    int _anchor = 0;
};
