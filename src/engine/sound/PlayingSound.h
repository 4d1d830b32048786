#pragma once

#include <limits>
#include <vector>

#include "engine/sound/SoundSupply.h"

enum class SoundKind : uint8_t { Effect, Music, Speech };

// What the output needs to know of a sound in one frame.
struct HeardSound {
    uint64_t Id = 0;
    SoundKind Kind = SoundKind::Effect;
    std::shared_ptr<const SoundSupply> Supply;
    float Volume = 1;
    // -1 = left, 1 = right; for sounds of one channel.
    float Pan = 0;
    bool Loops = false;
    // In seconds since its start.
    double Position = 0;
};

// One sound on its way, heard or silent: it takes its time also without a device. It stops with its end of life.
class PlayingSound {
public:
    // Without a length it goes on until somebody stops it.
    explicit PlayingSound(std::shared_ptr<const SoundSupply> supply,
                          double seconds = std::numeric_limits<double>::infinity(), SoundKind kind = SoundKind::Effect);
    PlayingSound(const PlayingSound&) = delete;
    ~PlayingSound();

    // The product of all volumes that apply.
    void SetVolume(float volume) { _heard.Volume = volume; }
    void SetPan(float pan) { _heard.Pan = pan; }
    void SetLoops(bool loops) { _heard.Loops = loops; }

    double Position() const;
    void MoveTo(double position);
    double SecondsLeft() const;
    bool IsOver() const { return SecondsLeft() <= 0; }

    static std::vector<HeardSound> All();
    static bool IsAnyOf(SoundKind kind);

private:
    HeardSound _heard;
    double _seconds;
    double _startedAt;
};
