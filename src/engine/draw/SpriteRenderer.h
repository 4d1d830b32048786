#pragma once

#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"

// A sprite standing in the world, at its natural size.
class SpriteRenderer : public Renderer {
    DESCRIBED(SpriteRenderer, Renderer)

public:
    const Asset<::Sprite>& Sprite() const { return _sprite; }
    void SetSprite(Asset<::Sprite> sprite) { _sprite = std::move(sprite); }
    const ::Colour& Colour() const { return _colour; }
    void SetColour(const ::Colour& colour) { _colour = colour; }

    Bounds WorldBounds() const override;

private:
    void Paint(DrawList& list, DrawStyle style) override;
    // Around the pivot.
    Rect LocalRectangle() const;

    Asset<::Sprite> _sprite;
    ::Colour _colour;
};
