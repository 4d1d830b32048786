#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/Asset.h"
#include "engine/draw/Picture.h"

// Where the graphics device keeps its copy of a texture; empty after the device was lost.
struct DeviceCopy {
    // Another number after each loss of the device: older copies are gone.
    uint32_t Device = 0;
    // What the device calls its texture.
    uint32_t Name = 0;
    // Of the picture that was copied.
    uint32_t Version = 0;
    uint32_t AtlasSlot = 0;
    // See DeviceTextures::PictureNumber. 0 = none yet.
    uint32_t Number = 0;
    // Only a texture that cameras draw into has these.
    uint32_t Framebuffer = 0;
    uint32_t Depth = 0;
};

// A picture that can be drawn. Lives in main memory and is copied to the graphics device when first drawn, so it works
// without one and outlives a lost one. Texture points go from (0, 0) at the lower left to (1, 1).
class Texture : public LoadedAsset {
    DESCRIBED(Texture, LoadedAsset)

public:
    Texture();
    explicit Texture(Picture picture, std::string name = {});
    // `prepared`: see Picture::WithSmallerCopies. For large pictures that takes longer than a frame may.
    Texture(Picture picture, std::vector<Picture> prepared);
    ~Texture() override;

    // What a camera can draw into, with alpha. It keeps its last picture.
    static Asset<Texture> MakeTarget(int width, int height);
    // From a file's bytes; a broken picture gives the stand-in and one log line.
    static Asset<Texture> Decode(std::string_view file, std::string name);

    int Width() const { return _picture.Width; }
    int Height() const { return _picture.Height; }
    Vector2 Size() const { return {static_cast<float>(Width()), static_cast<float>(Height())}; }
    std::string FormatName() const;
    int MipmapCount() const;
    int64_t BytesInMemory() const;

    // As it was loaded or set; a target has none.
    const Picture& Pixels() const { return _picture; }
    // For textures that live on: films, pictures drawn by code.
    void SetPicture(Picture picture);
    // What a target shows is read back from the graphics device.
    Picture ReadPicture() const;

    static const Asset<Texture>& White();
    static const Asset<Texture>& Black();
    // Shown in place of a picture that is missing or broken.
    static const Asset<Texture>& StandIn();
    static std::vector<Asset<Texture>> AllLoaded();

private:
    friend class DeviceTextures;

    Picture _picture;
    bool _isTarget = false;
    // Grows with each new picture. Above 1 the texture counts as one that changes often, like a film.
    uint32_t _version = 1;
    mutable DeviceCopy _device;
    // Until it is copied to the graphics device.
    mutable std::vector<Picture> _prepared;
};
