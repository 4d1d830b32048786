#include "ui/windows/UiHideOnClick.h"

#include "engine/input/Touches.h"
#include "engine/ui/Button.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/windows/UiInputController.h"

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
    // A finger that rests on the screen already counts, too, but none on a window in front.
    co_await WaitUntil([this] {
        return UiInputController::HearsPress(*this) ||
               (Touches::Count() > 0 && !UiInputController::IsCovered(Object()));
    });
    Hide();
}

void UiHideOnClick::Hide() {
    AnimationUtils::PlayFadeOutAnimation(Object());
}
