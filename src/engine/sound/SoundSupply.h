#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>

// Samples have 16 bits and follow one another frame by frame, one for each channel.
struct SoundFormat {
    int Rate = 48'000;
    int Channels = 2;

    friend bool operator==(const SoundFormat&, const SoundFormat&) = default;
};

// Gives samples to the output, on the thread of the output.
class SoundReader {
public:
    SoundReader() = default;
    SoundReader(const SoundReader&) = delete;
    virtual ~SoundReader() = default;

    // Answers how many were filled in; fewer than asked for only at the end.
    virtual size_t Read(std::span<int16_t> samples) = 0;
    virtual void MoveTo(double seconds) = 0;
};

// Something that can be heard. Any thread may use it.
class SoundSupply {
public:
    SoundSupply() = default;
    SoundSupply(const SoundSupply&) = delete;
    virtual ~SoundSupply() = default;

    virtual SoundFormat Format() const = 0;
    // Reads from the start. The supply outlives its readers.
    virtual std::unique_ptr<SoundReader> Open() const = 0;
};
