#pragma once

#include <functional>
#include <optional>

#include "base/Math.h"
#include "engine/Asset.h"

class CanvasGroup;
class Component;
class Graphic;
class Material;
class MeshRenderer;
class Path;
class PropertyName;
class Rectangle;
class SceneObject;
class SpriteRenderer;
class Transform;

// How a tween goes. All times are scaled game time.
template <class T>
struct TweenOptions {
    // Without it, the tween starts from the value that it finds when it begins.
    std::optional<T> From = {};
    float Seconds = 0;
    float Delay = 0;
    // None = at even speed.
    ::Curve Curve = {};
    // Without end; each way takes `Seconds`.
    bool GoesBackAndForth = false;
    // When the delay is over.
    std::function<void()> OnBegin = {};
    // After the end value was set. Never for a tween that was stopped or has lost its target.
    std::function<void()> OnEnd = {};
};

// Moves one value of a component to a goal:
//
//     Tween::Scale(transform, {1.1f, 1.1f, 1}, {.Seconds = 0.3f, .Curve = Curve::EaseIn});
//     Tween::Alpha(group, 1, {.From = 0, .Seconds = 0.3f, .OnEnd = [this] { ShowRewards(); }});
//
// When a tween begins, it takes the place of a running one that moves the same value; waiting ones stay, so that
// several can follow each other by their delays. One with `From` first stops all tweens of its target, waiting ones
// too: of two on one transform, only the first may have it. Tweens go on while their object is inactive, and end
// silently when it is destroyed.
//
// What the functions answer names the tween. It is cheap to copy and may outlive the tween.
class Tween {
public:
    // Names none.
    Tween() = default;

    static Tween Scale(Transform& target, const Vector3& to, TweenOptions<Vector3> options);
    static Tween LocalPosition(Transform& target, const Vector3& to, TweenOptions<Vector3> options);
    static Tween Position(Transform& target, const Vector3& to, TweenOptions<Vector3> options);
    // The shorter way round.
    static Tween LocalRotation(Transform& target, const Quaternion& to, TweenOptions<Quaternion> options);
    static Tween Rotation(Transform& target, const Quaternion& to, TweenOptions<Quaternion> options);
    static Tween AnchoredPosition(Rectangle& target, Vector2 to, TweenOptions<Vector2> options);
    static Tween SizeDelta(Rectangle& target, Vector2 to, TweenOptions<Vector2> options);
    static Tween Alpha(CanvasGroup& target, float to, TweenOptions<float> options);
    static Tween Colour(Graphic& target, const ::Colour& to, TweenOptions<::Colour> options);
    static Tween Colour(SpriteRenderer& target, const ::Colour& to, TweenOptions<::Colour> options);
    static Tween Colour(MeshRenderer& target, const ::Colour& to, TweenOptions<::Colour> options);
    // Of a material that nobody else uses: a renderer's own, or an image's copy.
    static Tween MaterialFloat(Asset<Material> target, const PropertyName& name, float to, TweenOptions<float> options);

    // Along a path, whose start is 0 and whose end is 1, perhaps facing where it goes. Without `From` it comes from the
    // other end.
    static Tween AlongPath(Transform& target, const Path& path, float to, bool facesAhead, TweenOptions<float> options);
    // Any number, from 0 unless told otherwise. It ends with `owner`, whose other tweens it leaves alone.
    static Tween Value(Component& owner, float to, std::function<void(float)> onStep, TweenOptions<float> options);
    // Shakes the local position, at most so far along each axis, less and less. However it ends, the object is back in
    // its place.
    static Tween Shake(Transform& target, const Vector3& strength, float seconds, std::function<void()> onEnd = {});

    // The delay is not over yet.
    bool IsWaiting() const;
    bool IsRunning() const;

    // Ends it where it is, without OnEnd.
    void Stop() const;
    // At the next step for tweens it takes its end value, and OnEnd runs.
    void Finish() const;

    // All tweens of a component, or of all components of an object.
    static void StopAll(const Component& target);
    static void StopAll(const SceneObject& target);
    static void FinishAll(const Component& target);
    static void FinishAll(const SceneObject& target);

private:
    explicit Tween(Ptr<Record> motion) : _motion(std::move(motion)) {}

    Ptr<Record> _motion;
};
