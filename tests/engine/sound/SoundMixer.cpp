/*
 * Renders what the mixer plays into memory, through the loopback device of OpenAL Soft, and
 * measures how loud it is. Ear owns a device and a mixer and goes on in time from one call of Hear
 * to the next, so the lengths of the calls in a test add up. A test describes the sounds it wants
 * as a list, and the mixer starts, changes or ends its own to match it.
 */
#include "engine/sound/SoundMixer.h"

#include <cmath>

#include <AL/alc.h>
#include <AL/alext.h>
#include <gtest/gtest.h>

#include "engine/sound/SoundFile.h"
#include "tests/support/engine/TestSound.h"

namespace {

// Hears what a device would play.
class Ear {
public:
    Ear() : _device(Open()), _mixer(_device, Attributes) {}

    struct Loudness {
        float Left = 0, Right = 0, Peak = 0;
    };
    // Works in pieces of 1/50 second, so 0.4 seconds are 20 pieces of 882 frames. Left and Right
    // are root mean squares over all of them; Peak looks at the left channel only.
    Loudness Hear(const std::vector<HeardSound>& sounds, double seconds) {
        constexpr int Piece = Rate / 50;
        double left = 0, right = 0;
        float peak = 0;
        int pieces = static_cast<int>(std::lround(seconds * 50));
        for (int i = 0; i < pieces; i++) {
            // The device only moves on as far as it is asked to render, so the mixer gets its turn
            // before each piece.
            _mixer.Follow(sounds);
            _mixer.Feed();
            float samples[2 * Piece];
            Function<LPALCRENDERSAMPLESSOFT>("alcRenderSamplesSOFT")(_device, samples, Piece);
            for (int frame = 0; frame < Piece; frame++) {
                left += std::pow(samples[2 * frame], 2);
                right += std::pow(samples[2 * frame + 1], 2);
                peak = std::max(peak, std::abs(samples[2 * frame]));
            }
        }
        auto mean = [&](double sum) { return static_cast<float>(std::sqrt(sum / (pieces * Piece))); };
        return {mean(left), mean(right), peak};
    }

private:
    static constexpr int Rate = 44100;
    static constexpr int Attributes[] = {
        ALC_FREQUENCY, Rate, ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, 0};

    template <class T>
    static T Function(const char* name) {
        // These functions belong to an extension and are looked up by name; no device exists yet
        // when the first is needed, hence the null.
        return reinterpret_cast<T>(alcGetProcAddress(nullptr, name));
    }
    static ALCdevice* Open() { return Function<LPALCLOOPBACKOPENDEVICESOFT>("alcLoopbackOpenDeviceSOFT")(nullptr); }

    ALCdevice* _device;
    SoundMixer _mixer;
};

TEST(SoundMixer, PlaysAsLoudAndAsLongAsAskedFor) {
    Ear ear;
    HeardSound tone{.Id = 1, .Supply = SoundFile::Decode(ToneFile(1))};
    auto full = ear.Hear({tone}, 0.4);
    EXPECT_GT(full.Left, 0.1f);
    EXPECT_NEAR(full.Left, full.Right, 0.01f);

    tone.Volume = 0.5f;
    // Not measured, to give the new volume time to settle.
    ear.Hear({tone}, 0.1);
    EXPECT_NEAR(ear.Hear({tone}, 0.2).Left, full.Left / 2, 0.01f);
    tone.Pan = 0.6f;
    ear.Hear({tone}, 0.1);
    auto panned = ear.Hear({tone}, 0.1);
    EXPECT_GT(panned.Right, 1.5f * panned.Left);
    ear.Hear({tone}, 0.2);
    // The calls before add up to 1.1 seconds, more than the tone has.
    EXPECT_LT(ear.Hear({tone}, 0.3).Left, 0.001f) << "after its second";

    // A new Id makes it a new sound, though it shares its samples with the tone.
    HeardSound loop{.Id = 2, .Supply = tone.Supply, .Loops = true};
    ear.Hear({loop}, 1.5);
    EXPECT_NEAR(ear.Hear({loop}, 1).Left, full.Left, 0.02f);
    // A loop ends when it is no longer in the list.
    ear.Hear({}, 0.1);
    EXPECT_LT(ear.Hear({}, 0.1).Left, 0.001f);
}

TEST(SoundMixer, OneChannelIsAsLoudAsTwo) {
    auto one = SoundFile::Decode(ToneFile(1));
    // One second at 8000 samples, each then doubled for left and right.
    std::vector<int16_t> samples(8000), both;
    one->Open()->Read(samples);
    for (int16_t sample : samples)
        both.insert(both.end(), {sample, sample});
    auto two = std::make_shared<SoundFile>(SoundFormat{8000, 2}, both);
    EXPECT_NEAR(Ear().Hear({{.Id = 1, .Supply = two}}, 0.8).Left, Ear().Hear({{.Id = 1, .Supply = one}}, 0.8).Left,
                0.02f);
}

TEST(SoundMixer, ManySoundsAtOnceNeverExceedTheRoom) {
    Ear ear;
    std::vector<HeardSound> sounds;
    for (int pitch : {300, 440, 523, 659, 880}) {
        // The first tone lasts 4 seconds and is heard for 3.4 in all, so it still sounds at the
        // last check.
        sounds.push_back({.Id = sounds.size() + 1, .Supply = SoundFile::Decode(ToneFile(4, pitch))});
        EXPECT_LT(ear.Hear(sounds, 0.2).Peak, 0.89f) << sounds.size() << " sounds";
    }
    float together = ear.Hear(sounds, 0.2).Left;
    sounds.resize(1);
    ear.Hear(sounds, 2);
    // Five tones are turned down to stay below the limit. Two seconds after four of them have
    // gone, the one left must be louder than all were together.
    EXPECT_GT(ear.Hear(sounds, 0.2).Left, together) << "one alone comes back";
}

TEST(SoundMixer, ReadsLongSoundsWhileTheyPlay) {
    auto file = SoundFile::Decode(ToneFile(12));
    // A sound of 12 seconds isn't decoded in advance, unlike the short ones.
    ASSERT_FALSE(file->IsDecoded());
    Ear ear;
    // 1.5 seconds are left from here: the first 1.4 are heard, and after 1.6 there is silence.
    HeardSound music{.Id = 1, .Supply = file, .Position = 10.5};
    EXPECT_GT(ear.Hear({music}, 1.4).Left, 0.1f);
    ear.Hear({music}, 0.2);
    EXPECT_LT(ear.Hear({music}, 0.2).Left, 0.001f);
}

}  // namespace
