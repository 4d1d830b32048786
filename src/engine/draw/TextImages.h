#pragma once

#include <cstdint>
#include <vector>

#include "base/Math.h"
#include "engine/draw/Picture.h"
#include "engine/draw/TextShape.h"

class TextState;

// A text's pictures in the atlas, drawn for the size that it has on the screen. Long texts have several, of some lines
// each, so that only what is in sight is drawn.
class TextImages {
public:
    struct Strip {
        size_t FirstLine;
        size_t EndLine;
        // In the plane of the text's box.
        Rect Place;
        uint32_t Slot;
    };

    TextImages() = default;
    TextImages(const TextImages&) = delete;
    ~TextImages();

    // Where the strips lie. `pixelsPerUnit` tells how large the text is on the screen now, across and upwards: on a
    // tilted card it is less high. `letters` is their colour in the pictures.
    std::vector<Strip>& StripsFor(TextState& text, Vector2 pixelsPerUnit, const TextEffect& effect,
                                  const Colour& letters);
    // Draws a strip that is not in the atlas.
    Picture Paint(TextState& text, const Strip& strip) const;
    // True when the points of the pictures should fall onto pixels of the screen: at their exact size, and while the
    // text rests. Moving letters would jump from pixel to pixel.
    bool MustAlign(Vector2 pixelsPerUnit) const;
    // To be called at each drawing, with where the text's origin is now.
    void MoveTo(Vector2 onScreen);

private:
    static constexpr int FramesUntilStill = 2;

    bool MustScale(Vector2 pixelsPerUnit) const;
    void Clear();
    void Arrange(TextState& text, Vector2 pixelsPerUnit);

    std::vector<Strip> _strips;
    // Pixels a unit: in the pictures, what was asked for then, and what was asked for last.
    Vector2 _scale;
    Vector2 _arrangedFor;
    Vector2 _lastWanted;
    int _framesAtSameSize = 0;
    Vector2 _lastPlace;
    int _framesAtSamePlace = FramesUntilStill;

    uint32_t _version = 0;
    Colour _colour;
    TextEffect _effect;
};
