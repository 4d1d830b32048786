/*
 * Turns a toggle into the button that puts a choice aside, and tells listeners of each change. A
 * change turns the arrow, swaps the tooltip and calls Arrange, which sets caption, effect and
 * position, before the event goes out. The toggle itself holds the state, so IsMinimized reads it
 * from there.
 */
#include "match/hud/prompts/MinimizeToggle.h"

#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "ui/PlatformUtils.h"
#include "ui/controls/TooltipTrigger.h"

DESCRIBE(MinimizeToggle, MinimizeArrow, MinimizedArrowAngle, Caption, AttentionFx, _placeAsideOnTouch);

void MinimizeToggle::Created() {
    GetComponent<Toggle>()->OnValueChanged.Add(this, &MinimizeToggle::HandleOnMinimizeToggleValueChanged);
    // The usual place is stored before the first Arrange, which puts the button there. With large
    // controls it is moved left by the caption's width.
    _place = Rectangle::Of(*this).AnchoredPosition();
    if (PlatformUtils::HasLargeControls())
        _place.x -= Rectangle::Of(*Caption).Size().x;
    Arrange(false);
}

void MinimizeToggle::Arrange(bool isMinimized) {
    const bool isTouch = PlatformUtils::HasLargeControls();
    Caption->Object().SetActive(isTouch && !isMinimized);
    AttentionFx->SetActive(isMinimized);
    // All three conditions are needed; a zero vector means that no other place was set.
    const bool waitsElsewhere = isTouch && isMinimized && _placeAsideOnTouch != Vector2();
    Rectangle::Of(*this).SetAnchoredPosition(waitsElsewhere ? _placeAsideOnTouch : _place);
}

bool MinimizeToggle::IsMinimized() const {
    return GetComponent<Toggle>()->IsOn();
}

void MinimizeToggle::SetInteractable(bool isInteractable) {
    GetComponent<Toggle>()->SetInteractable(isInteractable);
}

void MinimizeToggle::HandleOnMinimizeToggleValueChanged(bool isMinimized) {
    const float angle = isMinimized ? MinimizedArrowAngle : -MinimizedArrowAngle;
    Tween::LocalRotation(*MinimizeArrow, Quaternion::Euler({0, 0, angle}), {.Seconds = 0.3f});
    GetComponent<TooltipTrigger>()->SetLocKeys(
        {isMinimized ? "playmat.redraw.toggle.open.label" : "playmat.redraw.toggle.closed.label"});
    Arrange(isMinimized);
    OnMinimizeChange(isMinimized);
}
