/*
 * Holds pictures in main memory for drawing and keeps a list of all textures that exist. Each
 * constructor ends up in the default one, which adds the texture to that list, and the destructor
 * takes it out and lets DeviceTextures forget the device's copy. SetPicture raises _version, by
 * which an older copy can be told from the present picture. ReadPicture chooses the source: the
 * device for a target, the file for a FileTexture, otherwise _picture.
 */
#include "engine/draw/Texture.h"

#include <algorithm>
#include <bit>

#include "base/Log.h"
#include "engine/draw/DeviceTextures.h"
#include "engine/draw/FileTexture.h"

namespace {

std::vector<Texture*>& LoadedTextures() {
    // Never destroyed, because static textures such as White() still remove themselves when the
    // process ends.
    static std::vector<Texture*>& textures = *new std::vector<Texture*>;
    return textures;
}

// `pixel` must have four bytes, as they are repeated over the whole picture.
Picture Filled(int size, std::initializer_list<uint8_t> pixel) {
    Picture picture(size, size);
    for (size_t i = 0; i < picture.Pixels.size(); ++i)
        picture.Pixels[i] = pixel.begin()[i % 4];
    return picture;
}

// Quiet enough to play on with, and framed so that it is seen to be no picture.
Picture MakeStandIn() {
    constexpr int Size = 64, Frame = 4;
    Picture picture = Filled(Size, {122, 104, 82, 255});
    for (int y = Frame; y < Size - Frame; ++y)
        std::fill_n(picture.At(Frame, y), 4 * (Size - 2 * Frame), uint8_t{74});
    // The fill above wrote 74 into every byte of the inner 56 by 56 pixels, alpha included, so
    // alpha is made full again.
    for (size_t i = 3; i < picture.Pixels.size(); i += 4)
        picture.Pixels[i] = 255;
    return picture;
}

}  // namespace

DESCRIBE(Texture) {}

Texture::Texture() {
    LoadedTextures().push_back(this);
}

Texture::Texture(Picture picture, std::string name) : Texture() {
    _picture = std::move(picture);
    SetName(std::move(name));
}

Texture::Texture(Picture picture, std::vector<Picture> prepared) : Texture(std::move(picture)) {
    _prepared = std::move(prepared);
}

Texture::~Texture() {
    std::erase(LoadedTextures(), this);
    DeviceTextures::Forget(_device);
}

Asset<Texture> Texture::MakeTarget(int width, int height) {
    auto texture = Make<Texture>();
    texture->_isTarget = true;
    // Only the size is set; there are no pixels in main memory.
    texture->_picture.Width = width;
    texture->_picture.Height = height;
    return texture;
}

Asset<Texture> Texture::Decode(std::string_view file, std::string name) {
    try {
        return Make<Texture>(Picture::Decode(file), std::move(name));
    } catch (const std::runtime_error& error) {
        Log::Error("The picture " + name + " cannot be shown: " + error.what());
        return StandIn();
    }
}

std::string Texture::FormatName() const {
    return "RGBA32";
}

int Texture::MipmapCount() const {
    // Halving down to a single pixel: 256 by 64 gives 9 levels. The 1 keeps an empty picture at
    // one level.
    return _isTarget ? 1 : std::bit_width(static_cast<unsigned>(std::max({Width(), Height(), 1})));
}

int64_t Texture::BytesInMemory() const {
    int64_t bytes = 0;
    for (int level = 0; level < MipmapCount(); ++level)
        bytes += int64_t{4} * std::max(1, Width() >> level) * std::max(1, Height() >> level);
    return bytes;
}

void Texture::SetPicture(Picture picture) {
    _picture = std::move(picture);
    // The smaller copies belong to the old picture.
    _prepared.clear();
    ++_version;
}

Picture Texture::ReadPicture() const {
    if (_isTarget)
        return DeviceTextures::Read(*this);
    auto* fileTexture = dynamic_cast<const FileTexture*>(this);
    return fileTexture ? fileTexture->File()->Read() : _picture;
}

const Asset<Texture>& Texture::White() {
    static const Asset<Texture> white = Make<Texture>(Filled(8, {255, 255, 255, 255}), "White");
    return white;
}

const Asset<Texture>& Texture::Black() {
    static const Asset<Texture> black = Make<Texture>(Filled(8, {0, 0, 0, 255}), "Black");
    return black;
}

const Asset<Texture>& Texture::StandIn() {
    static const Asset<Texture> standIn = Make<Texture>(MakeStandIn(), "StandIn");
    return standIn;
}

std::vector<Asset<Texture>> Texture::AllLoaded() {
    std::vector<Asset<Texture>> textures;
    for (Texture* texture : LoadedTextures())
        textures.emplace_back(texture);
    return textures;
}
