#include "collection/grid/SimpleDropdown.h"

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(SimpleDropdown) {
    FIELD(_visibilityButton);
    FIELD(_selectedImage);
    FIELD(_selectedText);
    FIELD(_dropList);
    FIELD(_blocker);
}

ClassWide<Ref<SimpleDropdown>> SimpleDropdown::_open;

void SimpleDropdown::Created() {
    _visibilityButton->OnClick.Add(this, [this] { ToggleListVisibility(!_dropList->IsActiveSelf()); });
    _blocker->OnClick.Add(this, [this] { ToggleListVisibility(false); });
}

void SimpleDropdown::Disabled() {
    EscapableWindow::Disabled();
    if (!IsDestroyed())
        ToggleListVisibility(false);
}

bool SimpleDropdown::HandleEscape() {
    ToggleListVisibility(false);
    return true;
}

void SimpleDropdown::ToggleListVisibility(bool isVisible) {
    if (isVisible && *_open && _open->Get() != this)
        (*_open)->ToggleListVisibility(false);
    if (isVisible)
        *_open = this;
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
