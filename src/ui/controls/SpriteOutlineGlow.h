#pragma once

#include "base/Enum.h"
#include "engine/ui/Image.h"

// A tinted light behind an image. It is made by code and lies in the tree just before the image.
class SpriteOutlineGlow : public Component {
    DESCRIBED(SpriteOutlineGlow, Component)

public:
    // The shape of the light. The default one is that of the image's own sprite.
    NESTED_ENUM(TextureType, int32_t, Default, Button, Circle, Diamond, Rect, Square, SquareFrame);

    // Answers the new object; none without an image. It reaches so many units beyond the image along each axis.
    static Ref<SceneObject> Create(const Ref<Image>& image, const Colour& color, Vector2 inflateAmount,
                                   TextureType textureType, bool createInactive);
    static Ref<SceneObject> Create(const Ref<Image>& image, const Colour& color, int width);

    void SetData(const Ref<Image>& image, const Colour& color, Vector2 inflateAmount, TextureType textureType);

private:
    void Created() override;
    void FirstFrame() override;
    Routine Prepare();
    static Routine LoadShape(TextureType type);
    // Without a shape of its own, the light has that of the image.
    void Show(const Asset<Material>& look, const Asset<Texture>& shape);
    void FitAroundImage();

    Ref<Image> _image;
    Ref<Image> _glowImage;
    Colour _color;
    Vector2 _inflateAmount;
    TextureType _textureType = TextureType::Default;
};
