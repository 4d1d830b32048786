/*
 * Turns sound files into clips through a loader, with one shared silent sound in place of whatever
 * can't be decoded.
 */
#include "engine/sound/SoundClip.h"

#include <stdexcept>

#include "engine/content/AssetLoader.h"

DESCRIBE(SoundClip) {}

// Made on first use, so it is also there for clips created while other statics are still being set
// up.
static const std::shared_ptr<const SoundFile>& Silence() {
    static const auto silence = std::make_shared<const SoundFile>(SoundFormat(), std::vector<int16_t>());
    return silence;
}

static const AssetLoader loadsSounds(SoundClip::StaticClass, "sounds", {".ogg", ".flac", ".wav"}, [](AssetFile& file) {
    std::string bytes = file.Read();
    std::shared_ptr<const SoundFile> sound;
    try {
        sound = SoundFile::Decode(std::move(bytes));
    } catch (const std::runtime_error& error) {
        file.Errors.push_back(file.Name + ": " + error.what() + "; nothing is heard in its place.");
        sound = Silence();
    }
    // The decoding is done by now; this function only wraps the result, and its clips share the
    // samples.
    return [sound](const NeededAssets&) { return Make<SoundClip>(sound); };
});

SoundClip::SoundClip() : _file(Silence()) {}

SoundClip::SoundClip(std::shared_ptr<const SoundFile> file, std::string name) : _file(std::move(file)) {
    SetName(std::move(name));
}
