/*
 * Plays small YAML timelines through a Director and checks what a card and a spoken story look
 * like after chosen steps of time. The built-in AnimationTrack moves the card, while a track and
 * mixer defined here write words into a shared string, so the order of starting, speaking and
 * stopping can be read as text. The fixture writes the timeline, loads it, sets it on the director
 * and then makes the card the track names. Each test plays, steps the client by seconds and
 * compares.
 */
#include "engine/motion/Director.h"

#include <gtest/gtest.h>

#include "engine/content/AssetCache.h"
#include "engine/motion/AnimationTrack.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

namespace {

// Shared by all mixers and tests of these tracks, so the fixture has to clear it before each test.
// An opening bracket marks a mixer's start, a closing one its stop.
std::string story;

class Line : public TimelineClip {
    DESCRIBED(Line, TimelineClip)

public:
    std::string Text;
};
DESCRIBE(Line, Text);

// A kind of track as higher floors add them: it says each line once a playing.
class SpeechTrack : public TrackOf<Line> {
    DESCRIBED(SpeechTrack, TimelineTrack)

public:
    std::unique_ptr<TrackMixer> CreateTrackMixer(Director& director) const override;
};
DESCRIBE(SpeechTrack) {
    FIELD_AS("clips", _clips);
}

// Keeps a reference to its track, which must therefore outlive it. The speaker may be empty, as
// for a track that names no object, so a "farewell" needs a track with a bound one.
class SpeechMixer : public TrackMixer {
public:
    SpeechMixer(const SpeechTrack& track, Ref<SceneObject> speaker) : _track(track), _speaker(speaker) {}

    void GraphStart() override {
        story += "( ";
        // Sizes the flags to the clips and forgets the last playing, so that each line is said
        // again when the timeline is played anew. ProcessFrame indexes them and so relies on this
        // having run first.
        _hasSaid.assign(_track.ClipCount(), false);
    }
    void GraphStop() override { story += ") "; }
    void ProcessFrame(const std::vector<float>& weights) override {
        for (size_t i = 0; i < weights.size(); i++) {
            if (weights[i] <= 0 || _hasSaid[i])
                continue;
            _hasSaid[i] = true;
            story += _track.Clips()[i]->Text + " ";
            // Switching the speaker off may stop the director, and with it this mixer, in the
            // middle of the loop. The loop then still reads _track and _hasSaid, so the mixer has
            // to exist until ProcessFrame returns.
            if (_track.Clips()[i]->Text == "farewell")
                _speaker->SetActive(false);
        }
    }

private:
    const SpeechTrack& _track;
    Ref<SceneObject> _speaker;
    std::vector<char> _hasSaid;
};

std::unique_ptr<TrackMixer> SpeechTrack::CreateTrackMixer(Director& director) const {
    return std::make_unique<SpeechMixer>(*this, director.BindingOf(*this));
}

class DirectorTest : public testing::Test {
protected:
    DirectorTest() {
        story.clear();
        // The animation covers 0 to 1 and 1.5 to 2 seconds, with a gap between, and the speech
        // ends at 2 as well. The timeline is therefore two seconds long.
        content.Write("timelines/Arrival.yaml", R"(
tracks:
  - class: AnimationTrack
    name: Move
    object: Card
    clips:
      - {curves: [{field: position.x, keys: [[0, 0], [1, 10]]}]}
      - {start: 1.5, curves: [{field: position.x, keys: [[0, 10], [0.5, 0]]}, {field: scale, keys: [[0, [1, 1, 1]], [0.5, [2, 2, 2]]]}]}
  - class: SpeechTrack
    clips: [{start: 0, length: 0.5, Text: here}, {start: 1, length: 0.25, Text: stay}, {start: 1.75, length: 0.25, Text: gone}]
)");
        director = client.Add<Director>("stage");
        director->SetTimeline(AssetCache::Load<Timeline>("Arrival"));
        // Made after the timeline is set, yet the track finds it: the name is looked up under the
        // director's object later than SetTimeline.
        card = SceneObject::Make("Card", &director->Object());
    }

    // The first frame shows the start.
    void Play() {
        director->Play();
        client.Step();
    }
    float X() const { return card->Transform().LocalPosition().x; }

    TestContent content;
    TestClient client;
    Ref<Director> director;
    Ref<SceneObject> card;
};

TEST_F(DirectorTest, PlaysToItsEndAndStops) {
    Play();
    client.Step(0.25);
    EXPECT_FLOAT_EQ(X(), 2.5);
    // What moves later waits where it will be taken up.
    EXPECT_EQ(card->Transform().LocalScale(), Vector3::One);
    // Now at 1.1, in the gap between the clips, where the card keeps the last value of the first
    // one.
    client.Step(0.85);
    EXPECT_FLOAT_EQ(X(), 10);
    EXPECT_TRUE(director->IsPlaying());
    // At 1.75 the second clip is 0.25 into its half second, halfway from 10 to 0.
    client.Step(0.65);
    EXPECT_FLOAT_EQ(director->Time(), 1.75);
    EXPECT_FLOAT_EQ(X(), 5);
    // Goes to 2.25, past the end. The last keys must still be applied before the director stops
    // and sets its time back to 0.
    client.Step(0.5);
    EXPECT_FALSE(director->IsPlaying());
    EXPECT_EQ(director->Time(), 0);
    EXPECT_FLOAT_EQ(X(), 0);
    EXPECT_FLOAT_EQ(card->Transform().LocalScale().x, 2);
    EXPECT_EQ(story, "( here stay gone ) ");
    client.Step(1);
    Play();
    EXPECT_EQ(story, "( here stay gone ) ( here ");
}

// No number of these times is exact, and after the end no other frame would make up for it.
TEST_F(DirectorTest, ASwitchAtTheEndIsNotMissed) {
    // The switch lies at 0.3 + 0.1, the very end of the clip. At 0.38 the card is still on, and
    // the next step lands at 0.48, beyond it.
    content.Write("timelines/Exit.yaml", R"(
tracks: [{class: AnimationTrack, object: Card, clips: [{start: 0.3, curves: [{field: active, keys: [[0, true], [0.1, false]]}]}]}]
)");
    director->SetTimeline(AssetCache::Load<Timeline>("Exit"));
    Play();
    client.Step(0.38);
    EXPECT_TRUE(card->IsActiveSelf());
    client.Step(0.1);
    EXPECT_FALSE(card->IsActiveSelf() || director->IsPlaying());
}

// As the burst of cards from a pack: it is held at one second, and goes on when the player is done.
TEST_F(DirectorTest, IsHeldAtATimeAndGoesOn) {
    Play();
    client.Step(0.8);
    director->SetTime(0.5);
    // A step of no length still shows the time that was set, so X is 5 and not the 8 of before.
    client.Step(0);
    EXPECT_FLOAT_EQ(X(), 5);
    director->Pause();
    client.Step(1);
    EXPECT_TRUE(!director->IsPlaying() && director->Time() == 0.5f);
    // While paused, time stands still but a newly set time is shown by the next step: 0.25 gives
    // 2.5, and the whole second passed has no effect.
    director->SetTime(0.25);
    client.Step(1);
    EXPECT_FLOAT_EQ(X(), 2.5);
    director->Resume();
    client.Step(0.25);
    EXPECT_FLOAT_EQ(X(), 5);
    // Stopping resets the time but leaves the card where it was, at 5, instead of moving it back
    // to the start.
    director->Stop();
    client.Step(0.25);
    EXPECT_FLOAT_EQ(X(), 5);
    EXPECT_EQ(director->Time(), 0);
}

TEST_F(DirectorTest, RewindsWithoutStartingAnything) {
    Play();
    client.Step(2.5);
    story.clear();
    card->Transform().SetLocalPosition({3, 0, 0});
    director->SetTime(0);
    // Evaluate shows time 0 on a director that has already ended. The card and its scale return to
    // their first keys, while the speech mixers are neither started nor heard.
    director->Evaluate();
    director->Stop();
    EXPECT_EQ(X(), 0);
    EXPECT_EQ(card->Transform().LocalScale(), Vector3::One);
    EXPECT_EQ(story, "");
}

TEST_F(DirectorTest, TracksTellWhatTheyMoveAndUntilWhen) {
    auto timeline = director->Timeline();
    auto moves = timeline->TracksOf<AnimationTrack>();
    ASSERT_EQ(moves.size(), 1u);
    EXPECT_EQ(director->BindingOf(*moves[0]), card);
    EXPECT_FLOAT_EQ(moves[0]->End(), 2);
    auto speech = timeline->TracksOf<SpeechTrack>().at(0);
    EXPECT_FALSE(director->BindingOf(*speech));
    EXPECT_EQ(speech->Clips().at(1)->Text, "stay");
}

TEST_F(DirectorTest, ATrackMayMoveAnotherObject) {
    auto other = SceneObject::Make("other");
    // An explicit binding goes before the object named in the timeline, so the card stays at 0.
    director->Bind(*director->Timeline()->TracksOf<AnimationTrack>().at(0), other);
    Play();
    client.Step(0.5);
    EXPECT_FLOAT_EQ(other->Transform().LocalPosition().x, 5);
    EXPECT_EQ(X(), 0);
}

TEST_F(DirectorTest, PlaysWhatCouldBeRead) {
    content.Write("timelines/Torn.yaml", R"(
tracks:
  - {class: SmellTrack, clips: [{}]}
  - {class: SpeechTrack, clips: [loud, {Text: here}]}
)");
    director->SetTimeline(AssetCache::Load<Timeline>("Torn"));
    // One error is for the unknown track class and one for the clip that is plain text. The other
    // clip of the same track is kept and spoken.
    EXPECT_EQ(client.TakeErrors().size(), 2u);
    Play();
    EXPECT_EQ(story, "( here ");
}

TEST_F(DirectorTest, EndsWithItsObject) {
    Play();
    client.Step(0.5);
    // Stops at once, without another step, and closes the story. An inactive object also makes the
    // later Play do nothing.
    director->Object().SetActive(false);
    EXPECT_FALSE(director->IsPlaying());
    EXPECT_EQ(story, "( here ) ");
    director->Play();
    EXPECT_FALSE(director->IsPlaying());
}

// That track still ends its frame; the next one is not asked any more.
TEST_F(DirectorTest, ATrackMaySwitchOffTheObjectThatPlaysIt) {
    content.Write("timelines/Leave.yaml", R"(
tracks:
  - {class: SpeechTrack, object: ., clips: [{Text: farewell}, {Text: echo}]}
  - {class: SpeechTrack, clips: [{Text: never}]}
)");
    director->SetTimeline(AssetCache::Load<Timeline>("Leave"));
    Play();
    // Both mixers start, and the farewell stops both before "echo" is said by the loop that is
    // still running. The second track has started but gets no frame, so its line is absent.
    EXPECT_EQ(story, "( ( farewell ) ) echo ");
    EXPECT_FALSE(director->IsPlaying());
}

}  // namespace
