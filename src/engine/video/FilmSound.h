#pragma once

#include <deque>
#include <mutex>
#include <vector>

#include "engine/sound/SoundSupply.h"

// The sound of a film around the moment that is seen: one thread decodes it, another one plays it. What is not there in
// time stays silent, so that sound and pictures never drift apart.
class FilmSound final : public SoundSupply {
public:
    explicit FilmSound(SoundFormat format) : _format(format) {}

    void Add(double start, const std::vector<int16_t>& samples);
    void Clear();
    // From here on, readers begin at this moment.
    void SetPosition(double seconds);
    double SecondsAhead() const;

    SoundFormat Format() const override { return _format; }
    std::unique_ptr<SoundReader> Open() const override;

private:
    class Reader;

    int64_t FrameAt(double seconds) const { return static_cast<int64_t>(seconds * _format.Rate); }
    int64_t End() const { return _start + static_cast<int64_t>(_samples.size()) / _format.Channels; }

    const SoundFormat _format;
    mutable std::mutex _access;
    std::deque<int16_t> _samples;
    // Where the samples begin, and where readers do, in frames since the start of the film.
    int64_t _start = 0;
    int64_t _position = 0;
};
