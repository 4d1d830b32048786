#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "base/Enum.h"
#include "engine/SceneObject.h"

ENUM(SlideDirection, int32_t, LEFT = -1, NONE = 0, RIGHT = 1);

// How windows, panels and banners appear and disappear.
namespace AnimationUtils {

inline constexpr float defaultDuration = 0.3f;
inline constexpr float defaultSlideDistance = 300;

struct Options {
    // Everything is done on return.
    bool Immediate = false;
    // Called when the window is as it shall be, and never for an animation that another one replaced.
    std::function<void()> CompleteCallback = {};
    float Delay = 0;
    // The player can use the window only when the animation has ended.
    bool DisableInteract = true;
    // While the window goes, it keeps the pointer from what lies behind. For a question that answers only when it has
    // gone.
    bool KeepsPointer = false;
    // After a fade-out the window is invisible, but still there.
    bool RemainActive = false;
};

// --- Windows ---

void PlayStandardInAnimation(SceneObject& window, const Options& options = {});
void PlayStandardOutAnimation(SceneObject& window, const Options& options = {});
void PlayFadeInAnimation(SceneObject& window, const Options& options = {});
void PlayFadeOutAnimation(SceneObject& window, const Options& options = {});
void PlaySlideInAnimation(SceneObject& window, SlideDirection direction, const Options& options = {});
void PlaySlideOutAnimation(SceneObject& window, SlideDirection direction, const Options& options = {});

// Both are about the tweens of a component's transform and of its object's canvas group.
void StopAnimations(const Component& window);
void FinishAnimations(const Component& window);

// The scale of a window at rest.
Vector3 GetDefaultScale(const SceneObject& window);

// --- Things in windows ---

void PlayFadeInGrowAnimation(SceneObject& window, std::function<void()> completeCallback = {});
void PlayFadeInGrowAnimation(const Vector3& scaleFactor, SceneObject& window,
                             std::function<void()> completeCallback = {});
void PlayFadeOutShrinkAnimation(SceneObject& window);
void PlayQuickGrowAnimation(SceneObject& object);
void PlayQuickShrinkAnimation(SceneObject& object);
// Moves the rectangle up and down until its tweens are stopped.
void Bounce(float distance, Rectangle& rectangle);

struct ValuePace {
    // Begins and ends slowly, instead of going on at even speed.
    bool easeInOut = false;
};
// Reports each step from one number to another, and the goal once more at the end.
Routine TweenValue(float from, float to, float animTimeSeconds, ValuePace pace,
                   std::function<void(float value, float fraction)> onStep);
// Waits until the animator has been in the state and left it.
Routine TriggerAnimationState(Ref<Animator> animator, std::string stateName, std::string triggerName, int layerIndex);

// --- Layers ---

void SetLayerRecursive(SceneObject& object, std::string_view layerName);
void SetLayerRecursive(SceneObject& object, int layer);
void SetOrtho(SceneObject& card, bool isOrtho);

}  // namespace AnimationUtils
