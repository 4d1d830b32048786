#pragma once

#include "engine/ui/Dropdown.h"

// One row of an open list.
class DropdownRow : public Selectable, public PointerClickHandler, public SubmitHandler, public CancelHandler {
    DESCRIBED(DropdownRow, Selectable)

public:
    void Show(Dropdown& dropdown, int index);
    // Whose list this is. The list itself lies in front of all windows.
    Ref<Dropdown> Owner() const { return _dropdown; }

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit(UiEvent& event) override;
    void OnCancel(UiEvent& event) override;
    void OnSelect(UiEvent& event) override;

private:
    void Choose();

    Ref<Label> _text;
    Ref<Image> _picture;
    // Visible on the present choice.
    Ref<SceneObject> _mark;

    Ref<Dropdown> _dropdown;
    int _index = 0;
};
