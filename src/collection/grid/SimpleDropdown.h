#pragma once

#include "engine/SceneObject.h"
#include "engine/ui/Image.h"
#include "ui/windows/EscapableWindow.h"

class LocalizeScrivenTelvo;

// A button that shows a choice and opens the list of all choices.
class SimpleDropdown : public EscapableWindow {
    DESCRIBED(SimpleDropdown, EscapableWindow)

public:
    void ToggleListVisibility(bool isVisible);
    // Showing another choice closes the list.
    void UpdateSelectedUi(const Asset<Sprite>& sprite, const std::string& labelKey = {});
    void UpdateSelectedNonLocalizedText(const std::string& text);
    // Leaves an open list open.
    void SetSelectedSprite(const Asset<Sprite>& sprite) { _selectedImage->SetSprite(sprite); }
    void ToggleSelectedImageVisibility(bool isVisible) { _selectedImage->Object().SetActive(isVisible); }

    bool HandleEscape() override;
    Ref<SceneObject> EscapeFace() const override { return _dropList; }

private:
    void Created() override;
    void EachFrame() override;
    void Disabled() override;
    void KeepListOnScreen();

    Ref<Button> _visibilityButton;
    Ref<Image> _selectedImage;
    // May be left out.
    Ref<LocalizeScrivenTelvo> _selectedText;
    Ref<SceneObject> _dropList;
    // Behind the open list; closes it.
    Ref<Button> _blocker;

    // Where the list lies beside its button, if there is room.
    Vector2 _listPlace;
};
