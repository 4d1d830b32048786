/*
 * Shows one option of a dropdown and hands the player's choice back to it. Show has to come first,
 * with an index within the options, because a row without a dropdown does nothing when chosen.
 */
#include "engine/ui/DropdownRow.h"

#include "engine/ui/ScrollView.h"

DESCRIBE(DropdownRow) {
    PROPERTIES(_text, _picture, _mark);
}

void DropdownRow::Show(Dropdown& dropdown, int index) {
    const Dropdown::Option& option = dropdown.Options()[static_cast<size_t>(index)];
    _dropdown = &dropdown;
    _index = index;
    if (_text)
        _text->SetText(option.Text);
    if (_picture) {
        _picture->SetSprite(option.Picture);
        _picture->Object().SetActive(static_cast<bool>(option.Picture));
    }
    if (_mark)
        _mark->SetActive(index == dropdown.Value());
}

void DropdownRow::Choose() {
    if (!_dropdown)
        return;
    // Closed first, so that handlers of OnValueChanged already find the list on its way out.
    _dropdown->Close();
    _dropdown->SetValue(_index);
}

void DropdownRow::OnPointerClick(PointerEvent& event) {
    if (Takes(event))
        Choose();
}

void DropdownRow::OnSubmit(UiEvent&) {
    Choose();
}

void DropdownRow::OnCancel(UiEvent& event) {
    event.Use();
    // The list lies on the canvas and not below the dropdown, so the cancel is handed over
    // directly.
    if (_dropdown)
        _dropdown->Close();
}

void DropdownRow::OnSelect(UiEvent& event) {
    Selectable::OnSelect(event);
    // Moving through a long list by keys would otherwise lead to rows that are scrolled out of
    // view.
    if (auto view = Object().GetComponentInParents<ScrollView>())
        view->Reveal(Rectangle());
}
