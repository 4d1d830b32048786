#include "onboarding/WelcomeScroll.h"

#include "engine/motion/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Rectangle.h"
#include "ui/windows/UIPopupWindow.h"

DESCRIBE(WelcomeScroll) {
    FIELD(_scene);
    FIELD(_herald);
    FIELD(_townsfolk);
    FIELD(_lines);
}

void WelcomeScroll::Created() {
    _ground = _herald->AnchoredPosition();
}

void WelcomeScroll::Enabled() {
    constexpr float Hop = 90, LineDelay = 0.1f;
    _herald->SetAnchoredPosition(_ground - Vector2(0, Hop));
    Tween::AnchoredPosition(*_herald, _ground, {.Seconds = 0.3f, .Curve = Curve::EaseOut});
    for (size_t i = 0; i < _townsfolk.size(); i++) {
        const float lean = i % 2 == 0 ? 4 : -4;
        Tween::LocalRotation(*_townsfolk[i], Quaternion::Euler({0, 0, lean}),
                             {.From = Quaternion::Euler({0, 0, -lean}),
                              .Seconds = 0.5f + 0.1f * static_cast<float>(i),
                              .Curve = Curve::EaseInOut,
                              .GoesBackAndForth = true});
    }
    for (size_t i = 0; i < _lines.size(); i++) {
        _lines[i]->SetAlpha(0);
        Tween::Alpha(*_lines[i], 1, {.Seconds = 0.3f, .Delay = 0.4f + LineDelay * static_cast<float>(i)});
    }
}

// The dialog stands aside, but what is behind it fills the screen.
void WelcomeScroll::LateFrame() {
    if (auto popup = Object().GetComponentInParents<UIPopupWindow>())
        _scene->SetPosition(popup->Transform().Position());
}
