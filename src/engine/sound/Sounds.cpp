#include "engine/sound/Sounds.h"

#include "base/ClassWide.h"
#include "engine/Engine.h"
#include "engine/FrameSystem.h"
#include "engine/sound/Music.h"
#include "engine/sound/SoundGroup.h"
#include "engine/sound/SoundOutput.h"

namespace {

ClassWide<Sounds::Level> master, music;

const FrameSystem opensOutput(FrameStep::Start, [] {
    if (!Engine::Options().IsHeadless)
        SoundOutput::Start();
});

const FrameSystem advancesSounds(FrameStep::AudioNotices, [] {
    SoundGroup::AdvanceAll();
    Music::Advance();
    // Who plays something later in this frame has not told its volume yet.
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

bool Sounds::AreReady() {
    return !Engine::HasEnded();
}
