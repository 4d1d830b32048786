#pragma once

#include <string>
#include <vector>

#include "engine/sound/SoundSupply.h"

// A sound in memory. Short ones are decoded at once, so that any number of them costs little; of long ones, such as
// music, the file is kept and decoded while it plays.
class SoundFile final : public SoundSupply {
public:
    // Ogg, FLAC, WAV and others; throws std::runtime_error with the reason.
    static std::shared_ptr<const SoundFile> Decode(std::string file);
    SoundFile(SoundFormat format, std::vector<int16_t> samples);

    double Seconds() const { return static_cast<double>(_frames) / _format.Rate; }
    bool IsDecoded() const { return _file.empty(); }

    SoundFormat Format() const override { return _format; }
    std::unique_ptr<SoundReader> Open() const override;

    static constexpr size_t MostBytes = size_t{64} << 20;
    static constexpr double MostSeconds = 3600;
    static constexpr double MostSecondsDecoded = 10;

private:
    SoundFormat _format;
    int64_t _frames = 0;
    std::vector<int16_t> _samples;
    std::string _file;
};
