/*
 * Moves the intro scroll through its drop, its wait for a press and its opening, and reports each
 * stage by an event. The owner calls DropScroll, waits for OnScrollIdle, and answers OnScrollClick
 * with OpenScroll. While _isAnimating is set, presses and the start of the glow are ignored.
 */
#include "onboarding/intro/IntroOnboarding3d.h"

#include "audio/AudioPlaybackManager.h"
#include "engine/Bound.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/motion/Animator.h"
#include "ui/display/Button3d.h"

constexpr float GlowSeconds = 0.3f;

DESCRIBE(IntroOnboarding3d, _scroll, _scrollBtn, _scrollAnimator, _scrollMouseOver, _scrollDoinker, _scrollDropLength,
         _scrollOpenLength);

void IntroOnboarding3d::Created() {
    // Mouse and gamepad share this handler, so both are blocked while the scroll moves.
    auto press = [this] {
        if (!_isAnimating)
            OnScrollClick();
    };
    _scrollBtn->onClick.Add(this, press);
    _scrollBtn->onGamepadSubmit.Add(this, press);
    _scrollBtn->onMouseEnter.Add(this, [this] {
        if (!_isAnimating)
            SetMouseOver(true);
    });
    _scrollBtn->onMouseExit.Add(this, [this] { SetMouseOver(false); });
    _scroll->SetActive(false);
    _scrollDoinker->SetActive(false);
}

Routine IntroOnboarding3d::Drop() {
    _isAnimating = true;
    _scroll->SetActive(true);
    co_await WaitSeconds(_scrollDropLength);
    AudioPlaybackManager::PlayFxSfxAudio("Onboarding_Scroll_Drop", 0);
    _scrollDoinker->SetActive(true);
    // Cleared before the event, so the scroll already takes presses when its listeners run.
    _isAnimating = false;
    OnScrollIdle();
}

Routine IntroOnboarding3d::Open() {
    _isAnimating = true;
    _scrollDoinker->SetActive(false);
    AudioPlaybackManager::PlayFxSfxAudio("Onboarding_Scroll_Touch", 0);
    AudioPlaybackManager::PlayFxSfxAudio("Onboarding_Scroll_Explode", 0);
    // Ends a running fade before the glow is hidden for the opening.
    _glow.Stop();
    _scrollMouseOver->Object().SetActive(false);
    _scrollAnimator->SetTrigger("OnClick");
    co_await WaitSeconds(_scrollOpenLength);
    // The scroll takes no more presses, because a second one would open it again.
    OnScrollAnimationFinished();
}

void IntroOnboarding3d::SetMouseOver(bool isOver) {
    static const PropertyName alphaPropertyName("_alpha");
    TweenOptions<float> options{.Seconds = GlowSeconds};
    if (isOver) {
        _scrollMouseOver->Object().SetActive(true);
        // A glow starts from nothing, while fading out sets no start and goes on from the present
        // alpha, so leaving early causes no jump.
        options.From = 0;
    } else {
        options.OnEnd = Bound(this, [this] { _scrollMouseOver->Object().SetActive(false); });
    }
    _glow = Tween::MaterialFloat(_scrollMouseOver->OwnMaterial(), alphaPropertyName, isOver ? 1 : 0, options);
}
