/*
 * Plays, stops and fades sound groups by name and then reads the groups, their voices and the
 * sounds that are heard. The groups come from a template in which each has different settings for
 * voices and fades, and the tests rely on these numbers. Time passes only when a test steps or
 * runs the client, so a fade can be checked just before and just after its end.
 */
#include "audio/AudioPlaybackManager.h"

#include <gtest/gtest.h>

#include "engine/sound/SoundGroup.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"
#include "tests/support/engine/TestSound.h"

namespace {

class AudioPlaybackTest : public testing::Test {
protected:
    AudioPlaybackTest() {
        content.Write("sounds/Tone.wav", ToneFile(3));
        content.Write("templates/Sounds.yaml", R"(
Sounds:
  children:
    Click: {components: {SoundGroupLoader: {clip: Tone, voices: 3}}}
    Horn: {components: {SoundGroupLoader: {clip: Tone, fadeInTime: 0.8, fadeOutTime: 1.2}}}
    Swell: {components: {SoundGroupLoader: {clip: Tone, usesOwnFades: true}}}
)");
        SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Sounds"));
    }

    // The result of Find is used unchecked, so the name must be that of a group in the template.
    static bool Plays(const std::string& name) { return SoundGroup::Find(name)->IsPlaying(); }
    static float VolumeOf(const std::string& name) { return SoundGroup::Find(name)->Volume(); }
    // One volume for each sound that is heard now.
    static std::vector<float> Loudness() {
        std::vector<float> volumes;
        for (const HeardSound& sound : PlayingSound::All())
            volumes.push_back(sound.Volume);
        return volumes;
    }

    TestContent content;
    TestClient client;
};

TEST_F(AudioPlaybackTest, ANewSoundTakesThePlaceOfTheOldestAndIsSofterAmongMany) {
    std::vector<Ptr<SoundVoice>> voices;
    for (int i = 0; i < 4; i++) {
        AudioPlaybackManager::PlayGenericEvent("Click");
        voices.push_back(SoundGroup::PlayingVoices().back());
        client.Step();
    }
    // Click has three voices, so the fourth play ends voices[0] and the other three go on in their
    // order.
    EXPECT_EQ(SoundGroup::PlayingVoices(), (std::vector{voices[1], voices[2], voices[3]}));
    // The second sound began beside one other and keeps volume 1. The third and the fourth each
    // began beside two others and get 0.5.
    EXPECT_EQ(Loudness(), (std::vector{1.f, 0.5f, 0.5f})) << "counted when there was room for it";

    AudioPlaybackManager::StopEvent("Click");
    EXPECT_FALSE(Plays("Click"));
}

TEST_F(AudioPlaybackTest, TheOnlyVoiceOfAGroupIsNotCutOff) {
    AudioPlaybackManager::PlayGenericEvent("Horn");
    auto first = SoundGroup::PlayingVoices();
    client.Step();
    AudioPlaybackManager::PlayGenericEvent("Horn");
    // Horn sets no number of voices and has one. The same voice before and after shows that the
    // second play was ignored rather than started anew.
    EXPECT_EQ(SoundGroup::PlayingVoices(), first);
}

TEST_F(AudioPlaybackTest, FadesOutInItsOwnTime) {
    // Horn brings its fadeOutTime of 1.2, while Click has none and gets the usual 0.5 seconds.
    for (auto [name, seconds] : {std::pair("Horn", 1.2), std::pair("Click", 0.5)}) {
        AudioPlaybackManager::PlayGenericEvent(name);
        AudioPlaybackManager::FadeOutEvent(name);
        client.Run(seconds - 0.05);
        EXPECT_TRUE(Plays(name));
        // This goes from 0.05 seconds before the end of the fade to 0.05 seconds after it.
        client.Run(0.1);
        EXPECT_FALSE(Plays(name));
        EXPECT_EQ(VolumeOf(name), 1) << "for the next time";
    }
}

TEST_F(AudioPlaybackTest, FadesInFromSilence) {
    AudioPlaybackManager::FadeInEvent("Click", 2);
    AudioPlaybackManager::FadeInEvent("Horn");
    client.Run(0.4);
    // After 0.4 seconds a fade of 2 seconds has come to 0.4 / 2 = 0.2, and Horn's own 0.8 seconds
    // to 0.4 / 0.8 = 0.5.
    EXPECT_NEAR(VolumeOf("Click"), 0.2f, 0.02f);
    EXPECT_NEAR(VolumeOf("Horn"), 0.5f, 0.03f) << "in its own time";

    // Its own fade is enough.
    AudioPlaybackManager::FadeInEvent("Swell");
    EXPECT_EQ(VolumeOf("Swell"), 1);
    // Stopped first, so that the next call meets a group that is not playing.
    AudioPlaybackManager::StopEvent("Swell");
    AudioPlaybackManager::FadeInEvent("Swell", 2);
    EXPECT_TRUE(client.HasLogged("Will not fade Swell with time."));
    // A group with its own fades refuses a given time: it logs the message and its volume stays at
    // 0.
    EXPECT_EQ(VolumeOf("Swell"), 0);
}

TEST_F(AudioPlaybackTest, UnknownSoundsAreSilent) {
    for (std::string name : {"", "Unknown"}) {
        AudioPlaybackManager::PlayGenericEvent(name);
        AudioPlaybackManager::StopEvent(name);
        AudioPlaybackManager::FadeInEvent(name);
        AudioPlaybackManager::FadeOutEvent(name);
    }
    EXPECT_TRUE(SoundGroup::PlayingVoices().empty());
}

}  // namespace
