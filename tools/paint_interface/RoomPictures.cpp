/*
 * Paints the pictures of the game's rooms in code and returns them with their file names. A
 * painter function builds a Relief of its own in canvas units, lays shapes on it from the bottom
 * up, and calls Finish when the last layer is down; some then halve the result. Order is what
 * decides the look: shadows go before the thing that throws them, tints and shades before the
 * metal frames that cover their borders. The table near the end ties file names to painters, and
 * PaintRoomPictures walks it and runs those that are asked for.
 */
#include "RoomPictures.h"

#include <algorithm>
#include <cmath>

#include "Emblems.h"
#include "Icons.h"
#include "Materials.h"
#include "Shapes.h"

namespace {

// These are built before main runs, so whatever Wood and Hex read must be ready by then. Being at
// namespace scope, they can be used inside lambdas without a capture, as the planks in
// PaintTrunkFront do with OldWood.
const Substance DarkWood = Wood(Hex(0x20130C), Hex(0x46291A));
const Substance RedWood = Wood(Hex(0x3A1E10), Hex(0x764224));
const Substance CaseWood = Wood(Hex(0x55301A), Hex(0x9A6238));
const Substance OldWood = Wood(Hex(0x4A2C18), Hex(0x8C5A34));

// Brass multiplied by a gradient, so the markings and height of the brass stay while its hue runs
// from pale gold at y = 0 to dark orange at y = height. Pass the height of the canvas it is used
// on, and never 0. IsMetal stays false, so the result keeps this colour instead of mirroring a
// room.
Substance GoldOf(float height) {
    return {[=](float x, float y) {
                Grain grain = Brass().At(x, y);
                Colour warm = Lerp(Hex(0xB9741C), Hex(0xFFD468), 1 - y / height);
                grain.Tint = {warm.r * grain.Tint.r, warm.g * grain.Tint.g, warm.b * grain.Tint.b, 1};
                return grain;
            },
            0.4f};
}

// A board that points; the corners of its other end are bitten off.
Relief::Shape Arrow(float width, float height, float inset, bool isRight) {
    return [=](cairo_t* path) {
        // Cairo turns points into device space as they are added, so putting the old matrix back
        // at the end leaves the arrow in place and hands the caller its own coordinates again.
        cairo_matrix_t before;
        cairo_get_matrix(path, &before);
        if (!isRight) {
            // The left arrow is the right one with x replaced by width - x: at width 480 and inset
            // 0 the tip at 474 lands on 6.
            cairo_translate(path, width, 0);
            cairo_scale(path, -1, 1);
        }
        // The inset moves straight edges by itself, the tip by 1.5 times and the shoulders by half
        // of it. That keeps the band between two insets about equally wide along the slanted sides
        // too. For 4.5 the tip goes from 474 to 467.25.
        const float margin = 6 + inset, bite = 14, tip = 70;
        cairo_new_sub_path(path);
        // Centred on the corner itself and run backwards from a quarter turn to 0, the arc passes
        // through the inside of the board and so bites the corner off instead of rounding it. The
        // sub-path started before it keeps cairo from drawing a line to it from an earlier point.
        cairo_arc_negative(path, margin, margin, bite, 1.5707963, 0);
        cairo_line_to(path, width - tip - inset * 0.5f, margin);
        cairo_line_to(path, width - 6 - inset * 1.5f, height / 2);
        cairo_line_to(path, width - tip - inset * 0.5f, height - margin);
        cairo_arc_negative(path, margin, height - margin, bite, 4 * 1.5707963, 3 * 1.5707963);
        cairo_close_path(path);
        cairo_set_matrix(path, &before);
    };
}

// Shared with the table of parts, where GoldOf needs the same height for its gradient to span the
// whole arrow.
constexpr float ArrowHeight = 120;

Picture PaintArrow(bool isRight, const Substance& material) {
    constexpr float Width = 480, Height = ArrowHeight;
    Relief relief(Width, Height);
    auto outer = Arrow(Width, Height, 0, isRight), inner = Arrow(Width, Height, 4.5f, isRight);
    relief.Blur(outer, Shadow, 4, 3.5f);
    relief.Lay(inner, material);
    // Pale light is pushed down from the upper edge and darkness up from the lower one, which
    // makes the flat face look hollow. The brass comes afterwards and covers the border where both
    // are strongest.
    relief.Shade(inner, Hex(0xFFDFA0, 0.36f), 7, 4);
    relief.Shade(inner, Hex(0x0A0402, 0.55f), 7, -4);
    relief.Lay(Between(outer, inner), Brass(), {2.2f, 2.4f});
    for (float y : {30.f, Height - 30}) {
        // The nails belong at the blunt end, so their x is mirrored the same way as in Arrow: 32
        // or 448.
        const float nail = isRight ? 32 : Width - 32;
        relief.Blur(Disc(nail, y, 4), Shadow, 1.5f, 1);
        relief.Lay(Disc(nail, y, 5), Brass(), {3.5f, 3});
    }
    return relief.Finish().Halved();
}

// Hung on two chains; carries a question.
Picture PaintBoard() {
    constexpr float Width = 760, Height = 120;
    Relief relief(Width, Height);
    // Each side of the inner plaque is 5 further in, hence a width smaller by 22 instead of 12.
    // The gap between the two becomes the brass frame.
    auto outer = Plaque(6, 6, Width - 12, Height - 12, 16), inner = Plaque(11, 11, Width - 22, Height - 22, 16);
    relief.Blur(outer, Shadow, 5, 4);
    relief.Lay(inner, DarkWood);
    relief.Shade(inner, Hex(0xFFDFA0, 0.22f), 9, 5);
    relief.Shade(inner, Hex(0x0A0402, 0.6f), 8, -5);
    relief.Lay(Between(outer, inner), Brass(), {2.4f, 2.6f});
    return relief.Finish().Halved();
}

Picture PaintPost() {
    constexpr float Width = 56, Height = 460;
    Relief relief(Width, Height);
    // The box starts at 12 and is as high as the canvas, so its foot ends at 472, below the
    // picture. The post is cut off there and shows no lower edge.
    auto post = Box(11, 12, 34, Height, 6);
    relief.Blur(post, Shadow, 4, 2);
    // The coordinates are exchanged to turn the grain for an upright piece of wood.
    relief.Lay(post, {[](float x, float y) { return Wood(Hex(0x3E2414), Hex(0x7E4E2C)).At(y, x); }, 0.25f}, {7, 5});
    auto cap = Box(5, 5, 46, 14, 5);
    relief.Blur(cap, Shadow, 2, 2);
    relief.Lay(cap, Brass(), {4, 4});
    return relief.Finish().Halved();
}

// Mixes two samples of one parchment, at different scales, and calms them with the plain tint: the
// result is about 42% coarse, 23% fine and 35% tint. The shift by 400 keeps both samples from
// reading the same place near the origin. Height is 0, so paper gets its relief from the bevel
// alone.
Substance Sheet(Colour tint) {
    Substance parchment = Parchment(tint);
    return {[=](float x, float y) {
        Grain coarse = parchment.At(x * 0.33f, y * 0.33f), fine = parchment.At(x * 0.8f + 400, y * 0.8f);
        return Grain{Lerp(Lerp(coarse.Tint, fine.Tint, 0.35f), tint, 0.35f), 0};
    }};
}

// Centres a drawing on x, y. It is taken to be 64 units square: a size of 44 at 55, 54 gives a
// scale of 0.6875 and a corner at 33, 32.
Relief::Shape Sign(const char* drawing, float x, float y, float size) {
    return At(ShapeOf({"", drawing}), x - size / 2, y - size / 2, size / 64);
}

// A circle whose radius swings with three sines. Their factors 3, 5 and 7 must stay whole numbers,
// or the outline would not meet itself after a full turn. The swing stays within 2.1 times the
// wobble, so the wax seal reaches at most about 48.5 from its centre and fits its canvas.
Relief::Shape Blot(float x, float y, float radius, float wobble) {
    return [=](cairo_t* path) {
        for (int i = 0; i <= 72; i++) {
            double angle = i * 6.2831853 / 72,
                   reach = radius + wobble * (std::sin(3 * angle + 0.6) + 0.6 * std::sin(5 * angle + 2) +
                                              0.5 * std::sin(7 * angle));
            // With no current point on the path, cairo treats the first line as a move, which is
            // why none is written here.
            cairo_line_to(path, x + reach * std::cos(angle), y + reach * std::sin(angle));
        }
        cairo_close_path(path);
    };
}

Picture PaintWax() {
    Relief relief(110, 110);
    auto wax = Blot(55, 54, 43, 2.6f);
    relief.Blur(wax, Shadow, 5, 4);
    relief.Lay(wax, Enamel(Hex(0xA51F17)), {9, 7});
    // The negative height presses a round hollow into the wax; the lantern then rises again from
    // its floor.
    relief.Lay(Disc(55, 54, 31), Enamel(Hex(0x8E1812)), {4, -4});
    relief.Lay(Sign(Lantern, 55, 54, 44), Enamel(Hex(0xBE3226)), {2.6f, 2.6f});
    return relief.Finish();
}

// The centre and the size of the lantern are those of PaintWax, so the mark and the seal line up
// when drawn over each other at the same size. Change them together.
Picture PaintWaxPlace() {
    Relief relief(110, 110);
    std::vector<Relief::Shape> dots;
    for (int i = 0; i < 28; i++) {
        float angle = i * 6.2831853f / 28;
        dots.push_back(Disc(55 + 40 * std::cos(angle), 54 + 40 * std::sin(angle), 2));
    }
    relief.Lay(Together(dots), Flat(Hex(0x6B3F17, 0.85f)));
    relief.Lay(Sign(Lantern, 55, 54, 44), Flat(Hex(0x6B3F17, 0.25f)));
    return relief.Finish().Halved();
}

// A scroll hangs between two of these.
Picture PaintRod() {
    constexpr float Width = 1240, Height = 80;
    Relief relief(Width, Height);
    // The bevel of 20 nearly reaches the middle of a roll 46 high, which is what makes a flat box
    // look round.
    auto roll = Box(56, 16, Width - 112, 46, 20);
    relief.Blur(roll, Hex(0, 0.85f), 7, 6);
    relief.Lay(roll, Parchment(Hex(0xEBD6A8)), {20, 14});
    relief.Shade(roll, Hex(0x7A4718, 0.6f), 8, -6);
    for (float x : {34.f, Width - 34}) {
        // The test on x tells the left knob from the right one, so that each ball sits 10 further
        // out, at 24 and 1216. The neck of the left knob ends at 58 and overlaps the roll, which
        // starts at 56; y = 39 is the middle of the roll.
        auto knob = Together({Box(x - 24, 28, 48, 22, 6), Disc(x + (x < 100 ? -10 : 10), 39, 18)});
        relief.Blur(knob, Shadow, 4, 4);
        relief.Lay(knob, Brass(), {9, 9});
    }
    return relief.Finish();
}

Picture PaintScrollSheet() {
    constexpr float Width = 1120, Height = 760;
    Relief relief(Width, Height);
    // Upper and lower edges lie 30 outside the canvas, further than the shade's radius of 16. The
    // sheet thus seems to go on above and below, and just its sides look worn.
    auto sheet = Box(6, -30, Width - 12, Height + 60, 2);
    relief.Blur(sheet, Shadow, 4, 2);
    relief.Lay(sheet, Sheet(Hex(0xF3E3BE)), {1.5f, 0.8f});
    relief.Shade(sheet, Hex(0x7A4718, 0.7f), 16);
    // Two plaques 1.5 apart on every side leave a thin printed line.
    relief.Lay(Between(Plaque(24, 34, Width - 48, Height - 68, 14), Plaque(25.5f, 35.5f, Width - 51, Height - 71, 14)),
               Flat(Hex(0x6B3F17, 0.6f)));
    return relief.Finish();
}

// The number of a house, in blue enamel.
Picture PaintHouseNumber() {
    Relief relief(60, 44);
    auto outer = Box(4, 4, 52, 34, 7), inner = Box(7, 7, 46, 28, 5);
    relief.Blur(outer, Shadow, 3, 2.5f);
    relief.Lay(outer, Enamel(Hex(0xF3EAD2)), {2, 1.5f});
    relief.Lay(inner, Enamel(Hex(0x24487E)), {3, 2});
    return relief.Finish();
}

// Has the same boxes as PaintHouseNumber, so that one can take the place of the other without a
// jump. Keep the measures equal.
Picture PaintHouseNumberGold() {
    Relief relief(60, 44);
    auto outer = Box(4, 4, 52, 34, 7), inner = Box(7, 7, 46, 28, 5);
    relief.Blur(outer, Shadow, 3, 2.5f);
    relief.Lay(outer, Brass(), {2, 1.5f});
    relief.Lay(inner, Enamel(Hex(0xA51F17)), {3, 2});
    return relief.Finish();
}

Picture PaintAmountPlate() {
    Relief relief(110, 48);
    auto plate = Plaque(5, 5, 100, 36, 7);
    relief.Blur(plate, Shadow, 3, 2.5f);
    relief.Lay(plate, Parchment(Hex(0xF7E9C8)), {2, 1.5f});
    relief.Lay(Between(Plaque(8, 8, 94, 30, 7), Plaque(9, 9, 92, 28, 7)), Flat(Hex(0x6B3F17, 0.6f)));
    return relief.Finish();
}

Picture PaintShopSign() {
    constexpr float Width = 420, Height = 140;
    Relief relief(Width, Height);
    // The plaque leaves 8 above it but 12 below, room for the shadow that falls 4 down.
    auto outer = Plaque(8, 8, Width - 16, Height - 20, 16), inner = Plaque(13, 13, Width - 26, Height - 30, 16);
    relief.Blur(outer, Shadow, 5, 4);
    relief.Lay(inner, DarkWood);
    relief.Shade(inner, Hex(0xFFDFA0, 0.22f), 9, 5);
    relief.Shade(inner, Hex(0x0A0402, 0.6f), 8, -5);
    relief.Lay(Between(outer, inner), Brass(), {2.4f, 2.6f});
    return relief.Finish().Halved();
}

Picture PaintTable() {
    constexpr float Width = 960, Height = 540, Board = 90;
    Relief relief(Width, Height);
    for (int i = 0; i < 6; i++) {
        Substance wood = Wood(Hex(0x4A2A18), Hex(i % 2 ? 0x8A5632 : 0x7C4B2B));
        // Every board reads the wood at another place, 700 further along and 90 across, so that
        // neighbours don't repeat the same grain. Dividing by 1.6 makes the grain larger.
        auto shifted = [wood, i](float x, float y) { return wood.At(x / 1.6f + 700.f * i, y / 1.6f + 90.f * i); };
        // Six boards of 90 fill the height of 540. The 0.8 left free on both sides makes a gap of
        // 1.6 between boards, and their ends lie 20 outside the picture.
        relief.Lay(Box(-20, i * Board + 0.8f, Width + 40, Board - 1.6f, 2), {shifted, 0.3f}, {2.5f, 1.6f});
    }
    // A cloth with checks lies across it, a little askew.
    auto cloth = [](float inset) {
        return [=](cairo_t* path) {
            cairo_matrix_t before;
            cairo_get_matrix(path, &before);
            cairo_translate(path, 480, 270);
            cairo_rotate(path, -0.12);
            // At 400 either way from the centre, the ends of the cloth stay outside the picture
            // even when turned; just the long sides are seen.
            cairo_rectangle(path, -430 + inset, -400, 860 - 2 * inset, 800);
            cairo_set_matrix(path, &before);
        };
    };
    relief.Blur(cloth(0), Hex(0, 0.8f), 8, 4);
    relief.Lay(cloth(0), {[](float x, float y) {
                   // Undoes the turn and the shift of the cloth's path, so the checks run parallel
                   // to its edges. The angle 0.12 and the centre 480, 270 must be the same in both
                   // places.
                   float cosine = std::cos(0.12f), sine = std::sin(0.12f),
                         across = (x - 480) * cosine - (y - 270) * sine, along = (x - 480) * sine + (y - 270) * cosine;
                   // Rounding down matters left of and above the centre, where the values are
                   // negative: -10 gives -1, and so 1 after the mask. A plain cast would give 0
                   // and make the stripe around the centre twice as wide.
                   int column = (int)std::floor(across / 36) & 1, row = (int)std::floor(along / 36) & 1;
                   Colour paper = Hex(0xEFDDB8), half = Hex(0xC87A5C), full = Hex(0xA23426);
                   // Where no stripe runs the paper shows, one stripe gives the half tone and two
                   // crossing ones the full red.
                   Colour tint = column + row == 0 ? paper : column + row == 1 ? half : full;
                   float weave = 0.94f + 0.06f * std::sin(across * 3) * std::sin(along * 3);
                   return Grain{{tint.r * weave, tint.g * weave, tint.b * weave, 1}, 0};
               }},
               {1.5f, 1});
    relief.Lay(Box(0, 0, Width, Height, 0), {[](float x, float y) {
                   float away = std::hypot((x - Width * 0.5f) / Width, (y - Height * 0.4f) / Height * 0.85f) * 1.75f;
                   // Lamplight and darkness in one see-through layer: the sum is its opacity, the
                   // share of light its colour. In the middle the light is 0.10 and the dark 0, so
                   // the sum is never 0 there and the division holds. Far out it nears 0.9 and the
                   // wood still shows through.
                   float lit = 0.10f * std::exp(-5 * away * away), dark = 0.9f * (1 - std::exp(-1.1f * away * away));
                   return Grain{Lerp(Hex(0x0C0410), Hex(0xFFB050), lit / (lit + dark)).WithAlpha(lit + dark)};
               }});
    return relief.Finish();
}

// A sheet with uneven edges, turned about its own centre. The wear depends on nothing but the
// arguments, and it has to: Blur, Lay and Shade each run the shape anew and must get the same
// outline.
Relief::Shape Worn(float x, float y, float width, float height, float turn, float seed) {
    return [=](cairo_t* path) {
        cairo_matrix_t before;
        cairo_get_matrix(path, &before);
        cairo_translate(path, x + width / 2, y + height / 2);
        cairo_rotate(path, turn);
        cairo_translate(path, -width / 2, -height / 2);
        auto side = [&](float x0, float y0, float x1, float y1, float nx, float ny) {
            // Stops one step before the corner, which the next side adds as its first point. The
            // wear moves points by at most 1.6 across the side.
            for (int i = 0; i < 60; i++) {
                float share = i / 60.f,
                      wear = 0.9f * std::sin(share * 41 + seed) + 0.7f * std::sin(share * 97 + seed * 3);
                cairo_line_to(path, x0 + (x1 - x0) * share + nx * wear, y0 + (y1 - y0) * share + ny * wear);
            }
        };
        side(0, 0, width, 0, 0, 1);
        side(width, 0, width, height, 1, 0);
        side(width, height, 0, height, 0, 1);
        side(0, height, 0, 0, 1, 0);
        cairo_close_path(path);
        cairo_set_matrix(path, &before);
    };
}

Picture PaintNewspaper() {
    constexpr float Width = 1300, Height = 880;
    Relief relief(Width, Height);
    // From the bottom up: two sheets lie askew, the last one straight. That one, at index 2, also
    // gets brighter paper and a tighter shadow.
    float turns[] = {0.022f, -0.012f, 0};
    for (int i = 0; i < 3; i++) {
        auto sheet = Worn(34, 24, Width - 68, Height - 62, turns[i], i * 2.f + 1);
        relief.Blur(sheet, Hex(0x0A0402, i == 2 ? 0.55f : 0.8f), i == 2 ? 5 : 9, i == 2 ? 2 : 7);
        relief.Lay(sheet, Sheet(i == 2 ? Hex(0xF2E8D0) : Hex(0xD9CBAA)), {1.2f, 0.8f});
        relief.Shade(sheet, Hex(0x7A4718, 0.42f), 12);
    }
    // Folded once.
    relief.Lay(Box(34, 400, Width - 68, 80, 0), {[](float, float y) {
                   // The fold is at 440, the middle of the strip. Darkness of 0.20 just above it
                   // meets light of 0.30 just below. At the strip's borders, 40 away, both have
                   // faded below 0.01, so the strip itself can't be seen.
                   float fromFold = (y - 440) / 34;
                   return Grain{fromFold < 0 ? Hex(0x5A3A1A).WithAlpha(0.20f * std::exp(-fromFold * fromFold * 2.2f))
                                             : Hex(0xFFFFFF).WithAlpha(0.30f * std::exp(-fromFold * fromFold * 3))};
               }});
    return relief.Finish();
}

Picture PaintEmblem() {
    Relief relief(96, 96);
    relief.Lay(Sign(Lantern, 48, 48, 92), Flat(Hex(0x3A2110)));
    return relief.Finish();
}

// A leaf torn from a calendar.
Picture PaintLeaf() {
    Relief relief(130, 130);
    auto leaf = Worn(9, 8, 112, 112, 0.02f, 3);
    relief.Blur(leaf, Hex(0x0A0402, 0.6f), 4, 3);
    relief.Lay(leaf, Sheet(Hex(0xFFF8E6)), {1.2f, 0.8f});
    // Stays 1 inside the nominal edge of the leaf on its three sides, so the worn paper shows
    // around the red.
    relief.Lay([](cairo_t* path) { cairo_rectangle(path, 10, 9, 110, 20); }, Velvet(Hex(0xA23426)), {1, 0.8f});
    for (float x : {38.f, 92.f}) {
        relief.Lay(Disc(x, 19, 4), Flat(Hex(0x3A1008)));
    }
    return relief.Finish();
}

// Lines of small print that nobody can read.
Picture PaintPrint() {
    constexpr float Width = 720, Height = 72;
    Relief relief(Width, Height);
    std::vector<Relief::Shape> words;
    // A fixed seed gives the same words in every run. The multiplication is meant to wrap at 32
    // bits.
    uint32_t seed = 77;
    auto chance = [&] {
        seed = seed * 1664525 + 1013904223;
        // Uses the upper 24 bits, as the low bits of such a generator repeat quickly. A float
        // holds 24 bits exactly, so the result is at least 0 and always below 1.
        return (seed >> 8) / float(1 << 24);
    };
    for (int line = 0; line < 5; line++)
        for (float x = line ? 0 : 14; x < Width;) {
            float length = 8 + 34 * chance();
            // The last word is cut to end at the border, which also ends the loop, as x then
            // passes the width. Words are otherwise 8 to 42 long.
            if (x + length > Width)
                length = Width - x;
            words.push_back(Box(x, 3 + line * 14.f, length, 5, 2));
            x += length + 6;
        }
    relief.Lay(Together(words), Flat(Hex(0x3A2110, 0.30f)));
    return relief.Finish();
}

Picture PaintShopBoard() {
    constexpr float Width = 1000, Height = 150;
    Relief relief(Width, Height);
    auto outer = Plaque(8, 8, Width - 16, Height - 20, 18), inner = Plaque(13, 13, Width - 26, Height - 30, 18);
    relief.Blur(outer, Shadow, 5, 4);
    relief.Lay(inner, DarkWood);
    relief.Shade(inner, Hex(0xFFDFA0, 0.22f), 9, 5);
    relief.Shade(inner, Hex(0x0A0402, 0.6f), 8, -5);
    relief.Lay(Between(outer, inner), Brass(), {2.4f, 2.6f});
    return relief.Finish();
}

// A board of a shelf, with a rail of brass.
void LayBoard(Relief& relief, float x, float y, float width) {
    // The board takes 38 units downwards from y: its top, then the front, which overlaps it by 4,
    // then the rail on the front. Callers lay it last, to cover the lower borders of velvet, posts
    // and frames.
    relief.Blur(Box(x, y + 4, width, 40, 3), Hex(0, 0.9f), 9, 10);
    relief.Lay(Box(x, y, width, 16, 3), Wood(Hex(0x5A3520), Hex(0xA06A40)), {3, 2});
    relief.Lay(Box(x, y + 12, width, 26, 3), RedWood, {3, 3});
    relief.Lay(Box(x, y + 32, width, 5, 2), Brass(), {2, 2});
}

// Under a ware: its name on paper, its price on brass.
Picture PaintLabel() {
    constexpr float Width = 452, Height = 112;
    Relief relief(Width, Height);
    auto outer = Plaque(8, 6, Width - 16, Height - 18, 12), inner = Plaque(11.5f, 9.5f, Width - 23, Height - 25, 12);
    relief.Blur(outer, Shadow, 5, 4);
    relief.Lay(inner, DarkWood);
    relief.Shade(inner, Hex(0xFFDFA0, 0.2f), 8, 4);
    relief.Shade(inner, Hex(0x0A0402, 0.6f), 8, -4);
    relief.Lay(Between(outer, inner), Brass(Hex(0xD8C0A0)), {1.8f, 2});
    return relief.Finish().Halved();
}

// Velvet behind the wares makes them shine; a lamp of its own hangs over each.
void LayVelvet(Relief& relief, float x, float y, float width, float height, Colour velvet,
               std::initializer_list<float> lamps) {
    auto inner = Box(x, y, width, height, 3);
    relief.Lay(inner, Velvet(velvet));
    relief.Shade(inner, Hex(0x03070A, 0.85f), 26, 12);
    // The copy of the list in this lambda still points to the caller's numbers, which live only as
    // long as the call to LayVelvet. This material must not be kept for later.
    relief.Lay(inner, {[=](float atX, float atY) {
                   float light = 0;
                   for (float lamp : lamps) {
                       // The light is strongest a fifth of the way down the velvet and falls to
                       // about a quarter at 190 beside the lamp.
                       const float across = (atX - lamp) / 190, down = (atY - y - height * 0.2f) / (height * 0.75f);
                       light += std::exp(-across * across * 1.4f - down * down);
                   }
                   // Where lamps overlap their light adds up, so it is capped: no place gets more
                   // than 0.25 of the pale tint.
                   return Grain{Hex(0xE0E0A8, 0.25f * std::min(light, 1.f))};
               }});
}

const Colour SeaGreen = Hex(0x204E59);

// Three places in a row, in as many rows as the shelf is high.
Picture Shelf(float height, std::initializer_list<float> boards) {
    constexpr float Width = 1460;
    Relief relief(Width, height);
    relief.Lay(Box(0, 0, Width, height, 0), RedWood, {5, 4});
    relief.Lay(Between(Box(3, 3, Width - 6, height - 6, 2), Box(7, 7, Width - 14, height - 14, 2)), Brass(), {2, 2});
    // The boards must be given from top to bottom, since each row starts where the one before left
    // off.
    float top = 14;
    for (float board : boards) {
        // The lamps stand 460 apart and the posts midway between them, at 488 and 948. The velvet
        // runs 8 past the top of the board, so no gap opens between them.
        LayVelvet(relief, 14, top, Width - 28, board - top + 8, SeaGreen, {258, 718, 1178});
        for (float x : {488.f, 948.f}) {
            auto post = Box(x - 7, top, 14, board - top, 2);
            relief.Blur(post, Shadow, 5, 2);
            relief.Lay(post, RedWood, {4, 3});
        }
        LayBoard(relief, 0, board, Width);
        // The board takes 38 of these 106; the other 68 stay bare wood. With boards at 268 and
        // 642, the second row of velvet starts at 374.
        top = board + 106;
    }
    return relief.Finish().Halved();
}

Picture PaintShelves() {
    return Shelf(706, {268, 642});
}

// For phones, which show one row.
Picture PaintHighShelf() {
    return Shelf(460, {396});
}

// A wooden case that stands by itself.
Picture Case(float width, float height, Colour velvet) {
    Relief relief(width, height);
    relief.Lay(Box(0, 0, width, height, 0), CaseWood, {6, 5});
    LayVelvet(relief, 20, 20, width - 40, height - 44, velvet, {width / 2});
    relief.Lay(Between(Box(18, 18, width - 36, height - 40, 3), Box(22, 22, width - 44, height - 48, 2)), Brass(),
               {2, 2});
    // Both the velvet and the brass frame end lower than the top of this board, so it has to come
    // after them.
    LayBoard(relief, 0, height - 40, width);
    return relief.Finish().Halved();
}

Picture PaintCase() {
    return Case(460, 310, SeaGreen);
}

// The one that is lit: rays fan out behind the ware.
Picture PaintShowCase() {
    constexpr float Width = 710, Height = 440;
    Relief relief(Width, Height);
    relief.Lay(Box(0, 0, Width, Height, 0), CaseWood, {6, 5});
    // The layers follow Case, but the rays must go between the velvet and the brass, or they would
    // shine over the frame.
    LayVelvet(relief, 20, 20, Width - 40, Height - 44, Hex(0x3A2A66), {Width / 2});
    relief.Lay(
        Box(22, 22, Width - 44, Height - 60, 0), {[](float x, float y) {
            constexpr float Rays = 22;
            const float dx = x - Width / 2, dy = y - Height * 0.62f;
            // A whole number of rays makes the sine meet itself where the angle jumps from half a
            // turn to minus half a turn. The factor 3 and the clamp below turn the soft wave into
            // beams with short soft edges.
            const float wave = std::sin(std::atan2(dy, dx) * Rays), far = std::hypot(dx, dy) / 460;
            const float ray = std::clamp(wave * 3 + 0.5f, 0.f, 1.f) * 0.26f, glow = 0.7f * std::exp(-9 * far * far);
            return Grain{
                Lerp(Hex(0xFFD070), Hex(0xFFF0C0), glow).WithAlpha(std::min(1.f, ray * (1 - 0.6f * far) + glow))};
        }});
    relief.Lay(Between(Box(18, 18, Width - 36, Height - 40, 3), Box(22, 22, Width - 44, Height - 48, 2)), Brass(),
               {2, 2});
    LayBoard(relief, 0, Height - 40, Width);
    return relief.Finish().Halved();
}

Picture PriceTag(bool isOff) {
    constexpr float Width = 172, Height = 84;
    Relief relief(Width, Height);
    // One tag serves as outline, face and frame: at inset 4 it shrinks by 4 on every side. Below
    // it 10 units stay free for the shadow, above it 6.
    auto tag = [](float inset) {
        return Plaque(6 + inset, 6 + inset, Width - 12 - 2 * inset, Height - 16 - 2 * inset, 10);
    };
    relief.Blur(tag(0), Shadow, 4, 3);
    if (isOff)
        relief.Lay(tag(4), Wood(Hex(0x35261D), Hex(0x584236)));
    else
        relief.Lay(tag(4), GoldOf(Height));
    // A price that is off gets dull wood, darker brass and barely any light from above; the shape
    // stays the same, so both fit the same place.
    relief.Shade(tag(4), Hex(0xFFDFA0, isOff ? 0.12f : 0.5f), 6, 4);
    relief.Shade(tag(4), Hex(0x0A0402, 0.5f), 6, -4);
    relief.Lay(Between(tag(0), tag(4)), isOff ? Brass(Hex(0x8A7660)) : Brass(), {2, 2.2f});
    return relief.Finish().Halved();
}

Picture PaintPrice() {
    return PriceTag(false);
}

Picture PaintPriceOff() {
    return PriceTag(true);
}

// Glass over the most precious thing.
Picture PaintDome() {
    constexpr float Width = 240, Height = 300;
    Relief relief(Width, Height);
    auto bell = [](float inset) {
        return [=](cairo_t* path) {
            cairo_new_sub_path(path);
            // From half a turn to 0 cairo goes on through three quarters, which is over the top as
            // y points down. The inset leaves the lower edge at 268, so the bright rim has no line
            // there, and the foot covers that edge from 262 on.
            cairo_arc(path, 120, 116, 92 - inset, 3.14159265, 0);
            cairo_line_to(path, 212 - inset, 268);
            cairo_line_to(path, 28 + inset, 268);
            cairo_close_path(path);
        };
    };
    relief.Lay(bell(0), Flat(Hex(0xBFE6F4, 0.10f)));
    relief.Shade(bell(0), Hex(0xEAFBFF, 0.55f), 7);
    relief.Lay(Between(bell(0), bell(2.4f)), Flat(Hex(0xF4FDFF, 0.65f)));
    // Unlike the closed shapes, this one strokes itself, and cairo_stroke clears the path when
    // done. The angles put the gleam at the upper left of the glass.
    auto shine = [](cairo_t* path) {
        cairo_set_line_width(path, 11);
        cairo_arc(path, 120, 116, 72, 3.4, 4.1);
        cairo_stroke(path);
    };
    relief.Blur(shine, Hex(0xFFFFFF, 0.85f), 2);
    auto line = [](cairo_t* path) {
        cairo_set_line_width(path, 9);
        cairo_move_to(path, 46, 140);
        cairo_line_to(path, 46, 236);
        cairo_stroke(path);
    };
    relief.Blur(line, Hex(0xFFFFFF, 0.5f), 3);
    auto foot = Box(16, 262, 208, 24, 8);
    relief.Blur(foot, Shadow, 5, 4);
    relief.Lay(foot, RedWood, {6, 5});
    relief.Lay(Box(16, 262, 208, 6, 3), Brass(), {2, 2});
    auto knob = Disc(120, 18, 9);
    relief.Blur(knob, Shadow, 2, 2);
    relief.Lay(knob, Brass(), {7, 6});
    return relief.Finish().Halved();
}

Picture Drawer(bool isOn) {
    constexpr float Width = 300, Height = 100;
    Relief relief(Width, Height);
    auto box = Box(6, 5, Width - 12, Height - 14, 5), face = Box(14, 13, Width - 28, Height - 30, 4);
    // A drawer that is on gets a wider shadow that falls lower, so it seems pulled towards the
    // viewer. The negative bevel of the face sinks its panel in either state.
    relief.Blur(box, Shadow, isOn ? 8 : 3, isOn ? 7 : 2);
    relief.Lay(box, isOn ? OldWood : RedWood, {4, 4});
    relief.Lay(face, isOn ? OldWood : RedWood, {3, -3});
    auto card = Plaque(24, 20, Width - 48, Height - 44, 7);
    relief.Lay(card, Sheet(isOn ? Hex(0xFFF3D2) : Hex(0xCDB78C)), {1, 0.6f});
    relief.Lay(Between(Plaque(20, 16, Width - 40, Height - 36, 8), card), Brass(isOn ? Colour{} : Hex(0xB89870)),
               {2, 2});
    auto knob = Disc(Width / 2, Height - 15, 7);
    relief.Blur(knob, Shadow, 2, 2);
    relief.Lay(knob, Brass(), {6, 6});
    return relief.Finish().Halved();
}

Picture PaintDrawer() {
    return Drawer(false);
}

Picture PaintDrawerOn() {
    return Drawer(true);
}

// Boards by lamplight, behind the shelves.
Picture PaintWall() {
    constexpr float Width = 960, Height = 540, Board = 80;
    Relief relief(Width, Height);
    for (int i = 0; i < 12; i++) {
        Substance wood = Wood(Hex(0x2C180E), Hex(i % 2 ? 0x6A4027 : 0x5C3621));
        // The boards stand upright, so x and y are exchanged, and each one reads its own part of
        // the wood.
        auto turned = [wood, i](float x, float y) { return wood.At(y / 1.5f + 500.f * i, x / 1.5f + 70.f * i); };
        relief.Lay(Box(i * Board + 0.8f, -20, Board - 1.6f, Height + 40, 2), {turned, 0.3f}, {2.5f, 1.6f});
    }
    relief.Lay(Box(0, 0, Width, Height, 0), {[](float x, float y) {
                   float away = std::hypot((x - Width * 0.55f) / Width, (y - Height * 0.42f) / Height * 0.8f) * 1.7f;
                   float lit = 0.30f * std::exp(-3.5f * away * away), dark = 0.9f * (1 - std::exp(-1.0f * away * away));
                   return Grain{Lerp(Hex(0x0A0408), Hex(0xFFAA48), lit / (lit + dark)).WithAlpha(lit + dark)};
               }});
    return relief.Finish();
}

// Around a pack or a card that stands in a scene: what is turned has no smooth edges of its own.
Picture PaintWareRim() {
    constexpr float Size = 56;
    Relief relief(Size, Size);
    auto rim = Between(Box(13, 11, Size - 26, Size - 26, 2), Box(16.5f, 14.5f, Size - 33, Size - 33, 1));
    relief.Blur(rim, Hex(0x0A0408, 0.5f), 4, 3);
    relief.Lay(rim, Flat(Hex(0x2A1109)));
    return relief.Finish();
}

// One of the two pages, so much larger than its paper.
Relief::Shape BookPage(float side, float grow) {
    return [=](cairo_t* path) {
        // The spine is at 740, half the width of the book; a side of -1 mirrors the page to the
        // left. Growing moves the upper, lower and outer edges but not the spine, so the two pages
        // always meet there.
        auto x = [&](double away) { return 740 + side * away; };
        cairo_move_to(path, x(0), 39 - grow);
        cairo_curve_to(path, x(120), 7 - grow, x(330), 5 - grow, x(708 + grow), 19 - grow);
        cairo_line_to(path, x(708 + grow), 645 + grow);
        cairo_curve_to(path, x(330), 631 + grow, x(120), 635 + grow, x(0), 665 + grow);
        cairo_close_path(path);
    };
}

Picture PaintOpenBook() {
    constexpr float Width = 1480, Height = 690;
    Relief relief(Width, Height);
    relief.Lay(Box(0, 5, Width, Height - 8, 20), Flat(Hex(0x24120A)));
    relief.Lay(Box(5, 10, Width - 10, Height - 18, 16), Velvet(Hex(0x7C2A1C)));
    relief.Lay(Between(Box(10, 15, Width - 20, Height - 28, 13), Box(13, 18, Width - 26, Height - 34, 10)),
               Flat(Hex(0xE0AC5C)));
    const Substance paper = {[](float x, float) {
        constexpr std::pair<float, uint32_t> Shades[] = {
            {0, 0xA08050}, {0.18f, 0xF0DCAE}, {0.8f, 0xF3E2B8}, {1, 0xE3CB96}};
        // The cap just below 1 is what ends the search: the last entry is 1, so it is always
        // greater and the index stays inside. The entries must start at 0 and rise. For x = 1096
        // this is 0.5, between 0.18 and 0.8, and the part is about 0.52.
        const float away = std::min(std::abs(x - Width / 2) / 712, 0.999f);
        size_t i = 1;
        while (Shades[i].first <= away)
            i++;
        const float part = (away - Shades[i - 1].first) / (Shades[i].first - Shades[i - 1].first);
        return Grain{Lerp(Hex(Shades[i - 1].second), Hex(Shades[i].second), part)};
    }};
    // The leaves furthest out and down come first, so each nearer one covers them but for a strip
    // of 4. The darker copy, larger by 1.5, leaves a thin line around each.
    for (float below : {12.f, 8.f, 4.f}) {
        for (float side : {-1.f, 1.f}) {
            relief.Lay(At(BookPage(side, 1.5f), side * below, below, 1), Flat(Hex(0x6B4A28)));
            relief.Lay(At(BookPage(side, 0), side * below, below, 1), Flat(Hex(0xD9BF88)));
        }
    }
    for (float side : {-1.f, 1.f}) {
        relief.Lay(BookPage(side, 2), Flat(Hex(0x3A2110)));
        relief.Lay(BookPage(side, -2), paper);
    }
    return relief.Finish().Halved();
}

Picture PaintFootlight() {
    Relief relief(68, 46);
    // The radius is half the width, which makes the top a half circle. The box is 90 high in a
    // canvas of 46, so its lower end is never seen.
    auto dome = [](float grow) { return Box(5 - grow, 6 - grow, 58 + 2 * grow, 90, 29 + grow); };
    relief.Lay(dome(3), Flat(Hex(0x24120A)));
    relief.Lay(dome(0), Brass(), {14, 10});
    return relief.Finish();
}

// --- The trunk of the personal offer ---

void LayNails(Relief& relief, const std::vector<Vector2>& places) {
    std::vector<Relief::Shape> nails;
    for (const Vector2& place : places)
        nails.push_back(Disc(place.x, place.y, 4.5f));
    // All shadows go down before the nails, so that none falls on a neighbouring nail.
    relief.Blur(Together(nails), Shadow, 2, 2);
    relief.Lay(Together(nails), Brass(), {4, 4});
}

// Quilted, with light that comes out of the trunk.
Picture PaintTrunkLining() {
    constexpr float Width = 1616, Height = 590, Step = 93, LightX = 410, LightY = 560;
    Relief relief(Width, Height);
    relief.Lay(Box(0, 0, Width, Height, 0), Velvet(Hex(0x4E2452)));
    relief.Lay(Box(0, 0, Width, Height, 0), {[](float x, float y) {
                   auto seam = [](float along) {
                       // Distance to the nearest multiple of the step, in units. The darkness
                       // falls off within a few units of the seam.
                       const float at = std::abs(along / Step - std::round(along / Step)) * Step;
                       return std::exp(-at * at / 10);
                   };
                   // Two sets of slanted seams form the diamonds. Taking the greater one keeps
                   // crossings from getting darker than the seams.
                   const float seams = std::max(seam(x + y * 0.7f), seam(x - y * 0.7f));
                   return Grain{Hex(0x14061C, 0.6f * seams)};
               }});
    std::vector<Vector2> nails;
    for (int row = 0; row * Step / 1.4f < Height; row++) {
        // Nails sit where seams cross. Rows are Step / 1.4 apart, which the slope of 0.7 turns
        // into half a step, and odd rows start half a step in: 46.5 and 66.4 give sums of 93 and
        // 0. The 1.4 must stay twice the slope.
        for (float x = row % 2 ? Step / 2 : 0; x < Width; x += Step)
            nails.push_back({x, static_cast<float>(row) * Step / 1.4f});
    }
    LayNails(relief, nails);
    relief.Lay(Box(0, 0, Width, Height, 0), {[](float x, float y) {
                   constexpr float Rays = 13;
                   const float dx = x - LightX, dy = y - LightY, far = std::hypot(dx, dy) / 980;
                   const float ray = std::clamp(std::sin(std::atan2(dy, dx) * Rays) * 3 + 0.5f, 0.f, 1.f);
                   // Even between the rays 0.55 of the light remains, so they look like beams in a
                   // glow. This layer follows the nails, so the light falls on them as well.
                   const float light = std::exp(-3.2f * far * far) * (0.55f + 0.4f * ray);
                   return Grain{Lerp(Hex(0xE0607A), Hex(0xFFD890), std::exp(-7 * far * far)).WithAlpha(light)};
               }});
    relief.Shade(Box(0, 0, Width, Height, 0), Hex(0x0A020E, 0.8f), 50, 20);
    return relief.Finish().Halved();
}

// The wooden rim of the open lid; stretched, it fits any size.
Picture PaintTrunkLid() {
    constexpr float Width = 360, Height = 300;
    auto arch = [](float inset, float radius) {
        return [=](cairo_t* path) {
            constexpr double Quarter = 1.5707963;
            cairo_new_sub_path(path);
            cairo_arc(path, inset + radius, inset + radius, radius, 2 * Quarter, 3 * Quarter);
            cairo_arc(path, Width - inset - radius, inset + radius, radius, 3 * Quarter, 0);
            // The sides run 20 below the canvas, so the arch stays open at the bottom.
            cairo_line_to(path, Width - inset, Height + 20);
            cairo_line_to(path, inset, Height + 20);
            cairo_close_path(path);
        };
    };
    Relief relief(Width, Height);
    const auto rim = Between(arch(8, 110), arch(46, 78));
    relief.Blur(rim, Shadow, 7, 4);
    relief.Lay(rim, OldWood, {7, 6});
    // Insets and radii both add up to 124, as for the inner edge of the wood, so all three share
    // the centres of their corners. The brass is 6 wide and lies evenly astride that edge.
    relief.Lay(Between(arch(43, 81), arch(49, 75)), Brass(), {2.5f, 2.5f});
    return relief.Finish();
}

Picture PaintTrunkFront() {
    constexpr float Width = 1660, Height = 330, Planks = 4;
    Relief relief(Width, Height);
    for (int i = 0; i < Planks; i++) {
        auto shifted = [i](float x, float y) { return OldWood.At(x + 500.f * i, y + 70.f * i); };
        // Planks is a float, so the division keeps the half: each plank takes 82.5.
        relief.Lay(Box(-10, i * Height / Planks + 1, Width + 20, Height / Planks - 2, 2), {shifted, 0.3f}, {3, 2.5f});
    }
    std::vector<Vector2> nails;
    auto lay = [&](float x, float y, float width, float height) {
        auto band = Box(x, y, width, height, 2);
        relief.Blur(band, Shadow, 5, 4);
        relief.Lay(band, Brass(), {3, 3});
        // Nails are spread evenly at about 105 apart, half a gap from each end. A band of 330 gets
        // three, at 55, 165 and 275, which keeps them clear of the bands across the top and
        // bottom.
        const float length = std::max(width, height), count = std::round(length / 105);
        for (int i = 0; i < count; i++) {
            const float at = (static_cast<float>(i) + 0.5f) / count;
            nails.push_back(width > height ? Vector2(x + width * at, y + height / 2)
                                           : Vector2(x + width / 2, y + height * at));
        }
    };
    for (float x : {4.f, Width / 2 - 20, Width - 48})
        lay(x, 0, 44, Height);
    lay(0, 0, Width, 26);
    lay(0, Height - 26, Width, 26);
    // Nails are collected while the bands are laid and come last, so no later band hides one.
    LayNails(relief, nails);
    return relief.Finish().Halved();
}

// Paint is a plain function pointer, so an entry that needs arguments or halving is wrapped in a
// lambda without captures.
struct RoomPart {
    const char* File;
    Picture (*Paint)();
};
// The .jpg entries lay their material from edge to edge. Since that format holds no transparency,
// a picture with a see-through border has to be a .png.
const RoomPart Parts[] = {
    {"Drawer.png", PaintDrawer},
    {"DrawerOn.png", PaintDrawerOn},
    {"LampWall.jpg", PaintWall},
    {"Shelves.jpg", PaintShelves},
    {"HighShelf.jpg", PaintHighShelf},
    {"Case.jpg", PaintCase},
    {"ShowCase.jpg", PaintShowCase},
    {"WareRim.png", PaintWareRim},
    {"TrunkLining.jpg", PaintTrunkLining},
    {"TrunkLid.png", PaintTrunkLid},
    {"TrunkFront.jpg", PaintTrunkFront},
    {"Label.png", PaintLabel},
    {"Price.png", PaintPrice},
    {"PriceOff.png", PaintPriceOff},
    {"Dome.png", PaintDome},
    {"ShopBoard.png", PaintShopBoard},
    {"Print.png", [] { return PaintPrint().Halved(); }},
    {"Emblem.png", PaintEmblem},
    {"Leaf.png", PaintLeaf},
    {"ClothTable.jpg", PaintTable},
    {"Newspaper.png", [] { return PaintNewspaper().Halved(); }},
    {"ShopSign.png", PaintShopSign},
    {"HouseNumber.png", PaintHouseNumber},
    {"HouseNumberGold.png", PaintHouseNumberGold},
    {"AmountPlate.png", PaintAmountPlate},
    {"WaxSeal.png", PaintWax},
    {"WaxPlace.png", PaintWaxPlace},
    {"Rod.png", PaintRod},
    {"ScrollSheet.png", PaintScrollSheet},
    {"ArrowLeft.png", [] { return PaintArrow(false, RedWood); }},
    {"ArrowRight.png", [] { return PaintArrow(true, GoldOf(ArrowHeight)); }},
    {"HangingBoard.png", PaintBoard},
    {"Post.png", PaintPost},
    {"OpenBook.png", PaintOpenBook},
    {"Footlight.png", PaintFootlight},
};

}  // namespace

// An empty name paints the whole table, in its order. Otherwise the name must equal an entry
// exactly, with its ending but without the folder, and a name that isn't there gives an empty
// list. Nothing is kept between calls, so each call paints anew.
std::vector<PaintedFile> PaintRoomPictures(std::string_view file) {
    std::vector<PaintedFile> files;
    for (const RoomPart& part : Parts) {
        if (file.empty() || file == part.File)
            files.push_back({std::string("pictures/UI/Rooms/") + part.File, part.Paint()});
    }
    return files;
}
