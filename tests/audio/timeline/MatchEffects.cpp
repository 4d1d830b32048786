/*
 * Plays the effect of a destroyed card through a PlayableDirectorController and checks card,
 * camera, sound and cleanup at chosen moments. The card is still there at 0.3 seconds and gone by
 * 0.5, while the camera shakes; by 1.7 the timeline is complete, and by 2.7 the effect has been
 * destroyed.
 */
#include <gtest/gtest.h>

#include "audio/timeline/PlayableDirectorController.h"
#include "engine/motion/Director.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/sound/SoundGroup.h"
#include "tests/support/engine/TestClient.h"

namespace {

TEST(MatchEffects, ADestroyedCardIsHeardShakesTheTableAndLeavesNothingBehind) {
    TestClient client;
    SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Common000/Audio/FxSfx/Prefabs/card_destroyed"));
    auto camera = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("CameraShake"));
    auto effect = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("effects/CardDestroyed"));
    auto card = SceneObject::Make("Card", effect.Get());

    auto controller =
        Make<PlayableDirectorController>(effect->GetComponentsInChildren<Director>(),
                                         effect->GetComponentsInChildren<ParticleSystem>(Inactive::Include));
    // The copied reference keeps no object alive: it tests false once the listener has destroyed
    // the effect, which the last check relies on.
    controller->OnReadyForCleanup.Add([effect](auto&) { SceneObject::Destroy(effect); });
    controller->Play();
    client.Run(0.3);
    EXPECT_TRUE(card->IsActive());
    EXPECT_EQ(camera->Transform().LocalPosition(), Vector3::Zero);
    client.Run(0.2);
    EXPECT_FALSE(card->IsActive());
    EXPECT_NE(camera->Transform().LocalPosition(), Vector3::Zero);
    EXPECT_TRUE(SoundGroup::Find("card_destroyed")->IsPlaying());
    client.Run(1.2);
    EXPECT_TRUE(controller->IsTimelineComplete() && effect);
    EXPECT_EQ(camera->Transform().LocalPosition(), Vector3::Zero);
    client.Run(1);
    EXPECT_FALSE(effect);
}

}  // namespace
