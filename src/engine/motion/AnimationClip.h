#pragma once

#include <string>
#include <vector>

#include "base/Fields.h"

class SceneObject;

// The way of one value over time. `Field` is a described field, or a part of one: "position.y", "colour.a". Without a
// component it is one of the transform, or `active` for the object itself; with one it may be `enabled`, too, or a
// value of its material: "material._alpha". Rotations are three angles in degrees.
struct AnimationCurve {
    DESCRIBED(AnimationCurve)

    struct Key {
        DESCRIBED(Key)
        float Time = 0;
        Vector4 Value;
        // How the value comes here from the key before.
        Curve Ease;
    };

    // From the animated object; empty or "." for that object itself.
    std::string Path;
    std::string Component;
    std::string Field;
    std::vector<Key> Keys;

    Vector4 At(float time) const;
    // For what is on or off: it turns at the time of a key, not on the way there.
    Vector4 SwitchedAt(float time) const;
    bool IsConstant() const;
};

// Calls an operation that a component of the animated object describes.
struct AnimationEvent {
    DESCRIBED(AnimationEvent)

    float Time = 0;
    std::string Call;
    int64_t Number = 0;
    // Empty for an event that passes a number.
    std::string Text;

    void Send(const SceneObject& to) const;
};

// A movement of an object and what lies below it.
class AnimationClip : public Record {
    DESCRIBED(AnimationClip, Record)

public:
    std::string Name;
    float Length = 0;
    // Poses a second, for what moves slowly on a large part of the screen; 0 = one each frame.
    float Rate = 0;
    std::vector<AnimationCurve> Curves;
    std::vector<AnimationEvent> Events;

    // Nothing in it changes with time.
    bool IsStill() const;
    // Those after one time and up to another, as long as `goesOn`.
    void SendEvents(const SceneObject& to, double after, double until, FunctionRef<bool()> goesOn) const;
};
