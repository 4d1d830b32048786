#pragma once

#include <string>

#include "engine/draw/ShaderProperties.h"

struct Shader;

// How a surface is drawn: a shader with values for its properties and switches for its keywords. Materials that come
// from content are shared by all who use them: change a copy.
class Material : public LoadedAsset {
    DESCRIBED(Material, LoadedAsset)

public:
    Material();
    // Shaders are named as in content: "Card/Front", "UI/Dissolve". An unknown one is logged and drawn plainly.
    explicit Material(std::string_view shaderName);

    Asset<Material> Copy() const;
    // A renderer's own copy is known by the renderer's id; 0 for all others.
    Asset<Material> CopyFor(int32_t ownerId) const;
    int32_t OwnerId() const { return _ownerId; }

    std::string ShaderName() const;
    // True for every property of the shader, set or not.
    bool HasProperty(PropertyName name) const;

    float Float(PropertyName name) const { return _properties.Float(name); }
    ::Colour Colour(PropertyName name) const { return _properties.Colour(name); }
    Vector4 Vector(PropertyName name) const { return _properties.Vector(name); }
    Asset<::Texture> Texture(PropertyName name) const { return _properties.Texture(name); }
    // Values of properties that the shader does not have are ignored.
    void SetFloat(PropertyName name, float value);
    void SetColour(PropertyName name, const ::Colour& value);
    void SetVector(PropertyName name, const Vector4& value);
    void SetTexture(PropertyName name, Asset<::Texture> texture);

    Vector2 TextureScale(PropertyName name) const;
    Vector2 TextureOffset(PropertyName name) const;
    void SetTextureScale(PropertyName name, Vector2 scale);
    void SetTextureOffset(PropertyName name, Vector2 offset);

    bool IsKeywordOn(std::string_view keyword) const;
    void SetKeyword(std::string_view keyword, bool on);

    // Lower numbers are drawn first. Up to 2500 a surface hides what lies behind it; above, it only mixes with it. From
    // 4000 on nothing hides it, also not what stands in front.
    int Order() const { return _order; }
    void SetOrder(int order) { _order = order; }

    const ShaderProperties& Properties() const { return _properties; }
    // What a renderer has laid over its materials counts first. None when the property was never set.
    const ShaderProperties::Value* Find(PropertyName name, const ShaderProperties* over) const;
    const Shader& GetShader() const { return *_shader; }
    uint32_t Keywords() const { return _keywords; }

    static constexpr int LastOpaqueOrder = 2500;
    static constexpr int TransparentOrder = 3000;
    static constexpr int OverlayOrder = 4000;

private:
    const Shader* _shader;
    ShaderProperties _properties;
    uint32_t _keywords = 0;
    int _order = TransparentOrder;
    int32_t _ownerId = 0;
};
