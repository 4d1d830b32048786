/*
 * Covers the components that turn other happenings into sound: events in animation clips, animator
 * states that are entered, a slider that is pressed, and music objects placed in a scene. Most
 * tests count the active voices of a group to learn how often it was triggered, which works only
 * while the earlier tones still sound. The music tests copy the same kind of object that a scene
 * would hold and look at which source plays.
 */
#include "audio/AnimatorStateAudioTriggers.h"
#include "audio/BackgroundMusic.h"
#include "audio/KeyframeTriggerFuncs.h"
#include "audio/SliderAudioTrigger.h"
#include "engine/Lifecycle.h"
#include "engine/motion/Animator.h"
#include "engine/sound/Music.h"
#include "engine/sound/SoundSource.h"
#include "engine/ui/Graphic.h"
#include "tests/support/audio/TestSounds.h"

namespace {

class AudioTriggersTest : public TestSounds {
protected:
    AudioTriggersTest() {
        // With four voices a repeated sound gets a voice of its own, so ActiveVoices counts the
        // triggers up to four.
        for (std::string name : {"MouseClickBtn", "Coin"})
            SoundGroup::Add({.Name = name, .Clips = {AssetCache::Load<SoundClip>("Tone")}, .Voices = 4});
    }
};

TEST_F(AudioTriggersTest, AnimationsPlaySoundsAndPassOnNumbers) {
    // Each event names a method and gives its argument. The times lie 0.2 seconds apart, so a test
    // can stop between two of them.
    content.Write("animators/Coin.yaml", R"(
layers: [{name: Base, states: {Fall: {clip: Fall}}}]
clips:
  Fall:
    length: 1
    events:
      - {time: 0.2, call: PlayAudioEvent, value: Coin}
      - {time: 0.4, call: PlayAudioFxEvent, value: Coin}
      - {time: 0.6, call: PlayCameraShake, value: Heavy}
      - {time: 0.8, call: ReceiveIntValue, value: 7}
)");
    auto animator = client.Add<Animator>();
    auto triggers = animator->Object().AddComponent<KeyframeTriggerFuncs>();
    int received = 0;
    triggers->OnReceiveIntValue.Add([&](int value) { received = value; });
    animator->SetController(AssetCache::Load<AnimatorController>("Coin"));
    // Only the event at 0.2 has passed by now.
    client.Run(0.3);
    EXPECT_EQ(SoundGroup::Find("Coin")->ActiveVoices(), 1);
    // At 0.9 seconds the other three have passed too: Coin is heard a second time and the number
    // has been handed on. The clip's length of 1 is not reached, so nothing can repeat.
    client.Run(0.6);
    EXPECT_EQ(SoundGroup::Find("Coin")->ActiveVoices(), 2);
    EXPECT_EQ(received, 7);
}

TEST_F(AudioTriggersTest, AStateIsHeardEachTimeThatAnAnimatorComesIntoIt) {
    content.Write("animators/Door.yaml", R"(
layers: [{name: Base Layer, states: {Closed: {}, Open: {}}}]
)");
    // The first entry shows that the folders and the ending of the path are dropped to get the
    // group name Coin. The second names a layer that the animator lacks, and the third has no
    // sound although Closed is entered on each visit.
    content.Write("templates/Door.yaml", R"(
Door:
  components:
    Animator: {controller: Door}
    AnimatorStateAudioTriggers:
      _audioEvents:
        - {StateName: Open, AudioAsset: {_assetPath: Common000/Audio/FxSfx/Prefabs/Coin.prefab}}
        - {StateName: Open, LayerName: Light, AudioAsset: {_assetPath: MouseClickBtn.prefab}}
        - {StateName: Closed}
)");
    auto door = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Door"))->GetComponent<Animator>();
    for (int visits = 1; visits <= 2; visits++) {
        door->Play("Open");
        client.Run(0.2);
        EXPECT_EQ(SoundGroup::Find("Coin")->ActiveVoices(), visits);
        // The door has to leave Open, since a sound belongs to entering a state and not to being
        // in it.
        door->Play("Closed");
        client.Run(0.2);
    }
    EXPECT_FALSE(Plays("MouseClickBtn")) << "of a layer that the door does not have";
}

TEST_F(AudioTriggersTest, ASliderClicksWhenItIsTakenAndLetGo) {
    auto slider = client.Add<SliderAudioTrigger>("Slider", client.Canvas());
    // Gives the slider an area on the canvas that the mouse can hit.
    slider->Object().AddComponent<Graphic>()->Rectangle().Fill();
    client.PressMouse(slider);
    EXPECT_EQ(SoundGroup::Find("MouseClickBtn")->ActiveVoices(), 1);
    client.ReleaseMouse(slider);
    EXPECT_EQ(SoundGroup::Find("MouseClickBtn")->ActiveVoices(), 2);
}

TEST_F(AudioTriggersTest, BackgroundMusicPlaysOnceInTheLifeOfTheClient) {
    content.Write("templates/Music.yaml", "Music: {components: {SoundSource: {clip: Tone}, BackgroundMusic: {}}}");
    auto music = AssetCache::Load<ObjectTemplate>("Music");
    auto first = SceneObject::Copy(music)->GetComponent<SoundSource>();
    // The copies stay silent although the first has not yet run a frame, so the claim to play is
    // made during the copying.
    for (int visit = 2; visit <= 4; visit++)
        EXPECT_FALSE(SceneObject::Copy(music)->GetComponent<SoundSource>()->IsPlaying());
    client.Run(0.1);
    EXPECT_TRUE(first->IsPlaying());
    // Four copies were made. Of the three silent ones the two older must be gone, or they would
    // pile up with every visit to the scene.
    EXPECT_EQ(Lifecycle::KeptRoots().size(), 2) << "the first one and the newest silent one";
}

TEST_F(AudioTriggersTest, BackgroundMusicGivesWayToThatOfTheGame) {
    content.Write("templates/Title.yaml", R"(
Title: {components: {SoundSource: {clip: Tone, loop: true, music: true}, BackgroundMusic: {}}}
)");
    content.Write("templates/Menu.yaml", "Menu: {components: {Playlist: {name: Menu, clips: [Tone]}}}");
    // The playlist has to exist before ChangePlaylist can name it.
    SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Menu"));
    auto title = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Title"))->GetComponent<SoundSource>();
    client.Run(0.8);
    Music::ChangePlaylist("Menu");
    Music::Play("Tone");
    // The title has played Tone for 0.8 seconds, and the playlist takes it up at that position
    // instead of at 0.
    EXPECT_NEAR(PlayingSound::All().back().Position, 0.8, 0.05) << "the same piece goes on";
    client.Run(1.6);
    // The title's source loops, so it would not have ended by itself.
    EXPECT_FALSE(title->IsPlaying());
}

}  // namespace
