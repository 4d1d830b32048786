#pragma once

#include <vector>

#include "Canvas.h"
#include "Chance.h"
#include "config/cards/CardSubtype.h"

// What lies behind the subject of a picture.
namespace Scenery {

struct Palette {
    Colour SkyAbove;
    Colour SkyBelow;
    Colour Light;
    Colour Land;
    Colour Accent;
    // The three shapes that stand between the hills. Views need none.
    std::vector<const char*> Landmarks;
    // Stars are out, in views only.
    bool IsNight = false;
};
const Palette& PaletteOf(CardSubtype attribute);

// The sky is that of the first attribute, the land that of the last one.
void PaintLandscape(Canvas& canvas, const ShapeBook& book, const Palette& sky, const Palette& land,
                    const Colours& colours, Chance& chance);
// For things: a table with a sheet of paper in a warm light.
void PaintTable(Canvas& canvas, const Palette& palette, Chance& chance);
// For deeds: light that bursts out of the middle.
void PaintBurst(Canvas& canvas, const Palette& palette, const Palette& other, Chance& chance);
void PaintVignette(Canvas& canvas);

}  // namespace Scenery
