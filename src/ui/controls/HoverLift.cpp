/*
 * Moves a figure between its rest and a raised, scaled state. Pointer events do so with any
 * device, selection events only while a gamepad is in use.
 */
#include "ui/controls/HoverLift.h"

#include "engine/motion/Tween.h"
#include "engine/ui/Rectangle.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(HoverLift, _figure, _rise, _growth);

void HoverLift::Created() {
    _rest = _figure->AnchoredPosition();
}

void HoverLift::Disabled() {
    if (!_figure)
        return;
    // Stopped tweens could leave the figure part way, so position and scale are set to rest
    // directly.
    Tween::StopAll(*_figure);
    _figure->SetAnchoredPosition(_rest);
    _figure->SetLocalScale(Vector3::One);
}

void HoverLift::OnSelect(UiEvent&) {
    if (SettingsManager::UseGamepad())
        Move(true);
}

void HoverLift::OnDeselect(UiEvent&) {
    if (SettingsManager::UseGamepad())
        Move(false);
}

// Both goals are reckoned from the stored rest and not from where the figure is now, so quick
// changes of direction never add up.
void HoverLift::Move(bool isUp) {
    constexpr float Seconds = 0.15f;
    Tween::StopAll(*_figure);
    Tween::AnchoredPosition(*_figure, isUp ? _rest + _rise : _rest, {.Seconds = Seconds, .Curve = Curve::EaseOut});
    const float scale = isUp ? _growth : 1;
    Tween::Scale(*_figure, {scale, scale, 1}, {.Seconds = Seconds, .Curve = Curve::EaseOut});
}
