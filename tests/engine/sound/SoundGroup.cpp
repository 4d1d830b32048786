/*
 * Tests sound groups that come from loaders in templates: how voices are limited, stopped and
 * reported, how volumes fade, and what happens when a loader goes away. The fixture's group "Hit"
 * allows three voices of a tone of one second. Play notes the name of a voice when it finishes, so
 * the tests can compare which have ended, and in which order, after a certain time.
 */
#include "engine/sound/SoundGroup.h"

#include <gtest/gtest.h>

#include "engine/sound/SoundSource.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"
#include "tests/support/engine/TestSound.h"

namespace {

class SoundGroupTest : public testing::Test {
protected:
    SoundGroupTest() {
        content.Write("sounds/Tone.wav", ToneFile(1));
        content.Write("templates/Hit.yaml", R"(
Hit:
  components: {SoundGroupLoader: {clip: Tone, voices: 3, volume: 0.8, fadeOutTime: 1.2}}
)");
        loader = AddLoader();
    }

    // Each call adds another loader for the same group.
    static Ref<SceneObject> AddLoader() { return SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Hit")); }

    // Returns null when the group gives no voice; then nothing will be noted under this name.
    Ptr<SoundVoice> Play(std::string name) {
        auto voice = SoundGroup::Find("Hit")->Play();
        if (voice)
            voice->OnFinished.Add([this, name] { finished.push_back(name); });
        return voice;
    }

    TestContent content;
    TestClient client;
    Ref<SceneObject> loader;
    std::vector<std::string> finished;
};

using Names = std::vector<std::string>;

TEST_F(SoundGroupTest, AStoppedVoiceMakesRoomAtOnceAndTellsLater) {
    auto group = SoundGroup::Find("Hit");
    auto first = Play("first");
    client.Run(0.2);
    auto second = Play("second"), third = Play("third");
    EXPECT_EQ(group->ActiveVoices(), 3);
    EXPECT_EQ(Play("no room"), nullptr);
    EXPECT_EQ(SoundGroup::PlayingVoices(), (std::vector{first, second, third}));
    EXPECT_LT(first->LastPlayed(), second->LastPlayed());

    // The second Stop must change nothing: one place becomes free, and "first" is told once.
    first->Stop();
    first->Stop();
    EXPECT_EQ(group->ActiveVoices(), 2);
    EXPECT_NE(Play("in its place"), nullptr);
    // Stop itself doesn't call OnFinished; that comes with the next step, so a caller isn't
    // interrupted by its own handlers.
    EXPECT_EQ(finished, Names());
    client.Step();
    EXPECT_EQ(finished, Names{"first"});

    // The other three began at 0.2 seconds and last one second. They still play at 1.1 and have
    // ended at 1.25.
    client.Run(0.9);
    EXPECT_EQ(finished, Names{"first"});
    client.Run(0.15);
    EXPECT_EQ(finished, (Names{"first", "second", "third", "in its place"})) << "in their real length";
    EXPECT_FALSE(group->IsPlaying());
}

TEST_F(SoundGroupTest, LoaderTellsTheLengthOfItsClip) {
    EXPECT_FLOAT_EQ(loader->GetComponent<SoundSource>()->Clip()->Length(), 1);
}

TEST_F(SoundGroupTest, LivesAsLongAsOneOfItsLoaders) {
    auto other = AddLoader();
    Play("voice");
    SceneObject::Destroy(loader);
    client.Step();
    // The second loader still holds the group, so its voice plays on.
    EXPECT_TRUE(SoundGroup::Find("Hit")->IsPlaying());

    auto group = SoundGroup::Find("Hit");
    SceneObject::Destroy(other);
    client.Run(0.1);
    EXPECT_EQ(SoundGroup::Find("Hit"), nullptr);
    // A pointer to the group stays usable after the last loader is gone, but gives no more voices.
    // The voice that was playing is reported as finished, although most of its second was left.
    EXPECT_EQ(group->Play(), nullptr);
    EXPECT_EQ(finished, Names{"voice"});
}

TEST_F(SoundGroupTest, ALoopFadesInAndGoesOnUntilItIsStoppedOrItsSceneEnds) {
    content.Write("templates/Hum.yaml", R"(
Hum: {components: {SoundGroupLoader: {clip: Tone, loop: true, fadeInTime: 0.4, fadeOutTime: 0.4}}}
)");
    auto humLoader = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Hum"));
    auto hum = SoundGroup::Find("Hum");
    // Adds up the volumes of all sounds, so a sound that wrongly goes on would show in the sum.
    auto heardAfter = [this](double seconds) {
        client.Run(seconds);
        float sum = 0;
        for (const HeardSound& sound : PlayingSound::All())
            sum += sound.Volume;
        return sum;
    };
    // Fading out while nothing plays doesn't end what plays next.
    hum->FadeOut(0.5f);
    ASSERT_TRUE(hum->Play());
    // Half of the 0.4 seconds of fading in. After 2.5 more the tone of one second must have begun
    // again, at full volume.
    EXPECT_NEAR(heardAfter(0.2), 0.5f, 0.1f);
    EXPECT_EQ(heardAfter(2.5), 1);

    hum->Stop();
    // Stop silences at once and leaves out the fade, whereas the end of the loader below fades out
    // over 0.4 seconds.
    EXPECT_EQ(heardAfter(0), 0);
    ASSERT_TRUE(hum->Play());
    EXPECT_EQ(heardAfter(0.5), 1);

    SceneObject::Destroy(humLoader);
    EXPECT_NEAR(heardAfter(0.2), 0.5f, 0.1f);
    EXPECT_EQ(heardAfter(0.3), 0);
    EXPECT_TRUE(PlayingSound::All().empty());
}

TEST_F(SoundGroupTest, FadesOutAndRestoresItsVolume) {
    auto group = SoundGroup::Find("Hit");
    auto voice = Play("voice");
    EXPECT_FLOAT_EQ(voice->FadeOutTime(), 1.2f);
    group->FadeOut(0.4f);
    client.Run(0.2);
    // Half of the way from 0.8 down to 0.
    EXPECT_NEAR(group->Volume(), 0.4f, 0.02f);
    // Asked for again on its way, it must not keep the low volume.
    group->FadeOut(0.2f);
    client.Run(0.15);
    EXPECT_TRUE(group->IsPlaying());
    client.Run(0.1);
    EXPECT_FALSE(group->IsPlaying());
    // The volume from before the first fade, not the 0.4 at which the second one began.
    EXPECT_FLOAT_EQ(group->Volume(), 0.8f);
}

TEST_F(SoundGroupTest, FadesToAVolumeAtOnceOrSlowly) {
    auto group = SoundGroup::Find("Hit");
    // With no time to fade, the volume must change at once, without a step of the client.
    group->FadeTo(0, 0);
    EXPECT_FLOAT_EQ(group->Volume(), 0);
    group->FadeTo(1, 0.5f);
    client.Run(0.6);
    EXPECT_FLOAT_EQ(group->Volume(), 1);
}

TEST_F(SoundGroupTest, BrokenSoundsAreSilent) {
    // Begins like a WAV file but holds no sound. Loading reports one error and still gives a clip,
    // of length 0.
    content.Write("sounds/Broken.wav", "RIFF, or so it seems");
    content.Write("sounds/Cut.wav", ToneFile(1).substr(0, 2000));
    auto broken = AssetCache::Load<SoundClip>("Broken");
    ASSERT_EQ(client.TakeErrors().size(), 1u);
    EXPECT_FLOAT_EQ(broken->Length(), 0);
    // What is left of a cut file still counts as a sound, only a shorter one.
    EXPECT_LT(AssetCache::Load<SoundClip>("Cut")->Length(), 0.2f);

    auto source = client.Add<SoundSource>();
    source->Play();
    EXPECT_FALSE(source->IsPlaying()) << "without a clip";
    source->SetClip(broken);
    source->Play();
    EXPECT_FALSE(source->IsPlaying());
}

}  // namespace
