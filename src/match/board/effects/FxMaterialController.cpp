/*
 * Writes the enabled overrides of all four lists into one property block for the particle system
 * beside it, and takes them back by setting an empty block. Keywords go another way:
 * SwitchKeywords sets them first, on the renderer's own material. Without a particle system
 * nothing happens.
 */
#include "match/board/effects/FxMaterialController.h"

#include "engine/SceneObject.h"
#include "engine/motion/ParticleSystem.h"

DESCRIBE(FxMaterialController::OverrideProperty, PropertyName, Enabled);
DESCRIBE(FxMaterialController::OverrideTexture, propData);
DESCRIBE(FxMaterialController::OverrideFloat, propData);
DESCRIBE(FxMaterialController::OverrideColor, propData);
DESCRIBE(FxMaterialController::OverrideVector, propData);
DESCRIBE(FxMaterialController, overrideTextures, overrideFloats, overrideColors, overrideVectors);

void FxMaterialController::Enabled() {
    auto particles = GetComponent<ParticleSystem>();
    if (!particles)
        return;
    SwitchKeywords(*particles);

    // One block gathers the four lists and is handed over once. Entries that are off, and textures
    // that are empty, are left out of it.
    PropertyBlock block;
    auto write = [&](const auto& overrides) {
        for (const auto& value : overrides) {
            if (value.Enabled && value.IsValid())
                value.UpdateMaterial(block);
        }
    };
    write(overrideTextures);
    write(overrideFloats);
    write(overrideColors);
    write(overrideVectors);
    particles->SetProperties(std::move(block));
}

void FxMaterialController::Disabled() {
    if (auto particles = GetComponent<ParticleSystem>())
        particles->SetProperties({});
}

std::string_view FxMaterialController::OverrideFloat::GetKeywordMatch(
    const MasterMaterialUtils::KeywordDictionary& keywords) const {
    auto found = keywords.find(PropertyName);
    return found == keywords.end() ? "" : found->second;
}

void FxMaterialController::SwitchKeywords(Renderer& renderer) const {
    auto material = renderer.OwnMaterial();
    if (!material)
        return;
    const auto& keywords = MasterMaterialUtils::GetKeywordDictionary(material->ShaderName());
    // Several toggles may share a keyword. Those that are on come last, so that one of them is enough to set it.
    for (bool isOn : {false, true}) {
        // Example: two toggles share a keyword, the first at 1 and the second at 0. The first
        // round switches it off and the second switches it on. A single round in list order would
        // leave it off.
        for (const OverrideFloat& toggle : overrideFloats) {
            const std::string_view keyword = toggle.GetKeywordMatch(keywords);
            if (toggle.Enabled && !keyword.empty() && (toggle.propData > 0) == isOn)
                material->SetKeyword(keyword, isOn);
        }
    }
}
