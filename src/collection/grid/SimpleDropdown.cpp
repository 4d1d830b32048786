#include "collection/grid/SimpleDropdown.h"

#include "engine/input/InputEvents.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(SimpleDropdown) {
    FIELDS(_visibilityButton, _selectedImage, _selectedText, _dropList, _blocker);
}

void SimpleDropdown::Created() {
    _visibilityButton->OnClick.Add(this, [this] { ToggleListVisibility(!_dropList->IsActiveSelf()); });
    _blocker->OnClick.Add(this, [this] { ToggleListVisibility(false); });
}

// Other controls lie in front of the blocker.
void SimpleDropdown::EachFrame() {
    if (!_dropList->IsActiveSelf())
        return;
    for (const InputEvent& event : InputEvents::OfFrame()) {
        const bool isPress = event.Kind == InputKind::MouseDown ||
                             (event.Kind == InputKind::TouchChanged && event.Phase == TouchPhase::Began);
        const Ref<SceneObject> pressed = isPress ? Pointer::HitAt(event.Position).Object : nullptr;
        if (pressed && !pressed->IsOrLiesUnder(Object()))
            return ToggleListVisibility(false);
    }
}

void SimpleDropdown::Disabled() {
    if (!IsDestroyed())
        ToggleListVisibility(false);
}

bool SimpleDropdown::HandleEscape() {
    ToggleListVisibility(false);
    return true;
}

void SimpleDropdown::ToggleListVisibility(bool isVisible) {
    _dropList->SetActive(isVisible);
    _blocker->Object().SetActive(isVisible);
}

void SimpleDropdown::UpdateSelectedUi(const Asset<Sprite>& sprite, const std::string& labelKey) {
    _selectedImage->SetSprite(sprite);
    ToggleSelectedImageVisibility(true);
    if (_selectedText)
        _selectedText->SetKey(labelKey);
    ToggleListVisibility(false);
}

void SimpleDropdown::UpdateSelectedNonLocalizedText(const std::string& text) {
    _selectedText->SetLocalizedText(text);
    ToggleListVisibility(false);
}

void SimpleDropdown::ToggleSelectedImageVisibility(bool isVisible) {
    _selectedImage->Object().SetActive(isVisible);
}
