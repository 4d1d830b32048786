#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/draw/Picture.h"

// An MP4 film in the making. Throws std::runtime_error with the reason when something cannot be written.
class FilmFile {
public:
    static constexpr int SoundRate = 48'000;

    FilmFile(const std::string& path, int width, int height, int picturesASecond);
    FilmFile(const FilmFile&) = delete;
    ~FilmFile();

    void Add(const Picture& picture);
    // `samples` from -1 to 1, two for each moment. Nothing can be added afterwards.
    void Finish(const std::vector<float>& samples);

private:
    struct Parts;
    std::unique_ptr<Parts> _parts;
};
