/*
 * Compares what is seen with what is heard in the authored clips. The fixture gathers the sound
 * recordings by name; BlowIn finds the moment of the blow within a recording, and adding the start
 * of the clip or event gives the moment at which it is heard. Bursts come from animation curves,
 * particle clips and camera shakes, and a burst and a blow belong together when they are close in
 * time. The tests differ in which side must find a partner in the other.
 */
#include <gtest/gtest.h>

#include "audio/timeline/AudioControlTrack.h"
#include "audio/timeline/CameraShakeControlTrack.h"
#include "base/Files.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/motion/AnimatorController.h"
#include "engine/motion/ParticleTrack.h"
#include "engine/motion/Timeline.h"
#include "engine/sound/SoundGroupLoader.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestSound.h"

namespace {

using Moments = std::vector<double>;

// Loads the recordings anew for each test and counts the comparisons made, so that a test can tell
// whether it has checked anything.
class ClipContent : public testing::Test {
protected:
    ClipContent() {
        for (const char* folder :
             {"AppBase/UI/SFX/Prefabs", "Common000/Audio/FxSfx/Prefabs", "Common000/Cards/Audio"}) {
            for (const std::string& path : PathsIn("templates", folder)) {
                const Ref<SceneObject> sounds = SceneObject::Copy(AssetCache::Load<ObjectTemplate>(path));
                // Without the "(Clone)" of a copy.
                for (const auto& loader : sounds->GetComponentsInChildren<SoundGroupLoader>())
                    _recordings[loader->Name().substr(0, loader->Name().find('('))] = loader->Clip();
            }
        }
    }

    // As assets of that kind are named.
    static std::vector<std::string> PathsIn(const std::string& kind, const std::string& folder) {
        // Cuts the root, the slash after it and the extension: templates/a/b.yaml under the
        // content folder becomes a/b, the form that AssetCache takes.
        const std::string root = Files::Join(Files::ContentFolder(), kind);
        std::vector<std::string> paths;
        for (const std::string& file : Files::List(Files::Join(root, folder), "*.yaml"))
            paths.push_back(Files::WithoutExtension(file.substr(root.size() + 1)));
        return paths;
    }

    void AddBlow(const std::string& sound, double start, Moments& heard) {
        // A failed ASSERT leaves just this helper; the test goes on with the next sound. The
        // lookup adds an empty entry for an unknown name, which is what fails here.
        ASSERT_TRUE(_recordings[sound]) << sound;
        // A recording may have no blow and then adds nothing. A clip that starts at 2.0 with a
        // blow 0.3 into it is heard at 2.3.
        if (const auto blow = BlowIn(*_recordings[sound]->File()))
            heard.push_back(start + *blow);
    }

    Moments BlowsIn(const Timeline& timeline) {
        Moments heard;
        for (const auto& track : timeline.TracksOf<AudioControlTrack>()) {
            for (const auto& clip : track->Clips())
                AddBlow(clip->audioEventName, clip->Start, heard);
        }
        return heard;
    }

    static bool IsFeltWith(double moment, const Moments& others) {
        // The limit itself is excluded: a burst at 1.0 fits a blow at 1.1, but not one at 1.2.
        constexpr double MostSecondsApart = 0.105;
        return std::ranges::any_of(others, [=](double other) { return std::abs(other - moment) < MostSecondsApart; });
    }

    // When no blow is heard in the clip itself, code plays the sound.
    void ExpectAreOne(const std::string& what, const Moments& seen, const Moments& heard) {
        if (heard.empty())
            return;
        for (double moment : seen) {
            EXPECT_TRUE(IsFeltWith(moment, heard))
                << what << " bursts at " << moment << " and is heard at " << testing::PrintToString(heard);
            // Counted after the early return, so clips without a blow do not make the final check
            // for more than zero pass.
            _compared++;
        }
    }

    // Stands before the recordings, so it exists when the constructor body loads assets and
    // outlives the assets they hold.
    TestClient client;
    std::map<std::string, Asset<SoundClip>> _recordings;
    int _compared = 0;
};

// When a burst appears in the middle of a clip.
std::optional<double> BurstIn(const AnimationCurve& curve) {
    const bool isBurst = std::ranges::any_of(std::initializer_list<std::string_view>{"Burst", "Sparks", "Impact"},
                                             [&](auto name) { return curve.Path.ends_with(name); });
    if (!isBurst || curve.Field != "active")
        return std::nullopt;
    // Finds the first key after the start that switches the object on. Keys of 0 at 0.0 and 1 at
    // 0.4 give 0.4; an object that is on from time 0 and has no later such key is no burst.
    const auto on = std::ranges::find_if(curve.Keys, [](auto& key) { return key.Time > 0 && key.Value.x > 0; });
    return on == curve.Keys.end() ? std::nullopt : std::optional<double>(on->Time);
}

TEST_F(ClipContent, BurstsOfAnimatorsAreHeardWhenTheyAreSeen) {
    // An empty folder name means the whole animators folder.
    for (const std::string& path : PathsIn("animators", "")) {
        for (const auto& clip : AssetCache::Load<AnimatorController>(path)->Clips()) {
            Moments seen, heard;
            for (const AnimationCurve& curve : clip->Curves) {
                if (const auto burst = BurstIn(curve))
                    seen.push_back(*burst);
            }
            for (const AnimationEvent& event : clip->Events) {
                // Sounds are looked up only when a burst was found, so clips without one may name
                // sounds that the fixture has not gathered.
                if (!seen.empty() && event.Call.starts_with("PlayAudio"))
                    AddBlow(event.Text, event.Time, heard);
            }
            ExpectAreOne(path + " " + clip->Name, seen, heard);
        }
    }
    EXPECT_GT(_compared, 0);
}

template <class Track>
void AddStarts(const Timeline& timeline, Moments& starts) {
    // The track type selects what is collected, and moments are appended, so several kinds can
    // share one list.
    for (const auto& track : timeline.TracksOf<Track>()) {
        for (const auto& clip : track->Clips())
            starts.push_back(clip->Start);
    }
}

TEST_F(ClipContent, BurstsOfTheStoreAreHeardWhenTheyAreSeen) {
    for (const std::string& path : PathsIn("timelines", "store")) {
        const auto timeline = AssetCache::Load<Timeline>(path);
        Moments seen;
        AddStarts<ParticleTrack>(*timeline, seen);
        ExpectAreOne(path, seen, BlowsIn(*timeline));
    }
    EXPECT_GT(_compared, 0);
}

// Here much is seen without a blow, but no blow is heard alone, and no shake is silent.
TEST_F(ClipContent, BlowsOfAMatchAreHeardWhenTheyAreSeen) {
    for (const std::string& path : PathsIn("timelines", "effects")) {
        const auto timeline = AssetCache::Load<Timeline>(path);
        // The two directions are not alike. A blow needs a shake or a particle near it, unless the
        // timeline shows neither; a shake needs a blow in any case, and fails when nothing is
        // heard.
        const Moments heard = BlowsIn(*timeline);
        Moments shaken;
        AddStarts<CameraShakeControlTrack>(*timeline, shaken);
        Moments seen = shaken;
        AddStarts<ParticleTrack>(*timeline, seen);
        for (double moment : heard)
            EXPECT_TRUE(seen.empty() || IsFeltWith(moment, seen)) << path << " is heard at " << moment;
        for (double moment : shaken)
            EXPECT_TRUE(IsFeltWith(moment, heard)) << path << " shakes at " << moment;
    }
}

TEST_F(ClipContent, ACardLandsAndFallsOnce) {
    for (const auto& [name, recording] : _recordings) {
        // They play at the same moment, so that one recording would be heard twice.
        std::vector<std::string> effects;
        if (name.ends_with("_play"))
            effects = {"card_played", "card_summoned", "card_equipped"};
        else if (name.ends_with("_death"))
            effects = {"card_destroyed"};
        // Compares the recordings, not the names: two names that lead to the same recording are
        // the mistake looked for. A missing effect name throws in at().
        for (const std::string& effect : effects)
            EXPECT_TRUE(recording != _recordings.at(effect)) << name << " sounds like " << effect;
    }
    // They begin while the card is still in the air.
    for (const char* name : {"folk_play", "giant_play"})
        EXPECT_FALSE(BlowIn(*_recordings.at(name)->File())) << name;
}

}  // namespace
