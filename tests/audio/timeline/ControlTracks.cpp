/*
 * Runs timeline tracks that play sounds, show an object, start rune waves and shake the camera.
 * Each test writes a timeline of one track, starts it at time 0 and then moves on in frames of
 * chosen length, so that the start of a clip falls within a frame or is jumped over. The board
 * that rune waves need is represented by a static function, which a test replaces and the
 * destructor puts back. Camera shakes go through a controller to an animator, whose state shows
 * the result.
 */
#include <gtest/gtest.h>

#include "audio/timeline/CameraShakeController.h"
#include "audio/timeline/RuneWavesControlTrack.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Director.h"
#include "engine/sound/SoundGroup.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"
#include "tests/support/engine/TestSound.h"

namespace {

class ControlTracks : public testing::Test {
protected:
    ControlTracks() {
        director = client.Add<Director>("Effect");
        part = SceneObject::Make("Part", &director->Object());
    }
    // The function is static and would otherwise stay replaced for later tests.
    ~ControlTracks() override { RuneWavesControlTrack::PlayRuneWave = noBoard; }

    // Every timeline gets a file name of its own, as the cache could otherwise hand out the one
    // from an earlier call.
    void Play(const std::string& track) {
        content.Write("timelines/Effect" + std::to_string(++_timelines) + ".yaml",
                      "length: 4\ntracks: [" + track + "]");
        director->SetTimeline(AssetCache::Load<Timeline>("Effect" + std::to_string(_timelines)));
        PlayAgain();
    }
    void PlayAgain() {
        director->Stop();
        director->Play();
        // A frame of no length handles what lies at time 0, so the steps of a test count from
        // exactly there.
        client.Step(0);
    }

    TestContent content;
    TestClient client;
    Ref<Director> director;
    Ref<SceneObject> part;
    // Set before the body of the constructor runs and so before a test can replace the function.
    decltype(RuneWavesControlTrack::PlayRuneWave) noBoard = RuneWavesControlTrack::PlayRuneWave;

private:
    int _timelines = 0;
};

TEST_F(ControlTracks, PlaySoundsOnceAPlaying) {
    // The tone of 20 seconds outlasts the whole test and each group has nine voices, so
    // ActiveVoices counts every play.
    content.Write("sounds/Hit.wav", ToneFile(20));
    for (const char* name : {"card_hit", "prefix_hit"})
        SoundGroup::Add({.Name = name, .Clips = {AssetCache::Load<SoundClip>("Hit")}, .Voices = 9});
    auto heard = [](const char* name) { return SoundGroup::Find(name)->ActiveVoices(); };

    // The unknown sound must not keep the others from playing. The last path repeats its folders
    // and still has to lead to the group prefix_hit.
    Play(R"({class: AudioControlTrack, object: Part, clips: [
        {audioEventName: card_hit}, {audioEventName: unknown},
        {start: 1, audioEventName: Assets/Audio/FxSfx/Prefabs/Audio/FxSfx/Prefabs/prefix_hit}]})");
    client.Step(0.1);
    EXPECT_EQ(heard("card_hit"), 1);
    EXPECT_EQ(heard("prefix_hit"), 0);
    // The time goes from 0.1 to 1.1 and so passes the start at 1.
    client.Step(1);
    EXPECT_EQ(heard("prefix_hit"), 1);
    PlayAgain();
    // A clip is heard once in a playing, and starting again makes it ready anew.
    EXPECT_EQ(heard("card_hit"), 2);
    EXPECT_EQ(heard("prefix_hit"), 1);
    // A long frame jumps over the second clip, but not over what lies before a time that was set.
    client.Step(2);
    // The frame went from 0 to 2, past the start at 1, and the sound is still played.
    EXPECT_EQ(heard("prefix_hit"), 2);
    PlayAgain();
    // Time 1.5 lies behind the start at 1, so that clip counts as passed and stays silent.
    director->SetTime(1.5);
    client.Step(2);
    EXPECT_EQ(heard("prefix_hit"), 2);

    // The groups were added by hand and would still be found by later tests.
    for (const char* name : {"card_hit", "prefix_hit"})
        SoundGroup::Remove(name);
}

TEST_F(ControlTracks, ShowTheirObjectDuringClips) {
    // Each digit is one second. For clips at 0 to 1 and from 2 on, "1011" means shown, hidden in
    // the gap, shown, and still shown after the last clip has ended at 3. With activePostPlayback
    // false the last digit becomes 0.
    struct {
        const char* Clips;
        const char* ShownAtEachSecond;
    } cases[] = {
        // A single clip that stays shows it from the start.
        {"{start: 1}", "1111"},
        {"{start: 1, activePostPlayback: false}", "0100"},
        {"{start: 1}, {start: 3}", "0101"},
        {"{length: 1}, {start: 2}", "1011"},
        {"{length: 1}, {start: 2, activePostPlayback: false}", "1010"},
    };
    for (const auto& row : cases) {
        Play(std::string("{class: ObjectActiveControlTrack, object: Part, clips: [") + row.Clips + "]}");
        std::string shown;
        for (int second = 0; second < 4; second++) {
            // The first half step puts the samples at 0.5, 1.5, 2.5 and 3.5, away from the edges
            // of the clips.
            client.Step(second == 0 ? 0.5 : 1);
            shown += part->IsActive() ? '1' : '0';
        }
        EXPECT_EQ(shown, row.ShownAtEachSecond) << row.Clips;
    }
}

TEST_F(ControlTracks, StartRuneWavesAsSoonAsThereIsABoard) {
    // Static, so that the function below can use it without capturing anything.
    static std::string waves;
    waves.clear();
    part->Transform().SetPosition({3, 4, 0});
    Play(R"({class: RuneWavesControlTrack, object: Part, clips: [
        {length: 0.5}, {start: 1, RuneWavesType: Golden}, {start: 3, length: 0.5}]})");
    // The first clip is over by now and the second has begun, both without a board. Only the
    // second may still get its wave.
    client.Step(1.2);
    RuneWavesControlTrack::PlayRuneWave = [](RuneWavesType type, const Vector3& position) {
        waves += ToString(type) + " " + std::to_string(static_cast<int>(position.x + position.y));
        // True tells the track that the wave has started, so the second of the next two steps must
        // not start another. The number is 3 + 4 = 7, from the position of the part.
        return true;
    };
    client.Step(0.2);
    client.Step(0.2);
    EXPECT_EQ(waves, "Golden 7");
    SceneObject::DestroyNow(part);
    // This reaches 3.1 and so the third clip, but its object is gone and there is no place for a
    // wave.
    client.Step(1.5);
    EXPECT_EQ(waves, "Golden 7");
}

TEST_F(ControlTracks, ShakeTheCamera) {
    // The states bear the names of the CameraShakeType members, so the tests can compare them
    // directly. The triggers are spelled differently in one case: Cam_Shake_MediumHeavy leads to
    // Medium_Heavy.
    content.Write("animators/Camera.yaml", R"(
triggers: [Cam_Shake_Light, Cam_Shake_Medium, Cam_Shake_Heavy, Cam_Shake_MediumHeavy, Cam_Shake_Death]
layers:
  - name: Base
    entry: Rest
    triggers: {Cam_Shake_Light: Light, Cam_Shake_Medium: Medium, Cam_Shake_Heavy: Heavy,
               Cam_Shake_MediumHeavy: Medium_Heavy, Cam_Shake_Death: Death}
    states: {Rest: {}, Light: {}, Medium: {}, Heavy: {}, Medium_Heavy: {}, Death: {}}
)");
    content.Write("templates/Board.yaml", R"(
Board:
  components: {CameraShakeController: {_cameraAnimator: Camera}}
  children: {Camera: {components: {Animator: {controller: Camera}}}}
)");
    // The clip waits for the controller.
    Play("{class: CameraShakeControlTrack, clips: [{cameraShakeType: Medium_Heavy}]}");
    auto board = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Board"));
    auto camera = board->GetComponentInChildren<Animator>();
    client.Step(0.1);
    client.Step(0.1);
    EXPECT_EQ(camera->Current().Name, "Medium_Heavy");

    // Goes through the enum itself, so a member that is added without a trigger and a state makes
    // this fail.
    for (const auto& member : DescribeEnum(CameraShakeType()).Members()) {
        CameraShakeController::Instance()->Play(static_cast<CameraShakeType>(member.Value));
        client.Step();
        EXPECT_EQ(camera->Current().Name, member.Name);
    }
    // An unknown one changes nothing.
    CameraShakeController::Instance()->Play(static_cast<CameraShakeType>(99));
    client.Step();
    // Death is what the last member of the loop has left behind.
    EXPECT_EQ(camera->Current().Name, "Death");
}

}  // namespace
