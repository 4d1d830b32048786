#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "engine/draw/ShaderProperties.h"

enum class PropertyKind : uint8_t {
    Float,
    Vector,
    Texture,
    // A texture that repeats.
    Pattern,
    Matrix,
};

struct ShaderProperty {
    const char* Name;
    PropertyKind Kind;
    // A float has its value in x. A texture that is not set is white.
    Vector4 Default = {};
};

// One of the fixed ways to draw a surface. A few share their code and differ in what they are called, or in how they
// mix with what lies behind.
struct Shader {
    std::string_view Name;
    std::span<const ShaderProperty> Properties;
    // Each switches a part of the code.
    std::span<const char* const> Keywords;
    // Body of `vec4 Surface()`; empty for the plain one, which draws pictures of the atlas.
    const char* Code;
    int Order;
    bool IsAdditive = false;
    bool IsLit = false;

    bool IsPlain() const { return !*Code; }
    const ShaderProperty* Find(PropertyName name) const;
    // A bit, or 0 for a keyword that the shader does not have.
    uint32_t KeywordBit(std::string_view keyword) const;

    static const Shader& Plain();
    // None for an unknown name.
    static const Shader* Find(std::string_view name);
    static std::span<const Shader> All();
};
