/*
 * Adds one quad at the rectangle's world corners, with the own texture in a copied style.
 */
#include "engine/ui/RawImage.h"

DESCRIBE(RawImage) {
    PROPERTY(_texture);
}

void RawImage::Paint(DrawList& list, const DrawStyle& style, const ::Colour& tint) {
    DrawStyle withTexture = style;
    withTexture.Texture = _texture.Get();
    list.Add({Rectangle().WorldCorners(), _part, Colour().TintedBy(tint)}, withTexture);
}
