/*
 * Checks how float overrides and toggles on an effect's material become shader keywords. One test
 * goes through a controller component, which acts on a particle system while its object is active;
 * the other calls the keyword utility on a bare material. The first runs one template against two
 * shaders, since each spells the keyword for the same float in its own way.
 */
#include <gtest/gtest.h>

#include "cards/effects/MasterMaterialUtils.h"
#include "engine/SceneObject.h"
#include "engine/motion/ParticleSystem.h"
#include "match/board/effects/FxMaterialController.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

TEST(FxMaterials, OverridesSwitchKeywordsOfTheOwnMaterialAndLastWhileEnabled) {
    const std::pair<const char*, const char*> shaders[] = {{"FX/FX_Master_Alpha_01", "TEX2_ON"},
                                                           {"FX/Master_Alpha", "_TEX2_ON_ON"}};
    for (auto [shader, keyword] : shaders) {
        TestContent content;
        TestClient client;
        content.Write("templates/Sparks.yaml", R"(
Sparks:
  active: false
  components:
    ParticleSystem: {}
    FxMaterialController:
      overrideFloats:
        - {PropertyName: _Tex2_ON, propData: 1, Enabled: true}
        - {PropertyName: _Tex2_ON, propData: 0, Enabled: true}
        - {PropertyName: _alpha, propData: 0.5, Enabled: true}
        - {PropertyName: _alpha, propData: 0.1}
)");
        // One that is on is enough for the keyword.
        auto object = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Sparks"));
        auto particles = object->GetComponent<ParticleSystem>();
        Asset<Material> shared = Make<Material>(shader);
        // The template starts inactive, so the material is in place before activation brings the
        // overrides in.
        particles->SetSharedMaterial(shared);
        object->SetActive(true);
        EXPECT_TRUE(particles->OwnMaterial()->IsKeywordOn(keyword)) << shader;
        // The keyword belongs to the particle system's own material; the shared one has to stay as
        // it was for its other users.
        EXPECT_FALSE(shared->IsKeywordOn(keyword));
        // The later entry with 0.1 is not marked as enabled, so 0.5 stands.
        EXPECT_EQ(particles->Properties().Float("_alpha"), 0.5f);

        object->SetActive(false);
        EXPECT_TRUE(particles->Properties().IsEmpty());
    }
}

TEST(FxMaterials, KeywordsFollowTheTogglesThatAreOn) {
    TestClient client;
    Asset<Material> material = Make<Material>("FX/FX_Master_Alpha_01");
    material->SetFloat("_Tex2_ON", 1);
    material->SetFloat("_Tex3_ON", 0);
    // Set by hand although its float is 0: the call below adds keywords but takes none away.
    material->SetKeyword("TEX3_ON", true);
    MasterMaterialUtils::EnableKeywordsOnMaterial(material);
    EXPECT_TRUE(material->IsKeywordOn("TEX2_ON"));
    EXPECT_TRUE(material->IsKeywordOn("TEX3_ON")) << "None is switched off.";
    EXPECT_TRUE(MasterMaterialUtils::MaterialUsesMasterShader(*material));
}
