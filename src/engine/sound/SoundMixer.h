#pragma once

#include <map>
#include <memory>
#include <vector>

#include <AL/alc.h>

#include "engine/sound/PlayingSound.h"

// Mixes sounds for one device. Belongs to the thread that made it.
class SoundMixer {
public:
    // Takes over the device; throws std::runtime_error when it cannot be used. Attributes are those of OpenAL.
    explicit SoundMixer(ALCdevice* device, const int* attributes = nullptr);
    SoundMixer(const SoundMixer&) = delete;
    ~SoundMixer();

    // What is new begins, what is missing stops.
    void Follow(const std::vector<HeardSound>& sounds);
    // Keeps some tenths of a second ready, and turns all down where they would be too loud together.
    void Feed();
    bool IsConnected() const;

private:
    class Voice;

    void Limit();

    ALCdevice* _device;
    ALCcontext* _context;
    std::map<uint64_t, std::unique_ptr<Voice>> _voices;
    float _limit = 1;
    std::vector<float> _ahead;
};
