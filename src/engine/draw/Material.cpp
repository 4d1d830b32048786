/*
 * Builds materials from a shader name or from a content file and keeps their property values,
 * keyword bits and draw order. For a file, the loader first parses the text and asks for the
 * textures it names; the maker that it returns later fills a new material through the public
 * setters. Those setters check names against the shader, so the shader has to be chosen before any
 * value is set. The scale and offset of a texture share one vector, which is why setting either
 * reads the other first.
 */
#include "engine/draw/Material.h"

#include "base/ContentReader.h"
#include "base/Log.h"
#include "engine/content/AssetLoader.h"
#include "engine/draw/Shader.h"

namespace {

// Gives a reference, so the constructor has a shader in every case. The material keeps its
// address, not a copy: the shader has to outlive it.
const Shader& FindOrPlain(std::string_view name) {
    if (const Shader* shader = Shader::Find(name))
        return *shader;
    Log::Error("There is no shader " + std::string(name) + "; the plain one is used.");
    return Shader::Plain();
}

// Where the scale and offset of a texture are kept.
PropertyName PlacementOf(PropertyName texture) {
    // One vector holds both: scale in x and y, offset in z and w. For "_MainTex" it is
    // "_MainTex_ST".
    return texture.Text() + "_ST";
}

// A file below content/materials/.
struct MaterialFile {
    DESCRIBED(MaterialFile)

    struct TextureEntry {
        DESCRIBED(TextureEntry)
        std::string picture;
        Vector2 scale{1, 1};
        Vector2 offset;
    };

    std::string shader = "Sprites/Default";
    int order = 0;
    std::vector<std::string> keywords;
    std::map<std::string, float> floats;
    std::map<std::string, Colour> colours;
    std::map<std::string, Vector4> vectors;
    std::map<std::string, TextureEntry> textures;

    Asset<Material> Make(const NeededAssets& needs) const;
};

DESCRIBE(MaterialFile::TextureEntry, picture, scale, offset);
DESCRIBE(MaterialFile, shader, order, keywords, floats, colours, vectors, textures);

Asset<Material> MaterialFile::Make(const NeededAssets& needs) const {
    // The leading :: is needed, because inside this method the member Make hides the global one.
    auto material = ::Make<Material>(shader);
    // Zero or less keeps the order that the constructor took from the shader, so a file can only
    // set orders from 1 up.
    if (order > 0)
        material->SetOrder(order);
    for (const std::string& keyword : keywords)
        material->SetKeyword(keyword, true);
    for (const auto& [name, value] : floats)
        material->SetFloat(name, value);
    for (const auto& [name, value] : colours)
        material->SetColour(name, value);
    for (const auto& [name, value] : vectors)
        material->SetVector(name, value);
    for (const auto& [name, value] : textures) {
        auto picture = needs.Get<Texture>(value.picture);
        if (!picture)
            Log::Error("There is no picture " + value.picture + " for a material; a stand-in is shown.");
        material->SetTexture(name, picture ? picture : Texture::StandIn());
        material->SetTextureScale(name, value.scale);
        material->SetTextureOffset(name, value.offset);
    }
    return material;
}

const AssetLoader loadsMaterials(Material::StaticClass, "materials", {".yaml"}, [](AssetFile& file) {
    MaterialFile content;
    // When the text can't be parsed, `content` keeps its defaults, and a material with
    // "Sprites/Default" is still made.
    if (auto node = ContentNode::Parse(file.Read(), file.Name, file.Errors))
        ContentReader(file.Errors).Read(*node, content, file.Path);
    // The textures are named here so that Make can get them from `needs` later.
    for (const auto& [name, texture] : content.textures)
        file.Require<Texture>(texture.picture);
    // Captured by value, because the maker outlives this call and its local `content`.
    return [content](const NeededAssets& needs) { return content.Make(needs); };
});

}  // namespace

DESCRIBE(Material) {}

Material::Material() : Material(Shader::Plain().Name) {}

// `_shader` is declared before `_order` and so is set first; the order can be read through it.
Material::Material(std::string_view shaderName) : _shader(&FindOrPlain(shaderName)), _order(_shader->Order) {
    for (const ShaderProperty& property : _shader->Properties) {
        // Defaults of other kinds are not stored, so Find has none for them until a setter runs.
        if (property.Kind == PropertyKind::Float || property.Kind == PropertyKind::Vector)
            _properties.SetVector(property.Name, property.Default);
    }
}

// The new material starts with the plain shader, and then its state is replaced field by field. A
// field added to the class needs a line here too. The owner's id is left at 0, which CopyFor
// relies on.
Asset<Material> Material::Copy() const {
    auto copy = Make<Material>();
    copy->SetName(Name());
    copy->_shader = _shader;
    copy->_properties = _properties;
    copy->_keywords = _keywords;
    copy->_order = _order;
    return copy;
}

Asset<Material> Material::CopyFor(int32_t ownerId) const {
    auto copy = Copy();
    copy->_ownerId = ownerId;
    return copy;
}

std::string Material::ShaderName() const {
    return std::string(_shader->Name);
}

bool Material::HasProperty(PropertyName name) const {
    return _shader->Find(name) != nullptr;
}

const ShaderProperties::Value* Material::Find(PropertyName name, const ShaderProperties* over) const {
    const auto* value = over ? over->Find(name) : nullptr;
    return value ? value : _properties.Find(name);
}

void Material::SetFloat(PropertyName name, float value) {
    if (HasProperty(name))
        _properties.SetFloat(name, value);
}

void Material::SetColour(PropertyName name, const ::Colour& value) {
    if (HasProperty(name))
        _properties.SetColour(name, value);
}

void Material::SetVector(PropertyName name, const Vector4& value) {
    if (HasProperty(name))
        _properties.SetVector(name, value);
}

void Material::SetTexture(PropertyName name, Asset<::Texture> texture) {
    if (HasProperty(name))
        _properties.SetTexture(name, std::move(texture));
}

// An unset placement counts as scale 1, since 0 would stretch a single point of the texture over
// the surface.
Vector2 Material::TextureScale(PropertyName name) const {
    const auto* placement = _properties.Find(PlacementOf(name));
    return placement ? Vector2{placement->Vector.x, placement->Vector.y} : Vector2{1, 1};
}

Vector2 Material::TextureOffset(PropertyName name) const {
    Vector4 placement = _properties.Vector(PlacementOf(name));
    return {placement.z, placement.w};
}

// The whole vector is replaced, so the offset is read first and written back. The shader is asked
// for the texture itself, not for the "_ST" name, which it needn't list.
void Material::SetTextureScale(PropertyName name, Vector2 scale) {
    Vector2 offset = TextureOffset(name);
    if (HasProperty(name))
        _properties.SetVector(PlacementOf(name), {scale.x, scale.y, offset.x, offset.y});
}

// With (2, 2, 0, 0) stored, an offset of (0.5, 0) gives (2, 2, 0.5, 0).
void Material::SetTextureOffset(PropertyName name, Vector2 offset) {
    Vector2 scale = TextureScale(name);
    if (HasProperty(name))
        _properties.SetVector(PlacementOf(name), {scale.x, scale.y, offset.x, offset.y});
}

bool Material::IsKeywordOn(std::string_view keyword) const {
    return _keywords & _shader->KeywordBit(keyword);
}

// Bits are given out by the shader, so the mask means something only together with it; Copy takes
// both. Switching off bit 4 in a mask of 5 leaves 1.
void Material::SetKeyword(std::string_view keyword, bool on) {
    uint32_t bit = _shader->KeywordBit(keyword);
    _keywords = on ? _keywords | bit : _keywords & ~bit;
}
