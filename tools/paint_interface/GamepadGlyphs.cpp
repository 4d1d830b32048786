/*
 * Turns short drawing texts into pictures of gamepad parts and of the two hands of the mouse
 * pointer. A caller takes entries from AllGamepadGlyphs and passes them one at a time to
 * PaintGamepadGlyph; the hands need no entry. Either way the texts become shapes through Drawn and
 * are laid on a Relief from back to front, so a later layer covers an earlier one.
 */
#include "GamepadGlyphs.h"

#include <string>

#include "Icons.h"
#include "Materials.h"

namespace {

constexpr uint32_t Cream = 0xFFF3D8, Gold = 0xFFC44A;

// The plates carry no leading "fill" or "line", because PaintGamepadGlyph puts either word before
// the same path.
constexpr const char* Disc = "O 32 32 28";
constexpr const char* Cross =
    "M 21 5 L 43 5 L 43 21 L 59 21 L 59 43 L 43 43 L 43 59 L 21 59 L 21 43 L 5 43 L 5 21 L 21 21 Z";
constexpr const char* Bumper = "R 4 9 84 46 13";
constexpr const char* Trigger = "M 5 60 L 5 32 C 5 12 14 4 32 4 L 60 4 C 78 4 87 12 87 32 L 87 60 Z";

// The width has to hold the plate and half of its 5 wide rim: the bumper ends at 4 + 84 = 88, so
// it needs 90.5 of its 92 pixels.
constexpr GamepadGlyph Glyphs[] = {
    {"DPad_Left", 64, Cross, "fill R 7 24 22 16 3", Gold},
    {"DPad_Right", 64, Cross, "fill R 35 24 22 16 3", Gold},
    {"DPad_Down", 64, Cross, "fill R 24 35 16 22 3", Gold},
    {"DPad_Up", 64, Cross, "fill R 24 7 16 22 3", Gold},
    {"LTrigger", 92, Trigger, "line 7.5 M 24 18 L 24 48 L 39 48 M 50 18 L 74 18 M 62 18 L 62 49", Cream},
    {"RTrigger", 92, Trigger,
     "line 7.5 M 21 49 L 21 18 L 29 18 C 43 18 43 34 29 34 L 21 34 M 30 34 L 41 49 M 50 18 L 74 18 M 62 18 L 62 49",
     Cream},
    {"LBumper", 92, Bumper,
     "line 7.5 M 24 17 L 24 46 L 39 46 M 54 18 L 54 46 L 62 46 C 75 46 75 31 62 31 L 54 31 M 62 31 C 72 31 72 18 62 "
     "18 L 51 18",
     Cream},
    {"RBumper", 92, Bumper,
     "line 7.5 M 21 46 L 21 18 L 29 18 C 42 18 42 33 29 33 L 21 33 M 30 33 L 40 46 M 54 18 L 54 46 L 62 46 C 75 46 75 "
     "31 62 31 L 54 31 M 62 31 C 72 31 72 18 62 18 L 51 18",
     Cream},
    {"LStick_Click", 64, Disc, "line 4 O 32 32 20 ; line 6.5 M 28 21 L 28 41 L 39 41", Cream},
    {"RStick_Click", 64, Disc,
     "line 4 O 32 32 20 ; line 6 M 26 44 L 26 22 L 32 22 C 41 22 41 33 32 33 L 26 33 M 32 33 L 39 44", Cream},
    {"Start", 64, Disc, "line 6 M 18 21 L 46 21 M 18 32 L 46 32 M 18 43 L 46 43", Cream},
    {"Select", 64, Disc, "fill R 16 17 23 19 2 ; cut R 21 22 13 9 0 ; cut R 23 25 27 23 2 ; fill R 26 28 23 19 2",
     Cream},
    {"North", 64, Disc, "line 8.5 M 19 16 L 32 33 L 45 16 M 32 32 L 32 49", 0xFFD24A},
    {"East", 64, Disc, "line 8 M 23 18 L 23 46 L 33 46 C 47 46 47 31 33 31 L 23 31 M 33 31 C 44 31 44 18 33 18 L 19 18",
     0xFF7A62},
    {"South", 64, Disc, "line 8 M 20 47 L 32 16 L 44 47 M 24 38 L 40 38", 0x9BE86A},
    {"West", 64, Disc, "line 8.5 M 19 16 L 45 48 M 45 16 L 19 48", 0x7CC4FF},
};

// The text may be a temporary that is gone before the shape is used, as in PaintHand, so the shape
// must not depend on it afterwards.
Relief::Shape Drawn(const std::string& drawing) {
    return ShapeOf({"", drawing.c_str()});
}

// A white glove with dark seams.
Picture PaintHand(const char* outline, const char* glove, const char* seams) {
    constexpr float Size = 24, Scale = Size / 64;
    auto small = [](const char* drawing) {
        // The shape is made once and kept in the closure. The scale has to be set before the shape
        // adds its path; it brings 64 units down to 24 pixels, so 32 lands at 12.
        return [shape = Drawn(drawing)](cairo_t* path) {
            cairo_scale(path, Scale, Scale);
            shape(path);
        };
    };
    Relief relief(Size, Size);
    relief.Lay(small(outline), Flat(Hex(0x2A160A)));
    relief.Lay(small(glove), Flat(Hex(Cream)));
    relief.Lay(small(seams), Flat(Hex(0x2A160A)));
    return relief.Finish();
}

}  // namespace

std::span<const GamepadGlyph> AllGamepadGlyphs() {
    return Glyphs;
}

Picture PaintGamepadGlyph(const GamepadGlyph& glyph) {
    constexpr Colour Dark = Hex(0x0A0402, 0.8f);
    Relief relief(glyph.Width, 64);
    // A string, since two plain character pointers could not be joined with +.
    std::string plate = glyph.Plate;
    relief.Blur(Drawn("line 5 " + plate), Dark, 1.5f, 1);
    relief.Lay(Drawn("fill " + plate), Enamel(Hex(0x2B1B12)));
    // Laid after the enamel because the line straddles the outline and hides the edge of the
    // filling.
    relief.Lay(Drawn("line 5 " + plate), Brass(), {2.5f, 2});
    // The mark goes in unchanged: it brings its own command words and may mix fills, lines and
    // cuts.
    relief.Lay(Drawn(glyph.Mark), Flat(Hex(glyph.MarkColour)));
    return relief.Finish();
}

// Takes with its fingertips, which are in the upper left.
Picture PaintOpenHand() {
    // Outline and glove follow the same strokes, 14 and 8 wide, which leaves a dark rim of 3 units
    // on either side. The palm keeps to that with radii 17 and 14, so change both texts together.
    return PaintHand(
        "line 14 M 34 38 L 9 15 M 37 34 L 23 8 M 43 34 L 40 8 M 48 38 L 54 17 M 32 44 L 9 41 ; fill O 41 43 17",
        "line 8 M 34 38 L 9 15 M 37 34 L 23 8 M 43 34 L 40 8 M 48 38 L 54 17 M 32 44 L 9 41 ; fill O 41 43 14",
        "line 2.5 M 33 48 C 37 44 42 45 44 50");
}

Picture PaintClosedHand() {
    return PaintHand("line 14 M 18 24 L 18 32 M 27 20 L 27 32 M 37 20 L 37 32 M 46 24 L 46 32 ; fill R 11 24 42 32 13",
                     "line 8 M 18 24 L 18 32 M 27 20 L 27 32 M 37 20 L 37 32 M 46 24 L 46 32 ; fill R 14 27 36 26 11",
                     "line 2.5 M 22.5 22 L 22.5 33 M 32 20 L 32 33 M 41.5 22 L 41.5 33 M 18 40 L 36 40");
}
