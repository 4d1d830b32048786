#pragma once

#include <string_view>

#include "engine/Ref.h"
#include "engine/draw/Material.h"

class Renderer;

// Changes how one renderer is drawn, through its own copy of its material. A renderer without a material, or a material
// without the property, is left alone and answers 0 or none.
namespace MasterMaterialUtils {

Asset<Material> GetMaterialReference(Ref<Renderer> renderer);
void SetMaterialReference(Ref<Renderer> renderer, Asset<Material> material);

void SetMaterialKeyword(Ref<Renderer> renderer, std::string_view keyword, bool isOn);
void SetMaterialColor(Ref<Renderer> renderer, PropertyName property, const Colour& colour);
Colour GetMaterialColor(Ref<Renderer> renderer, PropertyName property);
void SetMaterialTexture(Ref<Renderer> renderer, PropertyName property, Asset<Texture> texture);
Asset<Texture> GetMaterialTexture(Ref<Renderer> renderer, PropertyName property);
void SetMaterialFloat(Ref<Renderer> renderer, PropertyName property, float value);
float GetMaterialFloat(Ref<Renderer> renderer, PropertyName property);

// The keyword that a float property of a master shader switches; empty for other properties.
std::string_view FindKeyword(std::string_view shaderName, std::string_view property);
// Those whose property is above 0; none is switched off.
void EnableKeywordsOnMaterial(const Asset<Material>& material);
bool MaterialUsesMasterShader(const Material& material);

}  // namespace MasterMaterialUtils
