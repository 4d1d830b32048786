/*
 * Lets .mp4 files load as clips: the bytes are read whole and shared, not decoded.
 */
#include "engine/video/VideoClip.h"

#include "engine/content/AssetLoader.h"

DESCRIBE(VideoClip) {}

static const AssetLoader loadsVideos(VideoClip::StaticClass, "videos", {".mp4"}, [](AssetFile& file) {
    auto bytes = std::make_shared<const std::string>(file.Read());
    return [bytes](const NeededAssets&) { return Make<VideoClip>(bytes); };
});
