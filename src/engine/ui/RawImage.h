#pragma once

#include "engine/draw/Texture.h"
#include "engine/ui/Graphic.h"

// Any texture in a rectangle: films, cameras, pictures drawn by code.
class RawImage : public Graphic {
    DESCRIBED(RawImage, Graphic)

public:
    const Asset<::Texture>& Texture() const { return _texture; }
    void SetTexture(Asset<::Texture> texture) { _texture = std::move(texture); }
    // The part that is shown, in texture points.
    const Rect& Part() const { return _part; }

protected:
    void Paint(DrawList& list, const DrawStyle& style, const ::Colour& tint) override;

private:
    Asset<::Texture> _texture;
    Rect _part{0, 0, 1, 1};
};
