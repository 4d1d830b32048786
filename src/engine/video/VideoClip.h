#pragma once

#include <memory>

#include "engine/Asset.h"

// A film below `content/videos/`, as its file is; it is decoded while it plays.
class VideoClip final : public LoadedAsset {
    DESCRIBED(VideoClip, LoadedAsset)

public:
    VideoClip() = default;
    explicit VideoClip(std::shared_ptr<const std::string> file) : _file(std::move(file)) {}

    const std::shared_ptr<const std::string>& File() const { return _file; }

private:
    std::shared_ptr<const std::string> _file = std::make_shared<const std::string>();
};
