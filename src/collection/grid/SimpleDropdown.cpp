/*
 * Opens and closes a list beside a button through ToggleListVisibility, which switches the list
 * and its blocker together so that neither stays behind alone. The button, the blocker, a press
 * elsewhere, Escape, disabling and a newly shown choice all lead there. Each opening also moves
 * the list back on screen, starting from the place stored in Created.
 */
#include "collection/grid/SimpleDropdown.h"

#include "engine/input/InputEvents.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(SimpleDropdown, _visibilityButton, _selectedImage, _selectedText, _dropList, _blocker);

void SimpleDropdown::Created() {
    // Stored before any opening can shift the list.
    _listPlace = Rectangle::Of(*_dropList->GetComponent<Image>()).AnchoredPosition();
    _visibilityButton->OnClick.Add(this, [this] { ToggleListVisibility(!_dropList->IsActiveSelf()); });
    _blocker->OnClick.Add(this, [this] { ToggleListVisibility(false); });
}

// Watches for presses beside the list, because some controls lie in front of the blocker.
void SimpleDropdown::EachFrame() {
    if (!_dropList->IsActiveSelf())
        return;
    for (const InputEvent& event : InputEvents::OfFrame()) {
        const bool isTouch = event.Kind == InputKind::TouchChanged && event.Phase == TouchPhase::Began;
        const bool isPress = isTouch || event.Kind == InputKind::MouseDown;
        const Ref<SceneObject> pressed = isPress ? Pointer::HitByPress(event.Position, isTouch).Object : nullptr;
        // Presses on the dropdown's own objects are left to their handlers: closing here on its
        // button would let the click open the list again.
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
    if (isVisible)
        KeepListOnScreen();
}

// The list is wider than its button, which may stand at an edge.
void SimpleDropdown::KeepListOnScreen() {
    constexpr float Margin = 8;
    auto& list = Rectangle::Of(*_dropList->GetComponent<Image>());
    // Without this reset the shifts of earlier openings would add up.
    list.SetAnchoredPosition(_listPlace);
    const Rectangle& canvas = Canvas::Of(Object())->Rectangle();
    const auto corners = list.WorldCorners();
    const float left = canvas.ToLocal(corners[0]).x, right = canvas.ToLocal(corners[2]).x;
    const Rect room = canvas.Area();
    // With room from -400 to 400 and a list from 250 to 450, the right edge gives 392 - 450 = -58
    // and the left -392 - 250 = -642, so the list moves 58 to the left. If both edges stick out,
    // the left one is brought in.
    const float aside = std::max(room.x + Margin - left, std::min(room.Max().x - Margin - right, 0.0f));
    list.SetPosition(list.Position() + canvas.ToWorld(Vector3(aside, 0, 0)) - canvas.ToWorld(Vector3::Zero));
}

void SimpleDropdown::UpdateSelectedUi(const Asset<Sprite>& sprite, const std::string& labelKey) {
    _selectedImage->SetSprite(sprite);
    ToggleSelectedImageVisibility(true);
    if (_selectedText && labelKey.empty())
        _selectedText->SetLocalizedText("");
    else if (_selectedText)
        _selectedText->SetKey(labelKey);
    ToggleListVisibility(false);
}

void SimpleDropdown::UpdateSelectedNonLocalizedText(const std::string& text) {
    _selectedText->SetLocalizedText(text);
    ToggleListVisibility(false);
}
