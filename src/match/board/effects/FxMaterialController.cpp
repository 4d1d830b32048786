#include "match/board/effects/FxMaterialController.h"

#include "cards/effects/MasterMaterialUtils.h"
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

    PropertyBlock block;
    auto write = [&](const auto& overrides, auto set) {
        for (const auto& value : overrides) {
            if (value.Enabled)
                (block.*set)(value.PropertyName, value.propData);
        }
    };
    for (const OverrideTexture& texture : overrideTextures) {
        if (texture.Enabled && texture.propData)
            block.SetTexture(texture.PropertyName, texture.propData);
    }
    write(overrideFloats, &PropertyBlock::SetFloat);
    write(overrideColors, &PropertyBlock::SetColour);
    write(overrideVectors, &PropertyBlock::SetVector);
    particles->SetProperties(std::move(block));
}

void FxMaterialController::Disabled() {
    if (auto particles = GetComponent<ParticleSystem>())
        particles->SetProperties({});
}

void FxMaterialController::SwitchKeywords(Renderer& renderer) const {
    auto material = renderer.OwnMaterial();
    if (!material)
        return;
    // Several toggles may share a keyword. Those that are on come last, so that one of them is enough to set it.
    for (bool isOn : {false, true}) {
        for (const OverrideFloat& toggle : overrideFloats) {
            auto keyword = MasterMaterialUtils::FindKeyword(material->ShaderName(), toggle.PropertyName);
            if (toggle.Enabled && !keyword.empty() && (toggle.propData > 0) == isOn)
                material->SetKeyword(keyword, isOn);
        }
    }
}
