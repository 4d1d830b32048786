/*
 * Turns a picture below "pictures" and its optional .yaml settings into a Sprite, or into a
 * SpriteSheet when the settings ask for more than one cell. Loading has two steps: the loader asks
 * for the texture and reads the settings, and the function it returns builds the sprite from that
 * texture. Each sprite keeps its rectangle in pixels, cut to the texture, and TexturePoints turns
 * it into fractions for drawing.
 */
#include "engine/draw/Sprite.h"

#include <algorithm>

#include "base/ContentReader.h"
#include "engine/content/AssetLoader.h"
#include "engine/content/ContentSource.h"
#include "engine/draw/PictureFile.h"
#include "engine/draw/SpriteSheet.h"

namespace {

// What may stand in a .yaml file beside a picture.
struct SpriteSettings {
    DESCRIBED(SpriteSettings)

    Vector2 pivot{0.5f, 0.5f};
    Vector4 border;
    float pixelsPerUnit = 100;
    // Columns and rows of a picture that holds several moments.
    Vector2 sheet{1, 1};
};

DESCRIBE(SpriteSettings, pivot, border, pixelsPerUnit, sheet);

SpriteSettings ReadSettings(AssetFile& file) {
    SpriteSettings settings;
    auto text = file.Source.Read({"pictures", file.Path, ".yaml"});
    if (!text)
        return settings;
    // Without a parsed node the defaults stay, so broken settings do not stop the picture from
    // loading.
    auto node = ContentNode::Parse(*text, file.Name, file.Errors);
    if (node)
        ContentReader(file.Errors).Read(*node, settings, file.Path);
    return settings;
}

Ptr<Sprite> MakeSprite(const Asset<Texture>& texture, const SpriteSettings& settings) {
    const Rect whole{0, 0, texture->Size().x, texture->Size().y};
    if (settings.sheet == Vector2{1, 1})
        return Make<Sprite>(texture, whole, settings.pivot);
    auto sheet = Make<SpriteSheet>(texture, whole, settings.pivot);
    // Fractions are cut off and the result is at least 1: 2.9 columns become 2, and 0 or -3 become
    // 1.
    sheet->Columns = std::max(1, static_cast<int>(settings.sheet.x));
    sheet->Rows = std::max(1, static_cast<int>(settings.sheet.y));
    return sheet;
}

// The picture itself is read for its texture, which is missing when that fails.
const AssetLoader loadsSprites(Sprite::StaticClass, "pictures", PictureFile::Extensions(), [](AssetFile& file) {
    file.Require<Texture>(file.Path);
    SpriteSettings settings = ReadSettings(file);
    // Holds copies of the settings and the path, so it does not depend on `file` when it is
    // called.
    return [settings, path = file.Path](const NeededAssets& needs) -> Ptr<Sprite> {
        auto texture = needs.Get<Texture>(path);
        if (!texture)
            return nullptr;
        auto sprite = MakeSprite(texture, settings);
        sprite->SetBorder(settings.border);
        sprite->SetPixelsPerUnit(settings.pixelsPerUnit);
        return sprite;
    };
});

}  // namespace

DESCRIBE(Sprite) {}
DESCRIBE(SpriteSheet) {}

// Needs a texture, whose size it reads at once. The texture is not moved on, since the same
// argument list still reads its size.
Sprite::Sprite(Asset<::Texture> texture)
    : Sprite(texture, {0, 0, texture->Size().x, texture->Size().y}, {0.5f, 0.5f}) {}

Sprite::Sprite(Asset<::Texture> texture, const Rect& rectangle, Vector2 pivot)
    : _texture(std::move(texture)), _pivot(pivot) {
    // The parameter has been moved from, so the size comes from the member.
    Vector2 size = _texture->Size();
    float left = std::clamp(rectangle.x, 0.f, size.x), bottom = std::clamp(rectangle.y, 0.f, size.y);
    // The far edges are cut before the width is taken: x -10 and width 50 on a texture 100 wide
    // give x 0 and width 40. A negative width gives 0.
    _rectangle = {left, bottom, std::clamp(rectangle.x + rectangle.width, left, size.x) - left,
                  std::clamp(rectangle.y + rectangle.height, bottom, size.y) - bottom};
}

Rect Sprite::TexturePoints() const {
    Vector2 size = _texture->Size();
    return {_rectangle.x / size.x, _rectangle.y / size.y, _rectangle.width / size.x, _rectangle.height / size.y};
}
