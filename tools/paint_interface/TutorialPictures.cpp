/*
 * Paints the pictures of the hints and of the intro's scroll, and hands them over in memory
 * together with the paths they belong at; writing is left to the caller. Each painter works on a
 * Relief of its own, from the lowest layer to the topmost. Pictures that are filled up to their
 * edges go to JPEG, which has no transparency, the others to PNG.
 */
#include "TutorialPictures.h"

#include "Emblems.h"
#include "Materials.h"
#include "Shapes.h"

namespace {

constexpr uint32_t Wax = 0xA3261B, Ink = 0x4A2A12;

// Points down. The dark rim keeps it apart from gold buttons.
Picture PaintArrow() {
    Relief relief(100, 100);
    auto outer = ShapeOf({"", "fill M 32 8 L 50 16 L 68 8 L 68 46 L 90 46 L 50 93 L 10 46 L 32 46 Z"});
    auto inner = ShapeOf({"", "fill M 37 16 L 50 22 L 63 16 L 63 51 L 79 51 L 50 85 L 21 51 L 37 51 Z"});
    relief.Blur(outer, Hex(0x0A0402), 3);
    relief.Blur(outer, Hex(0x0A0402), 1.5f);
    relief.Lay(outer, Brass(), {2.5f, 2.5f});
    relief.Lay(inner, Enamel(Hex(0xFFC933)), {8, 4});
    return relief.Finish();
}

Picture PaintSheet() {
    Relief relief(480, 400);
    auto page = Box(-4, -4, 488, 408, 0);
    relief.Lay(page, Parchment(Hex(0xF3E0B4)));
    relief.Shade(page, Hex(0x7A4514, 0.7f), 26);
    relief.Lay(Between(Plaque(24, 44, 432, 312, 14), Plaque(27, 47, 426, 306, 14)), Flat(Hex(Ink)));
    relief.Lay(Between(Plaque(32, 52, 416, 296, 14), Plaque(33, 53, 414, 294, 14)), Flat(Hex(Wax)));
    relief.Blur(Disc(240, 205, 80), Hex(0xFFC23C), 26);
    relief.Lay(Between(Disc(240, 200, 124), Disc(240, 200, 121.5f)), Flat(Hex(Ink)));
    // Moves the point 32, 31 of the lantern to 240, 200, the centre of the ring, whatever the
    // scale: the offset has to use the same 3.4.
    relief.Lay(At(ShapeOf({"", Lantern}), 240 - 32 * 3.4, 200 - 31 * 3.4, 3.4), Flat(Hex(Ink)));
    for (float x : {74.f, 406.f})
        relief.Lay(At(ShapeOf(FindIcon("Diamond")), x - 19, 181, 0.6), Flat(Hex(Wax)));
    return relief.Finish();
}

Picture PaintRoll() {
    Relief relief(128, 256);
    relief.Lay(Box(-4, -4, 136, 264, 0), Parchment(Hex(0xF3E0B4)));
    // The sides lie 60 outside the picture, so only the top and bottom edges are darkened within
    // it.
    relief.Shade(Box(-60, -2, 248, 260, 0), Hex(0x7A4514, 0.8f), 18);
    return relief.Finish();
}

Picture PaintSeal() {
    Relief relief(128, 128);
    relief.Lay(Box(0, 0, 128, 128, 0), Enamel(Hex(Wax)));
    relief.Shade(Disc(64, 64, 52), Hex(0, 0.55f), 6, 2);
    auto sign = At(ShapeOf({"", Lantern}), 64 - 32 * 1.5, 64 - 31 * 1.5, 1.5);
    relief.Blur(sign, Shadow, 1.5f, 2);
    relief.Lay(sign, Brass(), {2, 2});
    return relief.Finish();
}

Picture PaintHalo() {
    Relief relief(256, 112);
    // A wide glow and a tight one on top, which makes the light stronger near the box. The margin
    // of 32 around the box leaves them room.
    for (float radius : {11.f, 5.f})
        relief.Blur(Box(32, 32, 192, 48, 20), Colour::White, radius);
    return relief.Finish();
}

}  // namespace

std::vector<PaintedFile> PaintTutorialPictures() {
    // Shared by both medals, which differ only in their colour.
    const char* exclamationMark = "line 12 M 32 9 L 32 35 ; fill O 32 54 7.5";
    return {{"pictures/UI/Tutorial/Arrow.png", PaintArrow()},
            {"pictures/UI/Tutorial/Marker.png", PaintMedal({{"", exclamationMark}, 0x1C7ED6})},
            {"pictures/UI/Tutorial/Warning.png", PaintMedal({{"", exclamationMark}, 0xD9480F})},
            {"pictures/UI/Tutorial/Sheet.jpg", PaintSheet()},
            {"pictures/UI/Tutorial/Roll.jpg", PaintRoll()},
            {"pictures/UI/Tutorial/Seal.jpg", PaintSeal()},
            {"pictures/UI/Tutorial/Halo.png", PaintHalo()}};
}
