/*
 * Converts between Picture, whose first row is the lowest and whose pixels are red, green, blue,
 * alpha in bytes, and Cairo's surfaces, whose first row is the top one. PictureOf reads a surface,
 * PaintSprite copies a sprite into a temporary surface and paints that.
 */
#include "engine/draw/CairoPicture.h"

#include <cairo.h>

// Rounds to the nearest: 200 at alpha 128 gives 100. An alpha of 255 leaves the colour as it is.
static uint8_t TimesAlpha(int colour, int alpha) {
    return static_cast<uint8_t>((colour * alpha + 127) / 255);
}

// Cairo keeps a pixel as one number: alpha, red, green, blue.
static cairo_surface_t* MakeSurface(const Picture& picture, const Rect& part) {
    int width = static_cast<int>(part.width), height = static_cast<int>(part.height);
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    unsigned char* rows = cairo_image_surface_get_data(surface);
    int stride = cairo_image_surface_get_stride(surface);
    // The data is null when the surface couldn't be made; then nothing is copied.
    for (int y = 0; rows && y < height; ++y) {
        auto* to = reinterpret_cast<uint32_t*>(rows + ptrdiff_t{stride} * (height - 1 - y));
        const uint8_t* from = picture.At(static_cast<int>(part.x), static_cast<int>(part.y) + y);
        for (int x = 0; x < width; ++x, from += 4) {
            // Cairo expects colours times alpha, so those that already are get the factor 255.
            int alpha = from[3], factor = picture.IsPremultiplied ? 255 : alpha;
            to[x] = static_cast<uint32_t>(alpha) << 24 | TimesAlpha(from[0], factor) << 16 |
                    TimesAlpha(from[1], factor) << 8 | TimesAlpha(from[2], factor);
        }
    }
    // Cairo must be told that its pixels were changed directly. The caller has to destroy the
    // surface.
    cairo_surface_mark_dirty(surface);
    return surface;
}

Picture PictureOf(cairo_surface_t* surface, ColumnsAPixel columns) {
    // Finishes pending drawing before the pixels are read directly.
    cairo_surface_flush(surface);
    int shift = columns == ColumnsAPixel::Four ? 2 : 0;
    Picture picture(cairo_image_surface_get_width(surface) >> shift, cairo_image_surface_get_height(surface));
    picture.IsPremultiplied = true;
    const unsigned char* rows = cairo_image_surface_get_data(surface);
    int stride = cairo_image_surface_get_stride(surface);
    // Adds 2 to both sums in a number, so that dividing by 4 rounds: 255, 255, 0 and 0 give 512 /
    // 4 = 128. A sum is at most 1022 and never spills into its neighbour's 16 bits.
    uint32_t rounding = shift ? 0x00020002 : 0;
    for (int y = 0; rows && y < picture.Height; ++y) {
        auto* from = reinterpret_cast<const uint32_t*>(rows + ptrdiff_t{stride} * (picture.Height - 1 - y));
        uint8_t* to = picture.At(0, y);
        for (int x = 0; x < picture.Width; ++x, from += ptrdiff_t{1} << shift, to += 4) {
            // Two sums at a time: red and blue, alpha and green.
            uint32_t redBlue = rounding, alphaGreen = rounding;
            for (int i = 0; i < 1 << shift; ++i) {
                redBlue += from[i] & 0x00FF00FF;
                alphaGreen += from[i] >> 8 & 0x00FF00FF;
            }
            to[0] = static_cast<uint8_t>(redBlue >> (16 + shift));
            to[1] = static_cast<uint8_t>((alphaGreen & 0xFFFF) >> shift);
            to[2] = static_cast<uint8_t>((redBlue & 0xFFFF) >> shift);
            to[3] = static_cast<uint8_t>(alphaGreen >> (16 + shift));
        }
    }
    return picture;
}

void PaintSprite(cairo_t* canvas, const Sprite& sprite, const Rect& place, float alpha) {
    cairo_surface_t* surface = MakeSurface(sprite.Texture()->ReadPicture(), sprite.Rectangle());
    cairo_save(canvas);
    // Moves to the upper left corner before scaling, so the distance is in the canvas's units: y
    // 10 with height 20 has its upper edge at -30.
    cairo_translate(canvas, place.x, -place.y - place.height);
    cairo_scale(canvas, place.width / sprite.Size().x, place.height / sprite.Size().y);
    cairo_set_source_surface(canvas, surface, 0, 0);
    cairo_pattern_set_filter(cairo_get_source(canvas), CAIRO_FILTER_GOOD);
    cairo_paint_with_alpha(canvas, alpha);
    cairo_restore(canvas);
    // Gives up only this reference; Cairo holds its own for as long as it needs the surface.
    cairo_surface_destroy(surface);
}
