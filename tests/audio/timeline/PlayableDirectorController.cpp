/*
 * Drives a PlayableDirectorController over a small effect and records its two events in one
 * string, so that each check covers both their order and their number. Completion follows the
 * timelines, or a moved object that has arrived; cleanup also waits for particles, up to a limit.
 * Time passes only through the client's runs.
 */
#include "audio/timeline/PlayableDirectorController.h"

#include <gtest/gtest.h>

#include "engine/motion/Director.h"
#include "engine/motion/ParticleSystem.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

namespace {

// The card reaches x = 5 after one second although the timeline lasts three, and a dust particle
// lives for two seconds. These gaps let the tests tell arrival, the timeline's end and the
// particles' end apart.
class EffectPlaying : public testing::Test {
protected:
    EffectPlaying() {
        content.Write("timelines/Throw.yaml", R"(
length: 3
tracks:
  - {class: AnimationTrack, object: Card, clips: [{curves: [{field: position.x, keys: [[0, 0], [1, 5]]}]}]}
)");
        content.Write("templates/Throw.yaml", R"(
Throw:
  components: {Director: {timeline: Throw, playsWhenActivated: true}}
  children:
    Card: {}
    Dust: {components: {ParticleSystem: {effect: {bursts: {0: 1}, life: [2, 2]}, playsWhenActivated: false}}}
)");
        effect = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Throw"));
        dust = effect->GetComponentInChildren<ParticleSystem>();
    }

    Ptr<PlayableDirectorController> Control(Ref<Transform> moved = nullptr) {
        // The null entry is there on purpose: the controller has to cope with particle systems
        // that are missing from its list.
        auto controller = Make<PlayableDirectorController>(effect->GetComponents<Director>(),
                                                           std::vector<Ref<ParticleSystem>>{dust, nullptr}, moved);
        controller->OnPlayComplete.Add([this](auto&) { story += "complete "; });
        controller->OnReadyForCleanup.Add([this](auto&) { story += "clean "; });
        return controller;
    }

    // Members are built in this order and destroyed in reverse, so the content is there before the
    // client and outlasts it.
    TestContent content;
    TestClient client;
    Ref<SceneObject> effect;
    Ref<ParticleSystem> dust;
    std::string story;
};

// Dust starts at 2.8 seconds and lives until 4.8. The timeline ends at 3, so 3.2 and 4.6 show
// completion only, and 5.0 shows cleanup as well.
TEST_F(EffectPlaying, TellsWhenTimelinesAndParticlesAreOver) {
    auto controller = Control();
    EXPECT_FALSE(controller->TimelinesArePlaying());
    controller->Play();
    client.Run(2.8);
    EXPECT_TRUE(controller->TimelinesArePlaying() && !controller->IsTimelineComplete());
    dust->Play();
    // Nobody has to keep it.
    controller = nullptr;
    client.Run(0.4);
    EXPECT_EQ(story, "complete ");
    client.Run(1.4);
    EXPECT_EQ(story, "complete ");
    client.Run(0.4);
    EXPECT_EQ(story, "complete clean ");
}

// Arrival at 1 second changes the answer of IsTimelineComplete but sends no event; that waits for
// the timeline's end at 3. In the second round the card's arrival no longer counts, so 2 seconds
// are not enough.
TEST_F(EffectPlaying, IsCompleteOnceTheCardHasArrivedButOnlyTheFirstTime) {
    auto controller = Control(&effect->FindChild("Card")->Transform());
    controller->Play();
    client.Run(0.9);
    EXPECT_FALSE(controller->IsTimelineComplete());
    client.Run(0.2);
    EXPECT_TRUE(controller->IsTimelineComplete() && controller->TimelinesArePlaying());
    EXPECT_EQ(story, "");
    client.Run(2.2);
    EXPECT_EQ(story, "complete clean ");

    controller->Play();
    client.Run(2);
    EXPECT_FALSE(controller->IsTimelineComplete());
}

// Completion is told before Play returns, so listeners must be added first. Cleanup still needs a
// later frame.
TEST_F(EffectPlaying, WithoutTimelinesIsCompleteInsidePlay) {
    effect->GetComponent<Director>()->SetTimeline(nullptr);
    auto controller = Control();
    controller->Play();
    EXPECT_EQ(story, "complete ");
    EXPECT_TRUE(client.HasLogged("Playable asset is null for Throw"));
    client.Run(0.1);
    EXPECT_EQ(story, "complete clean ");
}

TEST_F(EffectPlaying, WaitsTenSecondsForParticlesThatNeverEnd) {
    effect->GetComponent<Director>()->SetTimeline(nullptr);
    // Somebody else keeps it going.
    Control()->Play();
    for (int second = 0; second < 9; second++) {
        dust->Play();
        client.Run(1);
    }
    EXPECT_EQ(story, "complete ");
    // Started at 9 seconds, this dust would last until 11, yet cleanup comes by 10.1: the limit
    // decides, not the particles.
    dust->Play();
    client.Run(1.1);
    EXPECT_EQ(story, "complete clean ");
}

TEST_F(EffectPlaying, TellsNobodyOfAStop) {
    auto controller = Control();
    controller->Play();
    client.Run(1);
    dust->Play();
    controller->Stop();
    EXPECT_FALSE(controller->TimelinesArePlaying() || dust->IsEmitting());
    // Long enough for both the timeline and the dust to have ended, had they gone on.
    client.Run(4);
    EXPECT_EQ(story, "");
}

}  // namespace
