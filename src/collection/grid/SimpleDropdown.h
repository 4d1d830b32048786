#pragma once

#include "engine/SceneObject.h"

class Button;
class Image;
class LocalizeScrivenTelvo;
class Sprite;

// A button that shows a choice and opens the list of all choices.
class SimpleDropdown : public Component {
    DESCRIBED(SimpleDropdown, Component)

public:
    void ToggleListVisibility(bool isVisible);
    // These close the list.
    void UpdateSelectedUi(const Asset<Sprite>& sprite, const std::string& labelKey = {});
    void UpdateSelectedNonLocalizedText(const std::string& text);
    void ToggleSelectedImageVisibility(bool isVisible);

private:
    void Created() override;
    void Disabled() override;

    Ref<Button> _visibilityButton;
    Ref<Image> _selectedImage;
    // May be left out.
    Ref<LocalizeScrivenTelvo> _selectedText;
    Ref<SceneObject> _dropList;
    // Behind the open list; closes it.
    Ref<Button> _blocker;
};
