#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/draw/Picture.h"
#include "engine/sound/SoundSupply.h"

// Where a film lies: in memory, or else in a file.
struct MediaPlace {
    std::shared_ptr<const std::string> Bytes;
    std::string Path;

    friend bool operator==(const MediaPlace&, const MediaPlace&) = default;
};

// Reads the pictures and the sound of an MP4 file, each in order. Throws std::runtime_error with the reason when it
// cannot. Belongs to one thread.
class MediaFile {
public:
    explicit MediaFile(MediaPlace place);
    MediaFile(const MediaFile&) = delete;
    ~MediaFile();

    // All times are in seconds from the start of the film.
    struct Image {
        double Start = 0;
        double End = 0;
        ::Picture Picture;
    };
    struct Sound {
        double Start = 0;
        std::vector<int16_t> Samples;
    };
    static constexpr SoundFormat SoundFormat{48'000, 2};

    // None at the end.
    std::optional<Image> NextImage();
    std::optional<Sound> NextSound();
    // The next picture is the one that is seen at that time.
    void MoveTo(double seconds);

private:
    class Input;
    class Track;

    std::unique_ptr<Input> _input;
    std::unique_ptr<Track> _images;
    // May be none.
    std::unique_ptr<Track> _sound;
    double _skipsUntil = 0;

    struct Scaler;
    struct Resampler;
    std::unique_ptr<Scaler> _scaler;
    std::unique_ptr<Resampler> _resampler;
};
