/*
 * Divides a laid-out text into strips of lines and paints each with Cairo at the resolution the
 * screen asks for. StripsFor decides whether the present strips still serve; if not, Arrange gives
 * up their places in the atlas and measures new ones, which Paint later draws one by one. Counts
 * of frames at the same size and the same place tell a moving text from a resting one: a moving
 * one gets along with enlarged pictures, a resting one gets exact ones.
 */
#include "engine/draw/TextImages.h"

#include <algorithm>
#include <cmath>

#include <cairo.h>

#include "engine/draw/Atlas.h"
#include "engine/draw/CairoPicture.h"
#include "engine/draw/DrawCounters.h"
#include "engine/draw/TextState.h"

namespace {

// Leaves room for the edges that a strip and its picture in the atlas get.
constexpr float LargestSide = Atlas::PageSize - 16;
constexpr float StripHeight = 480;

// Sharper pictures for texts that stand still again are drawn a few in each frame, so that none takes long.
constexpr int RefreshesAFrame = 8;

// The tolerance is a share of `b`, so for a `b` of 0 only an equal value is close.
bool IsClose(Vector2 a, Vector2 b, float tolerance) {
    return std::abs(a.x - b.x) <= tolerance * b.x && std::abs(a.y - b.y) <= tolerance * b.y;
}

// What the letters of a line may reach, in ems seen from its baseline.
Rect ReachOf(const TextShape& shape, size_t line, const TextEffect& effect) {
    // The outline widens all sides, the shadow only the side it falls on: an outline of 0.1 and a
    // shadow offset of 0.05 to the right give 0.1 on the left and 0.15 on the right.
    Rect ink = shape.InkOf(line);
    float left = effect.OutlineWidth + std::max(0.f, -effect.ShadowOffset.x);
    float right = effect.OutlineWidth + std::max(0.f, effect.ShadowOffset.x);
    float below = effect.OutlineWidth + std::max(0.f, -effect.ShadowOffset.y);
    float above = effect.OutlineWidth + std::max(0.f, effect.ShadowOffset.y);
    return {ink.x - left, ink.y - below, ink.width + left + right, ink.height + below + above};
}

// Letters sit on whole pixels, which keeps their feet sharp.
Vector2 BaselineInPixels(const TextState& text, size_t line, Vector2 scale) {
    Vector2 baseline = text.BaselineOf(line);
    return {baseline.x * scale.x, std::round(baseline.y * scale.y)};
}

}  // namespace

TextImages::~TextImages() {
    Clear();
}

void TextImages::Clear() {
    for (const Strip& strip : _strips)
        Atlas::Remove(strip.Slot);
    _strips.clear();
}

void TextImages::MoveTo(Vector2 onScreen) {
    constexpr float Rest = 0.01f;
    bool isFirst = _lastPlace == Vector2();
    bool rests = isFirst || (onScreen - _lastPlace).Length() < Rest;
    _lastPlace = onScreen;
    // The count starts at FramesUntilStill, so a new text is aligned from its first drawing. After
    // a move it needs two resting calls to get there again.
    _framesAtSamePlace = rests ? _framesAtSamePlace + 1 : 0;
}

bool TextImages::MustAlign(Vector2 pixelsPerUnit) const {
    // Compares with the scale really used, so pictures with room to grow or with a limited scale
    // are not aligned.
    return _framesAtSamePlace >= FramesUntilStill && IsClose(_scale, pixelsPerUnit, 0.001f);
}

bool TextImages::MustScale(Vector2 pixelsPerUnit) const {
    if (_strips.empty())
        return true;
    if (IsClose(_arrangedFor, pixelsPerUnit, 0.001f))
        return false;
    // Paint raises this counter. A text that finds the limit reached keeps its old pictures and
    // asks again at the next call.
    if (_framesAtSameSize >= FramesUntilStill)
        return Counters().TextsDrawn < RefreshesAFrame;
    // How much a growing text may be enlarged before it is drawn anew. For a shrinking one the atlas has smaller
    // copies.
    constexpr float Unnoticed = 1.15f;
    // Pictures arranged for 100 pixels a unit serve up to 115. At 116 a growing text gets new ones
    // for 145, which then last until about 166.
    return pixelsPerUnit.x > _arrangedFor.x * Unnoticed || pixelsPerUnit.y > _arrangedFor.y * Unnoticed;
}

std::vector<TextImages::Strip>& TextImages::StripsFor(TextState& text, Vector2 pixelsPerUnit, const TextEffect& effect,
                                                      const Colour& letters) {
    // Must be compared before the next lines overwrite the remembered values.
    bool isNew = _version != text.Version() || _colour != letters || _effect != effect;
    _version = text.Version();
    _colour = letters;
    _effect = effect;
    _framesAtSameSize = IsClose(pixelsPerUnit, _lastWanted, 0.0005f) ? _framesAtSameSize + 1 : 0;
    _lastWanted = pixelsPerUnit;
    // Read before Arrange, which empties the strips. A first arrangement gets the exact size,
    // although its size has not yet been seen to rest.
    bool isFirst = _strips.empty();
    if (MustScale(pixelsPerUnit)) {
        constexpr float RoomToGrow = 1.25f;
        bool isMoving = !isFirst && _framesAtSameSize < FramesUntilStill;
        Arrange(text, isMoving ? pixelsPerUnit * RoomToGrow : pixelsPerUnit);
    } else if (isNew) {
        // Only the content has changed, so the resolution stays, along with any room to grow.
        Arrange(text, _arrangedFor);
    }
    return _strips;
}

void TextImages::Arrange(TextState& text, Vector2 pixelsPerUnit) {
    Clear();
    const TextShape& shape = text.LaidOut();
    // Keeps an em at least half a pixel high and wide.
    float smallest = 0.5f / text.Size();
    // Remembers the wish and not the limited scale below. Otherwise a text at the limit would
    // never seem to match and would be arranged again and again.
    _arrangedFor = pixelsPerUnit;
    // The widest line and one em more, or two ems of height, must fit the largest side of a
    // picture.
    _scale = {std::clamp(pixelsPerUnit.x, smallest, LargestSide / ((shape.Width() + 1) * text.Size())),
              std::clamp(pixelsPerUnit.y, smallest, LargestSide / (2 * text.Size()))};

    Vector2 em = _scale * text.Size(), low, high;
    for (size_t line = 0; line < shape.Lines().size(); ++line) {
        Vector2 baseline = BaselineInPixels(text, line, _scale);
        Rect reach = ReachOf(shape, line, _effect);
        Vector2 lineLow{baseline.x + reach.x * em.x, baseline.y + reach.y * em.y};
        Vector2 lineHigh{lineLow.x + reach.width * em.x, lineLow.y + reach.height * em.y};
        // Measured from the top of the strip to the foot of this line: with the top at 500, a line
        // reaching down to 30 still joins, one reaching down to 10 starts a new strip. A strip
        // holds at least one line, however high that is.
        if (_strips.empty() || high.y - lineLow.y > StripHeight) {
            _strips.push_back({line, line, {}, 0});
            low = lineLow;
            high = lineHigh;
        }
        low = {std::min(low.x, lineLow.x), std::min(low.y, lineLow.y)};
        high = {std::max(high.x, lineHigh.x), std::max(high.y, lineHigh.y)};
        // Whole pixels with at least one to spare on each side: ink from 3.4 to 10.2 gives a strip
        // from 2 to 12. Place holds this in units of the text, so it is divided by the scale.
        float x = std::floor(low.x) - 1, y = std::floor(low.y) - 1;
        _strips.back().EndLine = line + 1;
        _strips.back().Place = {x / _scale.x, y / _scale.y, (std::ceil(high.x) + 1 - x) / _scale.x,
                                (std::ceil(high.y) + 1 - y) / _scale.y};
    }
}

Picture TextImages::Paint(TextState& text, const Strip& strip) const {
    // MustScale reads this to limit how many resting texts are drawn anew.
    ++Counters().TextsDrawn;
    const TextShape& shape = text.LaidOut();
    // Brings back the whole pixels that Arrange chose; dividing and multiplying by the scale may
    // have left them slightly off.
    Rect pixels{std::round(strip.Place.x * _scale.x), std::round(strip.Place.y * _scale.y),
                std::round(strip.Place.width * _scale.x), std::round(strip.Place.height * _scale.y)};

    // Cairo puts letters on whole columns only. With several columns a pixel they stand where they should.
    Vector2 em = _scale * text.Size();
    ColumnsAPixel columnsAPixel = em.x < 60 ? ColumnsAPixel::Four : ColumnsAPixel::One;
    int columns = static_cast<int>(columnsAPixel);
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, static_cast<int>(pixels.width) * columns,
                                                          static_cast<int>(pixels.height));
    cairo_t* canvas = cairo_create(surface);
    // The canvas has several columns for each pixel, so everything below can go on counting in
    // pixels.
    cairo_scale(canvas, columns, 1);
    for (size_t line = strip.FirstLine; line < strip.EndLine; ++line) {
        Vector2 baseline = BaselineInPixels(text, line, _scale);
        cairo_save(canvas);
        // Cairo counts downwards from the upper edge: in a strip from 2 to 50, a baseline at 12
        // lies 38 below the top.
        cairo_translate(canvas, baseline.x - pixels.x, pixels.Max().y - baseline.y);
        // From here one unit is an em, the measure in which the shape keeps its lines.
        cairo_scale(canvas, em.x, em.y);
        shape.Paint(canvas, line, _colour, _effect);
        cairo_restore(canvas);
    }
    cairo_destroy(canvas);
    Picture picture = PictureOf(surface, columnsAPixel);
    // Only now, since PictureOf takes the pixels from the surface.
    cairo_surface_destroy(surface);
    return picture;
}
