#pragma once

#include "engine/draw/Sprite.h"
#include "engine/ui/Graphic.h"

// Stretched: a sprite with a border keeps its edges. Tiled: it is repeated at its own size.
ENUM(ImageKind, uint8_t, Stretched, Tiled);
// From where a fill amount below 1 shows the picture. Around it goes clockwise from the top.
ENUM(ImageFill, uint8_t, FromLeft, FromRight, FromBelow, FromAbove, Around, AroundBackwards);

// A sprite in a rectangle. Without one it is a plain area of its colour or material.
class Image : public Graphic {
    DESCRIBED(Image, Graphic)

public:
    const Asset<::Sprite>& Sprite() const { return _sprite; }
    void SetSprite(Asset<::Sprite> sprite) { _sprite = std::move(sprite); }
    ImageKind Kind() const { return _kind; }
    void SetKind(ImageKind kind) { _kind = kind; }
    // The sprite keeps its proportions inside the rectangle.
    bool PreservesAspect() const { return _preservesAspect; }
    void SetPreservesAspect(bool preserves) { _preservesAspect = preserves; }
    // 0 to 1.
    void SetFillAmount(float amount);
    ImageFill Fill() const { return _fill; }
    void SetFill(ImageFill fill) { _fill = fill; }

protected:
    void Paint(DrawList& list, const DrawStyle& style, const ::Colour& tint) override;

private:
    friend class ImagePainter;

    // Where the sprite is drawn, in the own space.
    Rect PictureArea() const;

    Asset<::Sprite> _sprite;
    ImageKind _kind = ImageKind::Stretched;
    ImageFill _fill = ImageFill::FromLeft;
    float _fillAmount = 1;
    bool _preservesAspect = false;
};
