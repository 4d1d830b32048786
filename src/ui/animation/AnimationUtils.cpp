/*
 * Moves windows and the things in them with tweens of scale, position and alpha. A window's
 * animation begins in BeginIn or BeginOut, starts its own movement and ends in Fade, whose alpha
 * tween carries the closing steps for all of it. The movement must therefore be started before
 * Fade and must not outlast it. An immediate animation takes the same path without tweens. The
 * grow, shrink and bounce effects use tweens directly and leave the window's state alone.
 */
#include "ui/animation/AnimationUtils.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/GameTime.h"
#include "engine/draw/Layers.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Rectangle.h"
#include "ui/windows/MobileUiSizer.h"
#include "ui/windows/QuorrinWindow.h"

namespace {

using AnimationUtils::defaultDuration;
using AnimationUtils::defaultSlideDistance;
using AnimationUtils::Options;
using State = QuorrinWindow::AnimationState;

// Scales of a window that comes or goes, as parts of the scale at rest.
constexpr float StandardScale = 1.1f;
constexpr float SmallScale = 0.8f;
// How far a window slides beyond its place, and when it turns back, as parts of the way and the time.
constexpr float Overshoot = 0.1f;
constexpr float TurnsAt = 0.85f;
const Vector3 TinyScale{0.1f, 0.1f, 0.1f};

// Adds a group where there is none, so callers can use the reference without a check.
CanvasGroup& GroupOf(SceneObject& window) {
    Ref<CanvasGroup> group = window.GetComponent<CanvasGroup>();
    return group ? *group : *window.AddComponent<CanvasGroup>();
}

// Objects without a QuorrinWindow are animated too, but have no state, so EndWayOut does nothing
// for them.
void SetState(SceneObject& window, State state) {
    if (auto quorrinWindow = window.GetComponent<QuorrinWindow>())
        quorrinWindow->SetAnimState(state);
}

// Movement and fade share these values, which lets them end together.
template <class T>
TweenOptions<T> InTime(const Options& options) {
    return {.Seconds = defaultDuration, .Delay = options.Delay, .Curve = Curve::EaseIn};
}

// A window that comes back while it goes has begun to change its size.
void EndWayOut(SceneObject& window) {
    auto quorrinWindow = window.GetComponent<QuorrinWindow>();
    if (!quorrinWindow || quorrinWindow->AnimState() != State::FadeOut)
        return;
    // The tween has to stop before the scale is set, or its next step would overwrite it.
    Tween::StopAll(window.Transform());
    window.Transform().SetLocalScale(AnimationUtils::GetDefaultScale(window));
}

// EndWayOut must come first, because it looks for the FadeOut state that SetState replaces. The
// alpha is zero before the window becomes active, so the window does not flash up ahead of its
// fade.
void BeginIn(SceneObject& window, const Options& options) {
    EndWayOut(window);
    GroupOf(window).SetAlpha(0);
    SetState(window, State::FadeIn);
    window.SetActive(true);
    if (options.DisableInteract)
        GroupOf(window).SetPausing(true);
}

// Input is touched only with DisableInteract, and Fade gives it back under the same condition. The
// two tests must stay alike, or a window could remain blocked.
void BeginOut(SceneObject& window, const Options& options) {
    SetState(window, State::FadeOut);
    if (!options.DisableInteract)
        return;
    GroupOf(window).SetPausing(true);
    GroupOf(window).SetBlocksPointer(options.KeepsPointer);
}

// Whatever moves with the window has been started before; its alpha tells when all is done.
template <class End>
void Fade(SceneObject& window, float alpha, const Options& options, End end) {
    CanvasGroup& group = GroupOf(window);
    // Options are copied, since the tween outlives this call. The callback runs last: it finds the
    // window idle and in its final shape, and may start another animation without these steps
    // undoing it.
    auto finish = [&window, &group, options, end] {
        if (options.DisableInteract) {
            group.SetPausing(false);
            group.SetInteractable(true);
            group.SetBlocksPointer(true);
        }
        SetState(window, State::Idle);
        end(window);
        if (options.CompleteCallback)
            options.CompleteCallback();
    };
    if (options.Immediate) {
        // An older fade-out would still take away what was just shown.
        Tween::StopAll(group);
        Tween::StopAll(window.Transform());
        finish();
        return;
    }
    TweenOptions<float> fade = InTime<float>(options);
    // A window that leaves while it is still coming, say at an alpha of 0.4, fades from there and
    // does not jump to 1 first.
    fade.From = group.Alpha();
    fade.OnEnd = finish;
    Tween::Alpha(group, alpha, fade);
}

// The number behind the direction is the factor along x: 1 gives the full distance to the positive
// side, -1 to the negative.
Vector3 SlideVector(SlideDirection direction) {
    return {static_cast<float>(direction) * defaultSlideDistance, 0, 0};
}

}  // namespace

// --- Windows ---

void AnimationUtils::PlayStandardInAnimation(SceneObject& window, const Options& options) {
    // Shrinks into place: with a resting scale of 1.5 the window starts at 1.65.
    BeginIn(window, options);
    Vector3 scale = GetDefaultScale(window);
    window.Transform().SetLocalScale(scale * StandardScale);
    if (!options.Immediate)
        Tween::Scale(window.Transform(), scale, InTime<Vector3>(options));
    // The closing steps set scale and alpha outright, because an immediate window has no tween
    // that would bring it there.
    Fade(window, 1, options, [scale](SceneObject& shown) {
        shown.Transform().SetLocalScale(scale);
        GroupOf(shown).SetAlpha(1);
    });
}

void AnimationUtils::PlayStandardOutAnimation(SceneObject& window, const Options& options) {
    BeginOut(window, options);
    Vector3 scale = GetDefaultScale(window);
    if (!options.Immediate)
        Tween::Scale(window.Transform(), scale * StandardScale, InTime<Vector3>(options));
    // The scale is put back on the hidden window, so that a later fade-in, which sets no scale of
    // its own, finds it at rest.
    Fade(window, 0, options, [scale](SceneObject& hidden) {
        hidden.Transform().SetLocalScale(scale);
        hidden.SetActive(false);
    });
}

void AnimationUtils::PlayFadeInAnimation(SceneObject& window, const Options& options) {
    BeginIn(window, options);
    Fade(window, 1, options, [](SceneObject& shown) { GroupOf(shown).SetAlpha(1); });
}

void AnimationUtils::PlayFadeOutAnimation(SceneObject& window, const Options& options) {
    BeginOut(window, options);
    // With RemainActive the window stays active but transparent. The alpha is set here for the
    // immediate case, which has no tween.
    Fade(window, 0, options, [remainActive = options.RemainActive](SceneObject& hidden) {
        if (!remainActive)
            hidden.SetActive(false);
        GroupOf(hidden).SetAlpha(0);
    });
}

void AnimationUtils::PlaySlideInAnimation(SceneObject& window, SlideDirection direction, const Options& options) {
    BeginIn(window, options);
    ::Transform& transform = window.Transform();
    Vector3 slide = SlideVector(direction);
    // The window starts a full slide distance behind its place, opposite to the direction in which
    // it moves.
    transform.SetLocalPosition(options.Immediate ? Vector3() : -slide);
    if (!options.Immediate) {
        // The slide has two parts: 85 percent of the time to pass the place by a tenth of the
        // distance, and the rest to come back. If the distance were 1000 and the duration 0.2
        // seconds, the window would go from -1000 to 100 in 0.17 seconds and back to 0 in 0.03.
        float travel = defaultDuration * TurnsAt;
        Tween::LocalPosition(transform, slide * Overshoot,
                             {.Seconds = travel, .Delay = options.Delay, .Curve = Curve::EaseIn});
        // Its delay includes the first part, so the two do not pull at the position together, and
        // the second ends when the fade does.
        Tween::LocalPosition(
            transform, {},
            {.Seconds = defaultDuration - travel, .Delay = options.Delay + travel, .Curve = Curve::StrongEaseOut});
    }
    Fade(window, 1, options, [](SceneObject& shown) { GroupOf(shown).SetAlpha(1); });
}

void AnimationUtils::PlaySlideOutAnimation(SceneObject& window, SlideDirection direction, const Options& options) {
    BeginOut(window, options);
    window.Transform().SetLocalPosition({});
    if (!options.Immediate)
        Tween::LocalPosition(window.Transform(), SlideVector(direction), InTime<Vector3>(options));
    // The position is put back as well, since the standard and fade animations do not set it and
    // would show the window where the slide left it.
    Fade(window, 0, options, [scale = GetDefaultScale(window)](SceneObject& hidden) {
        hidden.Transform().SetLocalScale(scale);
        hidden.Transform().SetLocalPosition({});
        hidden.SetActive(false);
    });
}

void AnimationUtils::StopAnimations(const Component& window) {
    Tween::StopAll(window.Transform());
    if (auto group = window.GetComponent<CanvasGroup>())
        Tween::StopAll(*group);
}

// The closing steps of a window hang on the alpha tween, so the group has to be finished along
// with the transform.
void AnimationUtils::FinishAnimations(const Component& window) {
    Tween::FinishAll(window.Transform());
    if (auto group = window.GetComponent<CanvasGroup>())
        Tween::FinishAll(*group);
}

// Only width and height follow the sizer: a scale of 1.25 gives {1.25, 1.25, 1}. Without a sizer
// the scale is 1.
Vector3 AnimationUtils::GetDefaultScale(const SceneObject& window) {
    auto sizer = window.GetComponent<MobileUiSizer>();
    float scale = sizer ? sizer->GetActiveScale() : 1;
    return {scale, scale, 1};
}

// --- Things in windows ---

void AnimationUtils::PlayFadeInGrowAnimation(SceneObject& window, std::function<void()> completeCallback) {
    PlayFadeInGrowAnimation(GetDefaultScale(window), window, std::move(completeCallback));
}

// The factor is the scale at the end, not a multiple of the present one: 2 makes the window grow
// from 1.6 to 2.
void AnimationUtils::PlayFadeInGrowAnimation(const Vector3& scaleFactor, SceneObject& window,
                                             std::function<void()> completeCallback) {
    CanvasGroup& group = GroupOf(window);
    group.SetAlpha(1);
    window.SetActive(true);
    window.Transform().SetLocalScale(scaleFactor * SmallScale);
    Tween::Scale(window.Transform(), scaleFactor, {.Seconds = defaultDuration, .Curve = Curve::EaseIn});
    Tween::Alpha(group, 1,
                 {.From = 0, .Seconds = defaultDuration, .Curve = Curve::EaseIn, .OnEnd = std::move(completeCallback)});
}

// The window is left at 0.8 of its scale and transparent; PlayFadeInGrowAnimation sets its own
// start for both.
void AnimationUtils::PlayFadeOutShrinkAnimation(SceneObject& window) {
    CanvasGroup& group = GroupOf(window);
    Tween::Scale(window.Transform(), GetDefaultScale(window) * SmallScale,
                 {.Seconds = defaultDuration, .Curve = Curve::EaseIn});
    Tween::Alpha(group, 0,
                 {.From = group.Alpha(), .Seconds = defaultDuration, .Curve = Curve::EaseIn, .OnEnd = [&window] {
                      window.SetActive(false);
                  }});
}

// The object stays hidden during the delay and appears when the tween begins, so it is not seen at
// full size beforehand.
void AnimationUtils::PlayQuickGrowAnimation(SceneObject& object) {
    object.SetActive(false);
    Tween::Scale(
        object.Transform(), GetDefaultScale(object),
        {.From = TinyScale, .Seconds = 0.4f, .Delay = 0.2f, .Curve = Curve::StrongEaseOut, .OnBegin = [&object] {
             object.SetActive(true);
         }});
}

void AnimationUtils::PlayQuickShrinkAnimation(SceneObject& object) {
    object.SetActive(true);
    Tween::Scale(object.Transform(), TinyScale,
                 {.From = GetDefaultScale(object), .Seconds = 0.1f, .Curve = Curve::EaseOut, .OnEnd = [&object] {
                      object.SetActive(false);
                  }});
}

// Goes to zero in one second and to the distance in another, then calls itself from the end of the
// tween. It has no end of its own and goes on until the tween is stopped.
void AnimationUtils::Bounce(float distance, Rectangle& rectangle) {
    auto goUp = [distance, &rectangle] {
        Tween::AnchoredPosition(
            rectangle, {0, distance},
            {.Seconds = 1, .Curve = Curve::EaseInOut, .OnEnd = [=, &rectangle] { Bounce(distance, rectangle); }});
    };
    Tween::AnchoredPosition(rectangle, {}, {.Seconds = 1, .Curve = Curve::EaseInOut, .OnEnd = goUp});
}

Routine AnimationUtils::TweenValue(float from, float to, float animTimeSeconds, ValuePace pace,
                                   std::function<void(float, float)> onStep) {
    // Equal values need no time, but the caller still gets one step and one frame.
    if (from == to) {
        onStep(to, 1);
        co_await EndOfFrame();
        co_return;
    }
    double start = GameTime::ExactNow();
    for (float fraction = 0; fraction < 1;) {
        // The share comes from the clock, not from counted frames, so slow frames do not stretch
        // the time. From 10 to 20 in 2 seconds at a linear pace, the step after 0.5 seconds has a
        // fraction of 0.25 and the value 12.5.
        fraction = std::clamp(static_cast<float>(GameTime::ExactNow() - start) / animTimeSeconds, 0.0f, 1.0f);
        float share = pace.easeInOut ? Curve::EaseInOut.At(fraction) : fraction;
        onStep(from + (to - from) * share, share);
        co_await EndOfFrame();
    }
    // Rounding in the sum above can miss the target slightly; this step gives it exactly.
    onStep(to, 1);
}

Routine AnimationUtils::TriggerAnimationState(Ref<Animator> animator, std::string stateName, std::string triggerName,
                                              int layerIndex) {
    if (!animator)
        co_return;
    animator->SetTrigger(triggerName);
    // The state does not begin at once with the trigger. Without this wait, the one for its end
    // could find the animator still outside the state and return too early.
    co_await animator->WaitUntilIn(stateName, layerIndex);
    // The animator may have been destroyed while the routine waited.
    if (!animator)
        co_return;
    co_await animator->WaitWhileIn(stateName, layerIndex);
    co_await EndOfFrame();
}

// --- Layers ---

void AnimationUtils::SetLayerRecursive(SceneObject& object, std::string_view layerName) {
    // A negative number stands for an unknown name, which must not reach the object as a layer.
    int layer = Layers::Find(layerName);
    if (layer < 0)
        Log::Error("There is no layer \"" + std::string(layerName) + "\"; the object stays on its own.", object.Name());
    else
        object.SetLayerOfTree(layer);
}

void AnimationUtils::SetLayerRecursive(SceneObject& object, int layer) {
    object.SetLayerOfTree(layer);
}

void AnimationUtils::SetOrtho(SceneObject& card, bool isOrtho) {
    card.SetLayerOfTree(isOrtho ? Layers::Orthographic : Layers::Default);
}
