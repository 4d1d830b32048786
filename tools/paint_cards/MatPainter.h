#pragma once

#include <string>
#include <vector>

#include "CardPainter.h"

// What is cut from paper on the mats of the board. Their tables are made by paint_interface.
namespace MatPainter {

struct Mat {
    const char* Name;
    Colour SkyAbove;
    Colour SkyBelow;
    Colour Water;
    Colour Light;
    // What stands on the shore, and the two large things near its ends.
    std::vector<const char*> Shore;
    std::vector<const char*> Landmarks;
    // The shapes that answer a tap: a large one, a small one, and one that stands there three times.
    std::vector<const char*> Props;
};
const std::vector<Mat>& AllMats();

// What the lanes lie on: a shore at dusk. The opponent's cards stand in the sky, the player's on the water.
Picture PaintField(const Mat& mat, const ShapeBook& book);
// Fills a square, with its feet on the lower edge.
Picture PaintProp(const Mat& mat, size_t index, const ShapeBook& book);

}  // namespace MatPainter
