/*
 * Turns picture files into textures: small ones become plain textures with their pixels, larger
 * ones keep the file and are decoded for the device. The loader step reads and perhaps decodes,
 * then returns a maker that builds the texture object. Each FileTexture stands in a shared list
 * for as long as it lives.
 */
#include "engine/draw/FileTexture.h"

#include <algorithm>
#include <utility>

#include "engine/content/AssetLoader.h"
#include "engine/content/ContentSource.h"

namespace {

std::vector<const FileTexture*>& Loaded() {
    // Never freed, so that textures destroyed while the program ends can still take themselves
    // out.
    static auto& textures = *new std::vector<const FileTexture*>;
    return textures;
}

Picture WithoutPixels(const PictureFile& file) {
    Picture picture;
    picture.Width = file.Width();
    picture.Height = file.Height();
    return picture;
}

AssetMaker DecodeTexture(const AssetFile& file, std::string bytes) {
    auto picture = std::make_shared<PictureFile>(std::move(bytes), file.Name);
    constexpr int Small = 128;
    // The longer side decides: 128 by 128 becomes a plain texture, 129 by 16 a FileTexture.
    if (std::max(picture->Width(), picture->Height()) <= Small)
        return [pixels = picture->Read()](const NeededAssets&) { return Make<Texture>(pixels); };
    // Pictures of windows are loaded long before they are seen, those in bundles when they are about to be shown.
    auto prepared = std::make_shared<std::vector<Picture>>();
    if (!file.Source.HoldsWindows())
        *prepared = picture->Take();
    return [=](const NeededAssets&) {
        // The first texture made takes the prepared pixels; a later one would start with an empty
        // list.
        return Make<FileTexture>(std::make_shared<PictureFile>(*picture), std::exchange(*prepared, {}));
    };
}

const AssetLoader loadsTextures(Texture::StaticClass, "pictures", PictureFile::Extensions(), [](AssetFile& file) {
    std::string bytes = file.Read();
    try {
        return DecodeTexture(file, std::move(bytes));
    } catch (const std::exception& error) {
        file.Errors.push_back(file.Name + ": " + error.what() + "; a stand-in is shown.");
        return AssetMaker([](const NeededAssets&) { return Make<Texture>(Texture::StandIn()->Pixels()); });
    }
});

}  // namespace

DESCRIBE(FileTexture) {}

// The base is initialised first, so the size is read before `file` is moved away.
FileTexture::FileTexture(std::shared_ptr<PictureFile> file, std::vector<Picture> prepared)
    : Texture(WithoutPixels(*file), std::move(prepared)), _file(std::move(file)) {
    Loaded().push_back(this);
}

FileTexture::~FileTexture() {
    std::erase(Loaded(), this);
}

const std::vector<const FileTexture*>& FileTexture::All() {
    return Loaded();
}
