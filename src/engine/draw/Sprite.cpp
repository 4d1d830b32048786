#include "engine/draw/Sprite.h"

#include <algorithm>

#include "base/ContentReader.h"
#include "engine/content/AssetLoader.h"
#include "engine/content/ContentSource.h"

namespace {

// What may stand in a .yaml file beside a picture.
struct SpriteSettings {
    DESCRIBED(SpriteSettings)

    Vector2 pivot{0.5f, 0.5f};
    Vector4 border;
    float pixelsPerUnit = 100;
};

DESCRIBE(SpriteSettings, pivot, border, pixelsPerUnit);

SpriteSettings ReadSettings(AssetFile& file) {
    SpriteSettings settings;
    auto text = file.Source.Read("pictures", file.Path, ".yaml");
    if (!text)
        return settings;
    auto node = ContentNode::Parse(*text, file.Name, file.Errors);
    if (node)
        ContentReader(file.Errors).Read(*node, settings, file.Path);
    return settings;
}

const AssetLoader loadsSprites(Sprite::StaticClass, "pictures", {".png", ".jpg", ".tga"}, [](AssetFile& file) {
    file.Require<Texture>(file.Path);
    SpriteSettings settings = ReadSettings(file);
    return [settings, path = file.Path](const NeededAssets& needs) {
        auto texture = needs.Get<Texture>(path);
        auto sprite = Make<Sprite>(texture, Rect{0, 0, texture->Size().x, texture->Size().y}, settings.pivot);
        sprite->SetBorder(settings.border);
        sprite->SetPixelsPerUnit(settings.pixelsPerUnit);
        return sprite;
    };
});

}  // namespace

DESCRIBE(Sprite) {}

Sprite::Sprite(Asset<::Texture> texture)
    : Sprite(texture, {0, 0, texture->Size().x, texture->Size().y}, {0.5f, 0.5f}) {}

Sprite::Sprite(Asset<::Texture> texture, const Rect& rectangle, Vector2 pivot)
    : _texture(std::move(texture)), _pivot(pivot) {
    Vector2 size = _texture->Size();
    float left = std::clamp(rectangle.x, 0.f, size.x), bottom = std::clamp(rectangle.y, 0.f, size.y);
    _rectangle = {left, bottom, std::clamp(rectangle.x + rectangle.width, left, size.x) - left,
                  std::clamp(rectangle.y + rectangle.height, bottom, size.y) - bottom};
}

Rect Sprite::TexturePoints() const {
    Vector2 size = _texture->Size();
    return {_rectangle.x / size.x, _rectangle.y / size.y, _rectangle.width / size.x, _rectangle.height / size.y};
}
