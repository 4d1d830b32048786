#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/Math.h"
#include "engine/draw/Texture.h"

// Name of a shader property ("_CardImage"), looked up once and then compared as a number.
class PropertyName {
public:
    PropertyName(std::string_view name);
    PropertyName(const char* name) : PropertyName(std::string_view(name)) {}
    PropertyName(const std::string& name) : PropertyName(std::string_view(name)) {}

    const std::string& Text() const;
    uint16_t Id() const { return _id; }
    friend bool operator==(PropertyName, PropertyName) = default;

private:
    uint16_t _id;
};

// A value for each of some shader properties. What was never set reads as 0, clear or none.
class ShaderProperties {
public:
    bool IsEmpty() const { return _values.empty(); }

    float Float(PropertyName name) const { return Vector(name).x; }
    ::Colour Colour(PropertyName name) const;
    Vector4 Vector(PropertyName name) const;
    Asset<::Texture> Texture(PropertyName name) const;

    void SetFloat(PropertyName name, float value) { SetVector(name, {value, 0, 0, 0}); }
    void SetColour(PropertyName name, const ::Colour& value) { SetVector(name, {value.r, value.g, value.b, value.a}); }
    void SetVector(PropertyName name, const Vector4& value);
    // None is a value too: the property reads as white.
    void SetTexture(PropertyName name, Asset<::Texture> value);
    void SetMatrix(PropertyName name, const Matrix4& value);

    struct Value {
        PropertyName Name;
        Vector4 Vector;
        Asset<::Texture> Texture;
        // None or one.
        std::vector<Matrix4> Matrix;
    };
    const Value* Find(PropertyName name) const;
    const std::vector<Value>& All() const { return _values; }

private:
    Value& Make(PropertyName name);

    std::vector<Value> _values;
};

// Values of one renderer that lie over those of its materials. They override values, not keywords.
using PropertyBlock = ShaderProperties;
