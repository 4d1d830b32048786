#include "engine/sound/Sounds.h"

#include "base/ClassWide.h"
#include "engine/Engine.h"
#include "engine/FrameSystem.h"
#include "engine/sound/Music.h"
#include "engine/sound/SoundGroup.h"
#include "engine/sound/SoundOutput.h"

namespace {

struct Volumes {
    float Master = 1;
    float Music = 1;
    bool IsMuted = false;
    bool IsMusicMuted = false;
};
ClassWide<Volumes> volumes;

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

bool Sounds::AreReady() {
    return !Engine::HasEnded();
}

float Sounds::MasterVolume() {
    return volumes->Master;
}
void Sounds::SetMasterVolume(float volume) {
    volumes->Master = volume;
}
bool Sounds::IsMuted() {
    return volumes->IsMuted;
}
void Sounds::SetMuted(bool muted) {
    volumes->IsMuted = muted;
}
float Sounds::MusicVolume() {
    return volumes->Music;
}
void Sounds::SetMusicVolume(float volume) {
    volumes->Music = volume;
}
bool Sounds::IsMusicMuted() {
    return volumes->IsMusicMuted;
}
void Sounds::SetMusicMuted(bool muted) {
    volumes->IsMusicMuted = muted;
}
float Sounds::MasterFactor() {
    return volumes->IsMuted ? 0 : volumes->Master;
}
float Sounds::MusicFactor() {
    return volumes->IsMusicMuted ? 0 : volumes->Music;
}
