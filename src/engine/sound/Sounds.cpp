#include "engine/sound/Sounds.h"

#include <algorithm>
#include <cmath>

#include "base/ClassWide.h"
#include "engine/Engine.h"
#include "engine/FrameSystem.h"
#include "engine/sound/Music.h"
#include "engine/sound/SoundGroup.h"
#include "engine/sound/SoundOutput.h"

namespace {

ClassWide<Sounds::Level> master, music;

float GainOf(float volume) {
    constexpr float Usual = 0.5f, HalfAsLoud = 5 / 3.f;
    volume = std::clamp(volume, 0.f, 1.f);
    return std::sqrt(std::max(volume, Usual)) * std::pow(std::min(volume / Usual, 1.f), HalfAsLoud);
}

const FrameSystem opensOutput(FrameStep::Start, [] {
    if (!Engine::Options().IsHeadless)
        SoundOutput::Start();
});

const FrameSystem advancesSounds(FrameStep::AudioNotices, [] {
    SoundGroup::AdvanceAll();
    Music::Advance();
    // A sound that starts later in this frame waits for the next one, because nobody has set its volume yet.
    SoundOutput::PlayFrame();
});

const FrameSystem closesOutput(FrameStep::End, &SoundOutput::End);

}  // namespace

Sounds::Level& Sounds::Master() {
    return *master;
}

Sounds::Level& Sounds::Music() {
    return *music;
}

float Sounds::MasterGain() {
    return master->IsMuted ? 0 : GainOf(master->Volume);
}

float Sounds::MusicGain() {
    if (music->IsMuted || music->Volume <= 0)
        return 0;
    // The volume of music includes that of all sounds. It is taken apart here, so that turning everything down doesn't
    // change how loud music is beside the rest.
    float all = std::max(master->Volume, music->Volume);
    return GainOf(all) * GainOf(music->Volume / all);
}

bool Sounds::AreReady() {
    return !Engine::HasEnded();
}
