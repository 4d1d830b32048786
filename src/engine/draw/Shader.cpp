/*
 * Holds the fixed table of shaders and answers questions about it. Each entry ties a name to its
 * properties with their defaults, its keywords, its code and its place in the drawing order. A
 * shader is looked up by name, and then asked for a property or for the bit of a keyword. Nothing
 * here changes at run time, and the lists that the entries point to last as long as the program,
 * so references to them may be kept.
 */
#include "engine/draw/Shader.h"

#include <algorithm>

#include "base/Lists.h"
#include "engine/draw/Material.h"
#include "engine/draw/ShaderCode.h"

namespace {

constexpr auto Float = PropertyKind::Float;
constexpr auto Vector = PropertyKind::Vector;
constexpr auto Sampler = PropertyKind::Texture;
// Needed for textures that move: Effect adds time * scroll to the texture point, which soon lies
// beyond the texture's edge.
constexpr auto Pattern = PropertyKind::Pattern;
constexpr auto Matrix = PropertyKind::Matrix;

// For floats, which are read from x alone. As a factor it changes nothing.
constexpr Vector4 One{1, 0, 0, 0};
// The default for colours that are multiplied in, so that an unset one leaves the picture as it
// is.
constexpr Vector4 White{1, 1, 1, 1};
constexpr Vector4 Black{0, 0, 0, 1};

constexpr ShaderProperty PlainProperties[] = {
    {"_MainTex", Sampler}, {"_Color", Vector, White}, {"_Brightness", Float, One}, {"_Desaturation", Float}};

// What has _OneSided is left out while its back, which looks along +z, is turned to the camera.
constexpr ShaderProperty PlateProperties[] = {{"_MainTex", Sampler},     {"_Diffuse", Sampler},
                                              {"_Color", Vector, White}, {"_Brightness", Float, One},
                                              {"_Desaturation", Float},  {"_OneSided", Float}};

constexpr ShaderProperty TextProperties[] = {{"_Color", Vector, White},        {"_OneSided", Float},
                                             {"_OutlineColor", Vector, Black}, {"_OutlineWidth", Float},
                                             {"_ShadowColor", Vector},         {"_ShadowOffset", Vector}};

constexpr ShaderProperty LitProperties[] = {{"_MainTex", Sampler}, {"_Color", Vector, White}};

// The default area is the whole front: with a scale of 1 and no adjustment, the picture's point is
// the front's own. A scale of 2 enlarges the picture, and the front shows just its points from
// 0.25 to 0.75. _CardColor2 and _CardColor3 count only with MULTICOLOR_CARD_ON; without it,
// _CardColor colours the areas of all three channels.
constexpr ShaderProperty CardFrontProperties[] = {
    {"_MainTex", Sampler},
    {"_CardImage", Sampler},
    {"_CardImageScale", Float, One},
    {"_CardImageAdjustHorizontally", Float},
    {"_CardImageAdjustVertical", Float},
    // The picture's place on the front: its middle, width and height.
    {"_CardImageArea", Vector, {0.5f, 0.5f, 1, 1}},
    {"_MaskTexture", Sampler},
    {"_ColorMask", Sampler},
    {"_CardColor", Vector, White},
    {"_CardColor2", Vector, White},
    {"_CardColor3", Vector, White},
    {"_Brightness", Float, One},
    {"_Desaturation", Float},
    {"_PremiumSwitch", Float},
    {"_OneSided", Float},
};
constexpr const char* CardFrontKeywords[] = {"INNER_BORDER_ON", "LONG_DESCRIPTION_ON", "MULTICOLOR_CARD_ON"};

// With _TwoColorSwitch at 0, _PrimaryColor tints the whole part. At 1, _SecondaryColor takes over
// the right half, with a soft change between 0.45 and 0.55 of the width.
constexpr ShaderProperty CardPartProperties[] = {
    {"_MainTex", Sampler},
    {"_Diffuse", Sampler},
    {"_Color", Vector, White},
    {"_PrimaryColor", Vector, White},
    {"_SecondaryColor", Vector, White},
    {"_TwoColorSwitch", Float},
    {"_Brightness", Float, One},
    {"_Desaturation", Float},
    {"_PremiumSwitch", Float},
    {"_OneSided", Float},
};

constexpr ShaderProperty EffectProperties[] = {
    {"_MainTex", Sampler},
    {"_MainTexture", Pattern},
    {"_Tex1", Pattern},
    {"_Tex2", Pattern},
    {"_Tex3", Pattern},
    {"_TintColor", Vector, White},
    {"_Tex1_Color", Vector, White},
    {"_Tex2_Color", Vector, White},
    {"_Tex3_Color", Vector, White},
    {"_Tex1_Brightness", Float, One},
    {"_Tex2_Brightness", Float, One},
    {"_Tex3_Brightness", Float, One},
    // Texture points a second.
    {"_Tex1_Scroll", Vector},
    {"_Tex2_Scroll", Vector},
    {"_Tex3_Scroll", Vector},
    {"_UVOffset", Float, {0.1f, 0, 0, 0}},
    {"_alpha", Float, One},
    {"_radialalpha", Float, One},
    // Their keywords do the work; content and effects set both.
    {"_Tex1_UVRadial_ON", Float},
    {"_Tex2_ON", Float},
    {"_Tex2_Color_Add_ON", Float},
    {"_Tex2_UVRadial_ON", Float},
    {"_Tex3_ON", Float},
    {"_Tex3_ColorAdd_ON", Float},
    {"_Tex3_UVRadial_ON", Float},
    {"_UVOffset_RadialUV_ON", Float},
    {"_Use_Depth_Blend", Float},
    {"_UVOffset_Tex1_ON", Float},
    {"_UVOffset_Tex2_ON", Float},
    {"_UVOffset_Tex3_ON", Float},
};
constexpr const char* OldEffectKeywords[] = {"TEX2_ON",      "TEX3_ON",      "TEX2_COLORADD_ON",  "TEX3_COLORADD_ON",
                                             "UV_RADIAL_ON", "UV_OFFSET_ON", "USE_DEPTH_BLEND_ON"};
// Differs from the old list in its first two names, and Effect accepts either spelling. Keep both
// in the same order, so that a bit means the same in each.
constexpr const char* NewEffectKeywords[] = {"_TEX2_ON_ON",  "_TEX3_ON_ON",  "TEX2_COLORADD_ON",  "TEX3_COLORADD_ON",
                                             "UV_RADIAL_ON", "UV_OFFSET_ON", "USE_DEPTH_BLEND_ON"};

constexpr ShaderProperty DissolveProperties[] = {
    {"_MainTex", Sampler},
    {"_Background_Texture", Sampler},
    {"_Texture_Mask", Sampler},
    {"_dissolveamount", Float},
    {"_GlowColor", Vector, White},
    {"_Color", Vector, White},
    // Where it begins, the height by the width, and how far it reaches, in widths.
    {"_Centre", Vector},
};
constexpr ShaderProperty GlowProperties[] = {
    {"_MainTex", Sampler}, {"_Texture_Mask", Sampler}, {"_TintColor", Vector, White}, {"_alpha", Float, One}};
// _Tex2_Color and _Tex3_Color have no textures here: they colour the green and blue channels of
// the same picture.
constexpr ShaderProperty ThreeColourProperties[] = {{"_MainTex", Sampler},
                                                    {"_Tex1", Sampler},
                                                    {"_Tex1_Color", Vector, White},
                                                    {"_Tex2_Color", Vector, White},
                                                    {"_Tex3_Color", Vector, White}};
// Hides what lies left of _Position. At 0.3, nothing is seen up to 0.295 of the width, and
// everything from 0.305 on.
constexpr ShaderProperty CoverProperties[] = {{"_MainTex", Sampler}, {"_Color", Vector, White}, {"_Position", Float}};
constexpr ShaderProperty MapProperties[] = {{"_MainTex", Sampler}, {"_Tex_Map", Sampler}, {"_alpha", Float, One}};
constexpr ShaderProperty PrintedProperties[] = {
    {"_MainTex", Sampler}, {"_TextTexture", Sampler}, {"_Color", Vector, White}};
constexpr ShaderProperty ProjectedProperties[] = {
    {"_MainTex", Sampler}, {"_Color", Vector, White}, {"_CameraVP", Matrix}};
constexpr const char* QualityKeywords[] = {"_HIGHQUALITY_ON"};
// Only the red of _Color is read, as opacity, so One leaves the rune fully visible. Its colour
// comes from _TintColor.
constexpr ShaderProperty RuneProperties[] = {
    {"_MainTex", Sampler}, {"_Color", Vector, One}, {"_TintColor", Vector, White}};

constexpr int OpaqueOrder = 2000;
constexpr int CutOutOrder = 2450;
// Taken from Material, so that the number stands in one place only.
constexpr int TransparentOrder = Material::TransparentOrder;

// The plain shader must stay first, as Plain() takes entry 0. Names must differ, or Find would
// never reach the second. The two flags at the end are additive, then lit, which is why
// Surface/Lit spells out a false. Code may be empty but not null, since IsPlain reads its first
// character; the text and plate shaders count as plain, too.
constexpr Shader Shaders[] = {
    {"Sprites/Default", PlainProperties, {}, "", TransparentOrder},
    {"Text/Default", TextProperties, {}, "", TransparentOrder},
    {"Surface/Lit", LitProperties, {}, ShaderCode::Lit, OpaqueOrder, false, true},
    {"Card/Front", CardFrontProperties, CardFrontKeywords, ShaderCode::CardFront, OpaqueOrder},
    {"Card/Plate", PlateProperties, {}, "", OpaqueOrder},
    {"Card/Part", CardPartProperties, {}, ShaderCode::CardPart, CutOutOrder},
    {"FX/FX_Master_Alpha_01", EffectProperties, OldEffectKeywords, ShaderCode::Effect, TransparentOrder},
    {"FX/FX_Master_Additive_01", EffectProperties, OldEffectKeywords, ShaderCode::Effect, TransparentOrder, true},
    {"FX/FX_Trail_Master_Alpha_01", EffectProperties, OldEffectKeywords, ShaderCode::Effect, TransparentOrder},
    {"FX/FX_Trail_Master_Additive_01", EffectProperties, OldEffectKeywords, ShaderCode::Effect, TransparentOrder, true},
    {"FX/Master_Alpha", EffectProperties, NewEffectKeywords, ShaderCode::Effect, TransparentOrder},
    {"FX/Master_Additive", EffectProperties, NewEffectKeywords, ShaderCode::Effect, TransparentOrder, true},
    {"UI/Dissolve", DissolveProperties, {}, ShaderCode::Dissolve, TransparentOrder},
    {"UI/Glow", GlowProperties, {}, ShaderCode::Glow, TransparentOrder, true},
    {"UI/ThreeColours", ThreeColourProperties, {}, ShaderCode::ThreeColours, TransparentOrder},
    {"Board/Cover", CoverProperties, {}, ShaderCode::Cover, TransparentOrder},
    {"Board/Map", MapProperties, {}, ShaderCode::Map, CutOutOrder},
    {"Board/Printed", PrintedProperties, {}, ShaderCode::Printed, OpaqueOrder},
    {"Board/Projected", ProjectedProperties, QualityKeywords, ShaderCode::Projected, OpaqueOrder},
    {"Board/Rune", RuneProperties, {}, ShaderCode::Rune, TransparentOrder, true},
};

}  // namespace

// Searches this shader's own list: _Brightness is known to Card/Plate, but not to Surface/Lit.
const ShaderProperty* Shader::Find(PropertyName name) const {
    return Lists::FindIf(Properties, [&](const ShaderProperty& property) { return name.Text() == property.Name; });
}

// The bit follows from the place in the list: MULTICOLOR_CARD_ON is third for Card/Front and gives
// 1 << 2 = 4. Bits therefore mean something only together with their shader, change when a list is
// reordered, and allow for 32 keywords at most.
uint32_t Shader::KeywordBit(std::string_view keyword) const {
    auto found = std::find(Keywords.begin(), Keywords.end(), keyword);
    return found == Keywords.end() ? 0 : 1u << (found - Keywords.begin());
}

const Shader& Shader::Plain() {
    return Shaders[0];
}

const Shader* Shader::Find(std::string_view name) {
    return Lists::FindIf(Shaders, [&](const Shader& s) { return s.Name == name; });
}

std::span<const Shader> Shader::All() {
    return Shaders;
}
