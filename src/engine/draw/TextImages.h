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

    // Chooses the scale and answers where the strips lie.
    std::vector<Strip>& StripsFor(TextState& text, float pixelsPerUnit, const TextEffect& effect);
    // Draws a strip that is not in the atlas.
    static Picture Paint(TextState& text, const Strip& strip, float scale, const TextEffect& effect);

    static bool HasOwnColours(const TextShape& shape, const TextEffect& effect);

    // Pixels a unit of the present pictures.
    float Scale() const { return _scale; }
    // At this scale each point of the picture is one pixel of the screen.
    bool IsExactFor(float pixelsPerUnit) const;

private:
    bool MustScale(float pixelsPerUnit);
    void Clear();
    void Arrange(TextState& text, float pixelsPerUnit, const TextEffect& effect);

    std::vector<Strip> _strips;
    float _scale = 0;
    float _lastWanted = 0;
    int _framesStill = 0;

    uint32_t _version = 0;
    Colour _colour;
    TextEffect _effect;
};
