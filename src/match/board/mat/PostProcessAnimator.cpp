/*
 * Fades post-processing by blending between neutral settings and those found on creation. Both
 * directions go through `Fade`, which replaces the running tween and plays an animator state
 * beside it; either of the two parts may be absent.
 */
#include "match/board/mat/PostProcessAnimator.h"

#include "engine/motion/Animator.h"

DESCRIBE(PostProcessAnimator, ppBehaviour, FXAnimation, FadeInAnimationStateName, FadeOutAnimationStateName, fadeInTime,
         fadeOutTime);

void PostProcessAnimator::Created() {
    if (!ppBehaviour)
        return;
    // The values must be read before `Show` overwrites them, as they are the target of each
    // fade-in.
    _full = ppBehaviour->Values();
    Show(0);
}

void PostProcessAnimator::FadeIn() {
    if (ppBehaviour) {
        // Set to neutral before it is enabled, so that the full effect does not flash up.
        Show(0);
        ppBehaviour->SetEnabled(true);
    }
    Fade(1, {.From = 0, .Seconds = fadeInTime, .Curve = Curve::EaseIn}, FadeInAnimationStateName);
}

void PostProcessAnimator::FadeOut() {
    // Needs no check, because `Fade` starts a tween only when `ppBehaviour` exists.
    auto switchOff = [this] { ppBehaviour->SetEnabled(false); };
    Fade(0, {.From = 1, .Seconds = fadeOutTime, .Curve = Curve::EaseOut, .OnEnd = switchOff},
         FadeOutAnimationStateName);
}

void PostProcessAnimator::Fade(float to, TweenOptions<float> options, const std::string& animatorState) {
    // Otherwise two tweens would write the values in turn.
    _fading.Stop();
    if (ppBehaviour)
        _fading = Tween::Value(*this, to, [this](float strength) { Show(strength); }, std::move(options));
    if (FXAnimation)
        FXAnimation->Play(animatorState);
}

void PostProcessAnimator::Show(float strength) {
    // Strength 0 gives the default settings and 1 those of the scene. A bloom between 0 and 4
    // would be 1 at strength 0.25.
    const PostProcessing::Settings neutral;
    ppBehaviour->SetValues({.Temperature = Lerp(neutral.Temperature, _full.Temperature, strength),
                            .Saturation = Lerp(neutral.Saturation, _full.Saturation, strength),
                            .Bloom = Lerp(neutral.Bloom, _full.Bloom, strength),
                            .LensDirt = Lerp(neutral.LensDirt, _full.LensDirt, strength),
                            .Vignette = Lerp(neutral.Vignette, _full.Vignette, strength)});
}
