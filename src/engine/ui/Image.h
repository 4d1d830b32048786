#pragma once

#include "engine/draw/Sprite.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/LayoutSizes.h"

// Stretched: a sprite with a border keeps its edges. Tiled: repeats instead of stretching.
ENUM(ImageKind, uint8_t, Stretched, Tiled, Filled);
// Which way `FillAmount` uncovers the picture; radial ones go clockwise from the top, or from a corner for quarters.
ENUM(ImageFill, uint8_t, Right, Left, Up, Down, Radial, RadialCounter, Quarter);

// A sprite in a rectangle. Without one it is a plain area of its colour or material.
class Image : public Graphic, public LayoutSizes {
    DESCRIBED(Image, Graphic)

public:
    const Asset<::Sprite>& Sprite() const { return _sprite; }
    void SetSprite(Asset<::Sprite> sprite);
    ImageKind Kind() const { return _kind; }
    void SetKind(ImageKind kind) { _kind = kind; }
    // The sprite keeps its proportions inside the rectangle.
    bool PreservesAspect() const { return _preservesAspect; }
    void SetPreservesAspect(bool preserves) { _preservesAspect = preserves; }
    // 0 to 1, for filled images.
    float FillAmount() const { return _fillAmount; }
    void SetFillAmount(float amount);
    ImageFill Fill() const { return _fill; }
    void SetFill(ImageFill fill) { _fill = fill; }

    // Makes the rectangle as large as the sprite.
    void SetNativeSize();

    LayoutSize SizeAlong(Axis axis) override;

protected:
    void Paint(DrawList& list, const DrawStyle& style, const ::Colour& tint) override;

private:
    Asset<::Sprite> _sprite;
    ImageKind _kind = ImageKind::Stretched;
    ImageFill _fill = ImageFill::Right;
    float _fillAmount = 1;
    bool _preservesAspect = false;
};
