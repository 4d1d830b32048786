#pragma once

#include <map>
#include <string_view>

#include "engine/Ref.h"
#include "engine/draw/Material.h"

class Renderer;

// Changes how one renderer is drawn, through its own copy of its material. A renderer without a material is left
// alone.
namespace MasterMaterialUtils {

Asset<Material> GetMaterialReference(Ref<Renderer> renderer);
void SetMaterialReference(Ref<Renderer> renderer, Asset<Material> material);

void SetMaterialKeyword(Ref<Renderer> renderer, std::string_view keyword, bool isOn);
void SetMaterialColor(Ref<Renderer> renderer, PropertyName property, const Colour& colour);
void SetMaterialTexture(Ref<Renderer> renderer, PropertyName property, Asset<Texture> texture);
void SetMaterialFloat(Ref<Renderer> renderer, PropertyName property, float value);
// 0 or none without a material or the property.
Colour GetMaterialColor(Ref<Renderer> renderer, PropertyName property);
Asset<Texture> GetMaterialTexture(Ref<Renderer> renderer, PropertyName property);
float GetMaterialFloat(Ref<Renderer> renderer, PropertyName property);
// Those whose property is above 0; none is switched off.
void EnableKeywordsOnMaterial(const Asset<Material>& material);
bool MaterialUsesMasterShader(const Material& material);

// The keywords of master shaders, by the float properties that switch them.
using KeywordDictionary = std::map<std::string_view, std::string_view>;
const KeywordDictionary& GetKeywordDictionary(std::string_view shaderName);
const KeywordDictionary& GetOldKeywordDictionary();
const KeywordDictionary& GetNewKeywordDictionary();

}  // namespace MasterMaterialUtils
