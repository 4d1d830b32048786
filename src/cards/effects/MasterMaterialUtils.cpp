/*
 * Reads and changes material values of a single renderer, and switches on shader keywords
 * according to a material's float properties. The setters and getters all go through
 * GetMaterialReference, which answers null for a missing renderer; setters then do nothing, and
 * getters answer 0, a clear colour or null. For keywords, the shader's name picks one of two
 * dictionaries, which lead from a property to the keyword it stands for.
 */
#include "cards/effects/MasterMaterialUtils.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/draw/Renderer.h"

namespace MasterMaterialUtils {

// Compares in lower case and accepts the name anywhere within the shader's, so a folder in front
// does not matter: "FX/FX_Master_Alpha_01" is matched by its end. The trail shaders need entries
// of their own, since "trail_" splits the shorter names.
static bool IsOldShader(std::string_view shaderName) {
    constexpr std::string_view OldShaders[] = {"fx_master_alpha_01", "fx_master_additive_01",
                                               "fx_trail_master_additive_01", "fx_trail_master_alpha_01"};
    std::string name = Text::ToLower(shaderName);
    return std::ranges::any_of(OldShaders, [&](std::string_view old) { return name.find(old) != std::string::npos; });
}

Asset<Material> GetMaterialReference(Ref<Renderer> renderer) {
    return renderer ? renderer->OwnMaterial() : nullptr;
}

void SetMaterialReference(Ref<Renderer> renderer, Asset<Material> material) {
    if (renderer && material)
        renderer->SetOwnMaterial(std::move(material));
}

void SetMaterialKeyword(Ref<Renderer> renderer, std::string_view keyword, bool isOn) {
    if (auto material = GetMaterialReference(renderer))
        material->SetKeyword(keyword, isOn);
}

void SetMaterialColor(Ref<Renderer> renderer, PropertyName property, const Colour& colour) {
    if (auto material = GetMaterialReference(renderer))
        material->SetColour(property, colour);
}

void SetMaterialTexture(Ref<Renderer> renderer, PropertyName property, Asset<Texture> texture) {
    if (auto material = GetMaterialReference(renderer))
        material->SetTexture(property, std::move(texture));
}

void SetMaterialFloat(Ref<Renderer> renderer, PropertyName property, float value) {
    if (auto material = GetMaterialReference(renderer))
        material->SetFloat(property, value);
}

Colour GetMaterialColor(Ref<Renderer> renderer, PropertyName property) {
    auto material = GetMaterialReference(renderer);
    return material ? material->Colour(property) : Colour::Clear;
}

Asset<Texture> GetMaterialTexture(Ref<Renderer> renderer, PropertyName property) {
    auto material = GetMaterialReference(renderer);
    return material ? material->Texture(property) : nullptr;
}

float GetMaterialFloat(Ref<Renderer> renderer, PropertyName property) {
    auto material = GetMaterialReference(renderer);
    return material ? material->Float(property) : 0;
}

void EnableKeywordsOnMaterial(const Asset<Material>& material) {
    if (!material)
        return;
    // Several properties share a keyword, so one at 0 must not switch it off. With
    // _Tex1_UVRadial_ON at 1 and _Tex2_UVRadial_ON at 0, UV_RADIAL_ON has to stay on.
    for (const auto& [property, keyword] : GetKeywordDictionary(material->ShaderName())) {
        if (material->Float(property) > 0)
            material->SetKeyword(keyword, true);
    }
}

// Unlike the choice of dictionary, this wants the exact name, with folder and case, and answers
// false for the trail shaders.
bool MaterialUsesMasterShader(const Material& material) {
    const std::string name = material.ShaderName();
    return name == "FX/FX_Master_Alpha_01" || name == "FX/FX_Master_Additive_01";
}

// Any shader not recognised as old gets the new dictionary, also one that is no master shader at
// all.
const KeywordDictionary& GetKeywordDictionary(std::string_view shaderName) {
    return IsOldShader(shaderName) ? GetOldKeywordDictionary() : GetNewKeywordDictionary();
}

// Keys and values are views that own no text, so entries must come from literals or other strings
// that live as long as the program.
const KeywordDictionary& GetOldKeywordDictionary() {
    static const KeywordDictionary keywords{
        {"_Tex1_UVRadial_ON", "UV_RADIAL_ON"},
        {"_Tex2_ON", "TEX2_ON"},
        {"_Tex2_Color_Add_ON", "TEX2_COLORADD_ON"},
        {"_Tex2_UVRadial_ON", "UV_RADIAL_ON"},
        {"_Tex3_ON", "TEX3_ON"},
        {"_Tex3_ColorAdd_ON", "TEX3_COLORADD_ON"},
        {"_Tex3_UVRadial_ON", "UV_RADIAL_ON"},
        {"_UVOffset_RadialUV_ON", "UV_OFFSET_ON"},
        {"_Use_Depth_Blend", "USE_DEPTH_BLEND_ON"},
        {"_UVOffset_Tex1_ON", "UV_OFFSET_ON"},
        {"_UVOffset_Tex2_ON", "UV_OFFSET_ON"},
        {"_UVOffset_Tex3_ON", "UV_OFFSET_ON"},
    };
    return keywords;
}

const KeywordDictionary& GetNewKeywordDictionary() {
    static const KeywordDictionary keywords = [] {
        KeywordDictionary changed = GetOldKeywordDictionary();
        // Just these two keywords differ from the old dictionary; a change to any other entry
        // there holds for both.
        changed["_Tex2_ON"] = "_TEX2_ON_ON";
        changed["_Tex3_ON"] = "_TEX3_ON_ON";
        return changed;
    }();
    return keywords;
}

}  // namespace MasterMaterialUtils
