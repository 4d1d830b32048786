#include "engine/draw/TextImages.h"

#include <algorithm>
#include <cmath>

#include <cairo.h>

#include "engine/draw/Atlas.h"
#include "engine/draw/CairoPicture.h"
#include "engine/draw/DrawCounters.h"
#include "engine/draw/TextState.h"

namespace {

constexpr float LargestSide = Atlas::PageSize - 16;
constexpr float StripHeight = 480;

// Sharper pictures for texts that stand still again are drawn a few in each frame, so that none takes long.
constexpr int RefreshesAFrame = 8;
constexpr int FramesUntilStill = 2;

bool IsClose(float a, float b, float tolerance) {
    return std::abs(a - b) <= tolerance * b;
}

// Pixels around a line that its letters may reach, seen from its baseline.
Rect ReachOf(const TextShape& shape, size_t line, float scale, const TextEffect& effect) {
    Rect ink = shape.InkOf(line);
    float left = effect.OutlineWidth + std::max(0.f, -effect.ShadowOffset.x);
    float right = effect.OutlineWidth + std::max(0.f, effect.ShadowOffset.x);
    float below = effect.OutlineWidth + std::max(0.f, -effect.ShadowOffset.y);
    float above = effect.OutlineWidth + std::max(0.f, effect.ShadowOffset.y);
    return {(ink.x - left) * scale, (ink.y - below) * scale, (ink.width + left + right) * scale,
            (ink.height + below + above) * scale};
}

// White letters take any colour while they are drawn; those with colours of their own have theirs in the picture.
Colour LetterColour(const TextState& text, const TextShape& shape, const TextEffect& effect) {
    return TextImages::HasOwnColours(shape, effect) ? text.Format.Colour.WithAlpha(1) : Colour::White;
}

// Letters sit on whole pixels, which keeps their feet sharp.
Vector2 BaselineInPixels(const TextState& text, size_t line, float scale) {
    Vector2 baseline = text.BaselineOf(line) * scale;
    return {baseline.x, std::round(baseline.y)};
}

}  // namespace

TextImages::~TextImages() {
    Clear();
}

bool TextImages::HasOwnColours(const TextShape& shape, const TextEffect& effect) {
    return shape.HasColours() || !effect.IsNone();
}

void TextImages::Clear() {
    for (const Strip& strip : _strips)
        Atlas::Remove(strip.Slot);
    _strips.clear();
}

bool TextImages::IsExactFor(float pixelsPerUnit) const {
    return IsClose(_scale, pixelsPerUnit, 0.001f);
}

bool TextImages::MustScale(float pixelsPerUnit) {
    _framesStill = IsClose(pixelsPerUnit, _lastWanted, 0.0005f) ? _framesStill + 1 : 0;
    _lastWanted = pixelsPerUnit;
    if (_scale <= 0)
        return true;
    if (IsExactFor(pixelsPerUnit))
        return false;
    if (_framesStill >= FramesUntilStill)
        return Counters().TextsDrawn < RefreshesAFrame;
    // While it grows. While it shrinks, the atlas has smaller copies.
    return pixelsPerUnit > _scale * 1.15f;
}

std::vector<TextImages::Strip>& TextImages::StripsFor(TextState& text, float pixelsPerUnit, const TextEffect& effect) {
    const TextShape& shape = text.LaidOut();
    Colour colour = LetterColour(text, shape, effect);
    bool isNew = _version != text.Version() || _colour != colour || _effect != effect;
    _version = text.Version();
    _colour = colour;
    _effect = effect;
    bool isGrowing = _scale > 0 && _framesStill < FramesUntilStill;
    if (MustScale(pixelsPerUnit))
        Arrange(text, isGrowing ? pixelsPerUnit * 1.25f : pixelsPerUnit, effect);
    else if (isNew)
        Arrange(text, _scale, effect);
    return _strips;
}

void TextImages::Arrange(TextState& text, float pixelsPerUnit, const TextEffect& effect) {
    Clear();
    const TextShape& shape = text.LaidOut();
    float widest = (shape.Width() + 1) * text.Size();
    _scale = std::min({pixelsPerUnit, LargestSide / widest, LargestSide / (2 * text.Size())});

    float left = 0, right = 0, bottom = 0, top = 0;
    for (size_t line = 0; line < shape.Lines().size(); ++line) {
        Vector2 baseline = BaselineInPixels(text, line, _scale);
        Rect reach = ReachOf(shape, line, text.Size() * _scale, effect);
        Rect place{baseline.x + reach.x, baseline.y + reach.y, reach.width, reach.height};
        bool startsStrip = _strips.empty() || top - place.y > StripHeight;
        if (startsStrip) {
            _strips.push_back({line, line, {}, 0});
            left = place.x, right = place.x, bottom = place.y, top = place.Max().y;
        }
        left = std::min(left, place.x);
        right = std::max(right, place.Max().x);
        bottom = std::min(bottom, place.y);
        top = std::max(top, place.Max().y);
        float x = std::floor(left) - 1, y = std::floor(bottom) - 1;
        _strips.back().EndLine = line + 1;
        _strips.back().Place = {x / _scale, y / _scale, (std::ceil(right) + 1 - x) / _scale,
                                (std::ceil(top) + 1 - y) / _scale};
    }
}

Picture TextImages::Paint(TextState& text, const Strip& strip, float scale, const TextEffect& effect) {
    ++Counters().TextsDrawn;
    const TextShape& shape = text.LaidOut();
    Rect pixels{std::round(strip.Place.x * scale), std::round(strip.Place.y * scale),
                std::round(strip.Place.width * scale), std::round(strip.Place.height * scale)};

    // Cairo puts letters on whole columns only. With several columns a pixel they stand where they should.
    int columns = text.Size() * scale < 60 ? 4 : 1;
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, static_cast<int>(pixels.width) * columns,
                                                          static_cast<int>(pixels.height));
    cairo_t* canvas = cairo_create(surface);
    cairo_scale(canvas, columns, 1);
    for (size_t line = strip.FirstLine; line < strip.EndLine; ++line) {
        Vector2 baseline = BaselineInPixels(text, line, scale);
        cairo_save(canvas);
        cairo_translate(canvas, baseline.x - pixels.x, pixels.Max().y - baseline.y);
        cairo_scale(canvas, text.Size() * scale, text.Size() * scale);
        shape.Paint(canvas, line, LetterColour(text, shape, effect), effect);
        cairo_restore(canvas);
    }
    cairo_destroy(canvas);
    Picture picture = PictureOf(surface, columns);
    cairo_surface_destroy(surface);
    return picture;
}
