/*
 * Fades a localised title in and, as soon as that has completed, out again after a delay of 1.
 */
#include "ui/windows/UiStinger.h"

#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(UiStinger, _titleText);

void UiStinger::Show(const std::string& locKey) {
    _titleText->SetKey(locKey);
    AnimationUtils::PlayFadeInAnimation(
        Object(), {.CompleteCallback = [this] { AnimationUtils::PlayFadeOutAnimation(Object(), {.Delay = 1}); }});
}
