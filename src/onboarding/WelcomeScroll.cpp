/*
 * Plays the entrance of a scroll each time its dialog is enabled, and fits the town behind it to
 * the popup in every late frame. Created stores the resting places of herald and lower rod, and
 * Enabled uses them as the ends of its tweens, so Created has to run first.
 */
#include "onboarding/WelcomeScroll.h"

#include <algorithm>

#include "engine/motion/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Rectangle.h"
#include "ui/windows/UIPopupWindow.h"

DESCRIBE(WelcomeScroll, _scene, _town, _sheet, _lowerRod, _herald, _townsfolk, _lines);

void WelcomeScroll::Created() {
    // Read once, because Enabled moves both; reading them there could catch a tween halfway and
    // shift the resting place.
    _heraldAtRest = _herald->AnchoredPosition();
    _lowerRodAtRest = _lowerRod->AnchoredPosition();
}

void WelcomeScroll::Enabled() {
    constexpr float Hop = 90, Unrolling = 0.4f, LineDelay = 0.1f;
    _herald->SetAnchoredPosition(_heraldAtRest - Vector2(0, Hop));
    Tween::AnchoredPosition(*_herald, _heraldAtRest, {.Seconds = 0.3f, .Curve = Curve::EaseOut});
    Tween::Scale(*_sheet, {1, 1, 1}, {.From = Vector3(1, 0, 1), .Seconds = Unrolling, .Curve = Curve::EaseOut});
    Tween::AnchoredPosition(*_lowerRod, _lowerRodAtRest,
                            {.From = _sheet->AnchoredPosition(), .Seconds = Unrolling, .Curve = Curve::EaseOut});
    for (size_t i = 0; i < _townsfolk.size(); i++) {
        // Neighbours lean opposite ways and swing for 0.5, 0.6, 0.7 seconds and so on, so the
        // crowd does not move in step.
        const float lean = i % 2 == 0 ? 4 : -4;
        Tween::LocalRotation(*_townsfolk[i], Quaternion::Euler({0, 0, lean}),
                             {.From = Quaternion::Euler({0, 0, -lean}),
                              .Seconds = 0.5f + 0.1f * static_cast<float>(i),
                              .Curve = Curve::EaseInOut,
                              .GoesBackAndForth = true});
    }
    for (size_t i = 0; i < _lines.size(); i++) {
        _lines[i]->SetAlpha(0);
        // The first line waits 0.4 seconds until the sheet is unrolled, the fourth 0.7.
        Tween::Alpha(*_lines[i], 1, {.Seconds = 0.3f, .Delay = Unrolling + LineDelay * static_cast<float>(i)});
    }
}

// Keeps the town behind the dialog as large as the screen, wherever the dialog stands.
void WelcomeScroll::LateFrame() {
    constexpr Vector2 Drawn = {1920, 1080};
    auto popup = Object().GetComponentInParents<UIPopupWindow>();
    if (!popup)
        return;
    _scene->SetPosition(popup->Transform().Position());
    const Vector2 room = Rectangle::Of(popup->Transform()).Size();
    // The larger ratio covers both directions: a room of 2400 by 1080 gives 1.25, so the town
    // becomes 1350 high and overhangs.
    const float scale = std::max(room.x / Drawn.x, room.y / Drawn.y);
    _town->SetLocalScale({scale, scale, 1});
}
