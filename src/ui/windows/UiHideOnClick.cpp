#include "ui/windows/UiHideOnClick.h"

#include "engine/input/Mouse.h"
#include "engine/input/Touches.h"
#include "engine/ui/Button.h"
#include "ui/animation/AnimationUtils.h"

DESCRIBE(UiHideOnClick, _CloseStyle);

void UiHideOnClick::Created() {
    if (auto button = GetComponent<Button>())
        button->OnClick.Add(this, &UiHideOnClick::Hide);
}

void UiHideOnClick::Enabled() {
    if (_CloseStyle == CloseStyle::ClickAnywhere)
        StartRoutine(HideOnAnyClick());
}

Routine UiHideOnClick::HideOnAnyClick() {
    co_await WaitUntil([] { return Touches::Count() > 0 || Mouse::WentDown(MouseButton::Left); });
    Hide();
}

void UiHideOnClick::Hide() {
    AnimationUtils::PlayFadeOutAnimation(Object());
}
