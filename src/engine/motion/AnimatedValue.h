#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "base/Values.h"
#include "engine/Ref.h"
#include "engine/draw/ShaderProperties.h"

class Component;
class SceneObject;
struct AnimationCurve;

// Which value a curve moves, in every object of the kind.
struct AnimatedField {
    enum class Kind : uint8_t { Active, Enabled, Position, Rotation, Scale, MaterialProperty, Described };

    Kind What = Kind::Described;
    // How many numbers a key has; 0 = one, or the four of a colour.
    int Numbers = 1;
    // Set when only one part of a position or scale is moved.
    float Vector3::* Part = nullptr;
    // None = the transform.
    const ClassInfo* Component = nullptr;
    Values::Place Place{};

    // Is only on or off, with nothing in between.
    bool IsSwitch() const;

    // For the names that content gives; none when there is no such value. May be called from any thread.
    static std::optional<AnimatedField> Find(std::string_view component, std::string_view field);
};

// The value of one object.
class AnimatedValue {
public:
    // None when there is no such object or component at the moment.
    static std::optional<AnimatedValue> Find(SceneObject& root, const AnimationCurve& curve);

    bool IsSwitch() const { return _field.IsSwitch(); }
    // A weight below 1 goes only so far from the present value.
    void Write(const Vector4& value, float weight) const;

private:
    AnimatedValue(const AnimatedField& field, Component& component, PropertyName property);

    void WriteDescribed(const Vector4& value, float weight) const;
    void WriteMaterial(const Vector4& value, float weight) const;

    AnimatedField _field;
    PropertyName _property;
    Ref<Component> _component;
    void* _value = nullptr;
};
