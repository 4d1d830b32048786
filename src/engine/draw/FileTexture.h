#pragma once

#include <memory>
#include <vector>

#include "engine/draw/PictureFile.h"
#include "engine/draw/Texture.h"

// A texture whose picture stays a file in main memory. Its pixels are only there on their way to the graphics device,
// which may also let go of them again: `Pixels` has none, `ReadPicture` decodes them.
class FileTexture final : public Texture {
    DESCRIBED(FileTexture, Texture)

public:
    // `prepared`: the first use of its pixels, see PictureFile::Take.
    explicit FileTexture(std::shared_ptr<PictureFile> file, std::vector<Picture> prepared = {});
    ~FileTexture() override;

    const std::shared_ptr<PictureFile>& File() const { return _file; }

    static const std::vector<const FileTexture*>& All();

private:
    friend class DeviceTextures;

    const std::shared_ptr<PictureFile> _file;
    // When it was last drawn outside of the atlas, or decoded for its first drawing.
    mutable uint32_t _lastDrawnInFrame = 0;
};
