/*
 * Makes a sound file available as a named asset, sharing the file instead of copying it.
 */
#pragma once

#include "engine/Asset.h"
#include "engine/sound/SoundFile.h"

// A sound below `content/sounds/`.
class SoundClip final : public LoadedAsset {
    DESCRIBED(SoundClip, LoadedAsset)

public:
    // An empty clip.
    SoundClip();
    // `file` must not be null, as Length reads it without a check.
    explicit SoundClip(std::shared_ptr<const SoundFile> file, std::string name = {});

    // In seconds.
    float Length() const { return static_cast<float>(_file->Seconds()); }
    // Whoever plays it can hold it for longer than the clip lives.
    const std::shared_ptr<const SoundFile>& File() const { return _file; }

private:
    std::shared_ptr<const SoundFile> _file;
};
