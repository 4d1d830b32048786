#pragma once

#include "engine/draw/Texture.h"

// A part of a texture that is drawn as one picture.
class Sprite : public LoadedAsset {
    DESCRIBED(Sprite, LoadedAsset)

public:
    Sprite() = default;
    // The whole texture, pivot in its middle.
    explicit Sprite(Asset<Texture> texture);
    // `rectangle` in pixels of the texture, from its lower left; `pivot` as a fraction of the rectangle.
    Sprite(Asset<Texture> texture, const Rect& rectangle, Vector2 pivot);

    const Asset<::Texture>& Texture() const { return _texture; }
    const Rect& Rectangle() const { return _rectangle; }
    Vector2 Pivot() const { return _pivot; }
    Vector2 Size() const { return {_rectangle.width, _rectangle.height}; }
    // Left, bottom, right, top, in pixels: edges that keep their width when the sprite is stretched.
    const Vector4& Border() const { return _border; }
    void SetBorder(const Vector4& border) { _border = border; }
    // How many pixels are one unit of the world; 100 unless set.
    float PixelsPerUnit() const { return _pixelsPerUnit; }
    void SetPixelsPerUnit(float pixels) { _pixelsPerUnit = pixels; }

    // The rectangle in texture points.
    Rect TexturePoints() const;

private:
    Asset<::Texture> _texture;
    Rect _rectangle;
    Vector2 _pivot{0.5f, 0.5f};
    Vector4 _border;
    float _pixelsPerUnit = 100;
};
