/*
 * Paints what the stories lie on, with one function for each picture, and lists these functions
 * with names and borders in a constant table at the end. Each function makes a Relief of its own
 * and lays its layers from the lowest to the topmost, so the order of the calls decides what
 * covers what. The pictures share only helpers and measures, and can be painted in any order.
 * Borders depend on the measures inside the functions, so both have to change together.
 */
#include "StoryPictures.h"

#include <algorithm>
#include <cmath>

#include "Materials.h"
#include "Shapes.h"

namespace {

// Rises from 0 to 1 without a kink at either end, and stays level outside the range. Smooth(0,
// 0.14f, 0.07f) is half way: 0.25 * 2 = 0.5.
float Smooth(float from, float to, float at) {
    const float part = std::clamp((at - from) / (to - from), 0.f, 1.f);
    return part * part * (3 - 2 * part);
}

// Only the edge of the paper is seen of each leaf.
Substance PageEdges(bool isUpright) {
    // Repeats every 3 units, with 1.9 of light paper and 1.1 of dark gap.
    return {[=](float x, float y) {
        return Grain{std::fmod(isUpright ? x : y, 3.f) < 1.9f ? Hex(0xF3E2BD) : Hex(0xBFA276)};
    }};
}

// In white cloth, which takes any colour.
Picture Cover() {
    constexpr float Width = 120, Height = 100, Spine = 32;
    Relief relief(Width, Height);
    auto cover = Box(5, 4, Width - 10, Height - 10, 9);
    relief.Blur(cover, Hex(0, 0.8f), 4, 3);
    relief.Lay(cover, Flat(Hex(0xF4F4F4)), {2.4f, 2.2f});
    // The spine looks round by darkness alone: round is 0 at its edges and 1 in its middle, so the
    // black goes from 0.49 down to 0.04 and back.
    relief.Lay(Box(5, 4, Spine - 5, Height - 10, 8), {[](float x, float) {
                   const float round = std::sin((x - 5) / (Spine - 5) * 3.1416f);
                   return Grain{Hex(0x000000, 0.45f * (1 - round) + 0.04f)};
               }});
    return relief.Finish();
}

Picture Pages() {
    constexpr float Width = 60, Height = 60;
    Relief relief(Width, Height);
    auto pages = Box(4, 4, Width - 8, Height - 10, 5);
    relief.Blur(pages, Hex(0, 0.7f), 4, 3);
    relief.Lay(pages, PageEdges(true));
    relief.Shade(pages, Hex(0x4A2508, 0.6f), 3);
    return relief.Finish();
}

// Around the spine.
Picture Clasp() {
    Relief relief(34, 16);
    relief.Blur(Box(2, 3, 30, 8, 1), Shadow, 2, 2);
    relief.Lay(Box(2, 3, 30, 8, 1), Brass(), {3, 2.6f});
    return relief.Finish();
}

// One half, from the buckle outwards to the left.
Picture Strap() {
    constexpr float Width = 226, Height = 60, Top = 9, Broad = 38;
    Relief relief(Width, Height);
    // Ends at 249, beyond the picture's 226, so that the side towards the buckle is cut straight,
    // without round corners.
    auto leather = Box(3, Top, Width + 20, Broad, 4);
    relief.Blur(leather, Hex(0, 0.85f), 5, 5);
    relief.Lay(leather, {[](float, float y) { return Grain{Lerp(Hex(0x8E5633), Hex(0x3C1D0E), (y - Top) / Broad)}; }},
               {3, 2});
    std::vector<Relief::Shape> stitches;
    // Stitches of 7 with gaps of 4. The last one starts at 219 and ends at 226, just at the edge
    // of the picture.
    for (float x = 10; x < Width; x += 11) {
        stitches.push_back(Box(x, Top + 5, 7, 2, 1));
        stitches.push_back(Box(x, Top + Broad - 7, 7, 2, 1));
    }
    relief.Lay(Together(stitches), Flat(Hex(0xE0B070, 0.85f)));
    return relief.Finish();
}

Picture Buckle() {
    constexpr float Width = 82, Height = 78;
    Relief relief(Width, Height);
    auto frame = Between(Box(6, 4, 70, 66, 12), Box(19, 18, 44, 38, 7));
    relief.Blur(Box(6, 4, 70, 66, 12), Hex(0, 0.8f), 4, 4);
    // Leather seen through the frame. It reaches some units under the metal on all sides, so no
    // gap shows at the opening, and has to be laid before the frame.
    relief.Lay(Box(14, 12, 54, 50, 7), Flat(Hex(0x5C3019)));
    relief.Lay(frame, Brass(), {5, 5});
    relief.Blur(Box(12, 33, 48, 8, 4), Shadow, 2, 2);
    relief.Lay(Box(12, 33, 48, 8, 4), Brass(Hex(0xFFE9B8)), {3, 3});
    return relief.Finish();
}

// What the fold of a book or card leaves in the dark, at the right edge.
void ShadeFold(Relief& relief, const Relief::Shape& page, float width, float reach) {
    // Laid over the whole page, but clear up to width - reach. For a width of 300 and a reach of
    // 120 it starts at 180, and at 240 near is 0.5, which gives 0.62 * 0.25 = 0.155.
    relief.Lay(page, {[=](float x, float) {
                   const float near = Smooth(width - reach, width, x);
                   return Grain{Hex(0x4A240E, 0.62f * near * near)};
               }});
}

// The left half of an open book.
Picture Leaf() {
    constexpr float Width = 300, Height = 240;
    Relief relief(Width, Height);
    // Board, block and page all end beyond the right edge of the picture, so their round corners
    // there are cut off and the two halves can meet in a straight fold.
    auto board = Box(8, 6, Width + 40, Height - 20, 13);
    relief.Blur(board, Hex(0, 0.9f), 6, 6);
    relief.Lay(board, {[](float, float y) { return Grain{Lerp(Hex(0x35704A), Hex(0x1C4229), y / Height)}; }}, {3, 2});
    auto corners = Together({Box(5, 3, 58, 58, 10), Box(5, Height - 69, 58, 58, 10)});
    relief.Blur(corners, Shadow, 3, 3);
    relief.Lay(corners, Brass(), {5, 5});
    auto block = Box(24, 20, Width + 40, Height - 44, 6);
    relief.Blur(block, Shadow, 3, 2);
    // The page laid on top starts at 34 and ends at 204 downwards, the block at 24 and 216, so 10
    // units of page edges stay visible at the left and 12 below.
    relief.Lay(block, PageEdges(false));
    auto page = Box(34, 18, Width + 40, Height - 54, 7);
    relief.Blur(page, Hex(0x2A1206, 0.6f), 3, 2);
    relief.Lay(page, Parchment(Hex(0xF3E3BE)), {1, 0.6f});
    relief.Shade(page, Hex(0x6B3D1A, 0.45f), 16);
    ShadeFold(relief, page, Width, 120);
    return relief.Finish();
}

// The left page of a card that is folded in the middle.
Picture MenuCard() {
    constexpr float Width = 260, Height = 200;
    Relief relief(Width, Height);
    // The same sheet, smaller by inset on each side. Two of them make a line: insets 17 and 19
    // leave one 2 wide. The radius shrinks with the inset but never below 2.
    auto sheet = [](float inset) {
        return Box(8 + inset, 6 + inset, Width - 16 - 2 * inset, Height - 20 - 2 * inset, std::max(9 - inset / 2, 2.f));
    };
    relief.Blur(sheet(0), Hex(0, 0.9f), 6, 6);
    relief.Lay(sheet(0), Parchment(Hex(0xF3E3BE)), {1.5f, 1});
    relief.Shade(sheet(0), Hex(0x6B3D1A, 0.5f), 18);
    relief.Lay(Between(sheet(17), sheet(19)), Flat(Hex(0xB8863C)));
    relief.Lay(Between(sheet(24), sheet(25)), Flat(Hex(0xB8863C, 0.6f)));
    ShadeFold(relief, sheet(0), Width - 8, 90);
    return relief.Finish();
}

// ---- A piece that fits into the next one: 419 x 368, with a knob at its right. Shown at twice the size. ----

constexpr float PieceWidth = 419, PieceHeight = 368, Knob = 29, KnobHeight = 125, PieceRoom = 480;

// The knob's circle has to meet the edge at Half above and below its centre: Out is the root of 29
// * 29 - 15 * 15, about 24.82, and Angle is pi less the arcsine of 15 / 29. Both must be worked
// out again if Knob or Half changes. The left edge has the same round as a notch, 414 further
// left, so pieces fit when set 414 apart. The knob ends at about 473, within PieceRoom.
Relief::Shape Piece() {
    return [](cairo_t* path) {
        // Where the round of the knob leaves the straight edge.
        constexpr double Half = 15, Out = 24.82, Angle = 2.597;
        cairo_new_sub_path(path);
        cairo_line_to(path, 5, 5);
        cairo_line_to(path, PieceWidth, 5);
        cairo_line_to(path, PieceWidth, KnobHeight - Half);
        cairo_arc(path, PieceWidth + Out, KnobHeight, Knob, -Angle, Angle);
        cairo_line_to(path, PieceWidth, PieceHeight - 5);
        cairo_line_to(path, 5, PieceHeight - 5);
        cairo_line_to(path, 5, KnobHeight + Half);
        cairo_arc_negative(path, 5 + Out, KnobHeight, Knob, Angle, -Angle);
        cairo_close_path(path);
    };
}

// Strokes the outline itself instead of leaving a path, with half of the thickness on either side
// of it. That is why the outline keeps 5 away from the picture's edges: a line of 7 needs 3.5.
Relief::Shape PieceEdge(double thick) {
    return [=](cairo_t* path) {
        Piece()(path);
        cairo_set_line_width(path, thick);
        cairo_set_line_join(path, CAIRO_LINE_JOIN_ROUND);
        cairo_stroke(path);
    };
}

Picture PieceMask() {
    Relief relief(PieceRoom, PieceHeight);
    relief.Lay(Box(-9, -9, PieceRoom + 20, PieceHeight + 20, 0), Flat(Hex(0x000000)));
    relief.Lay(Piece(), Flat(Hex(0xFFFFFF)));
    return relief.Finish();
}

Picture PieceFrame() {
    Relief relief(PieceRoom, PieceHeight);
    relief.Blur(PieceEdge(5), Hex(0, 0.9f), 4, 2);
    relief.Lay(PieceEdge(7), Flat(Hex(0x2A140A)));
    // Narrower than the dark line below it, which stays visible as a rim of 1.2 on both sides.
    relief.Lay(PieceEdge(4.6), Brass(), {2, 2});
    return relief.Finish();
}

// ---- Others ----

// Along the road from chapter to chapter.
template <bool isLit>
Picture RoadLamp() {
    // The state is a template argument because the table calls its functions without any.
    Relief relief(28, 28);
    if (isLit)
        relief.Blur(Disc(14, 14, 7), Hex(0xFFB84D, 0.9f), 5);
    relief.Lay(Disc(14, 14, 8), Flat(isLit ? Hex(0x2A1208) : Hex(0x1A0E16)));
    relief.Lay(Disc(14, 14, 6), Flat(isLit ? Hex(0xFFD66A) : Hex(0x6B5566)), {3, 2});
    return relief.Finish();
}

// On the way over a map, in white.
Picture Step() {
    Relief relief(24, 24);
    relief.Blur(Disc(12, 12, 8), Hex(0x1A0A06, 0.8f), 2, 1.5f);
    relief.Lay(Disc(12, 12, 8), Flat(Hex(0xFFFFFF)), {2.5f, 1.6f});
    return relief.Finish();
}

// White light around a coin, which has half its width.
Picture Halo() {
    constexpr float Size = 160;
    Relief relief(Size, Size);
    // Reach is 0 in the centre and 1 at the middle of each side. The first factor keeps the place
    // of the coin empty, up to nearly half way; from there the light fades. At a reach of 0.75
    // near is 0.5, and the alpha about 0.18.
    relief.Lay(Box(-9, -9, Size + 18, Size + 18, 0), {[](float x, float y) {
                   const float reach = std::hypot(x - Size / 2, y - Size / 2) / (Size / 2);
                   const float near = std::clamp((1 - reach) / 0.5f, 0.f, 1.f);
                   return Grain{Hex(0xFFFFFF, Smooth(0.43f, 0.5f, reach) * near * near * (0.45f + 0.55f * near))};
               }});
    return relief.Finish();
}

// Warm light around something with corners, which begins 70 inside it.
Picture Shine() {
    constexpr float Size = 200, Reach = 70, Radius = 14;
    Relief relief(Size, Size);
    // Measures the distance to a square that is rounded by Radius and reaches 30 from the centre.
    // Inside it the light is full, and it ends 70 further out. From 84 to 116 the distance along
    // an axis is 0, so the borders of 90 stretch only a part that doesn't change.
    relief.Lay(Box(-9, -9, Size + 18, Size + 18, 0), {[](float x, float y) {
                   const float half = Size / 2 - Reach - Radius;
                   const float right = std::max(std::abs(x - Size / 2) - half, 0.f);
                   const float up = std::max(std::abs(y - Size / 2) - half, 0.f);
                   const float near = std::clamp(1 - (std::hypot(right, up) - Radius) / Reach, 0.f, 1.f);
                   return Grain{Lerp(Hex(0xFF8A18), Hex(0xFFE0A0), near * near).WithAlpha(near * std::sqrt(near))};
               }});
    return relief.Finish();
}

// Below what is said in a film, however bright that is. Stretched over its width.
Picture Subtitles() {
    constexpr float Width = 240, Height = 150;
    Relief relief(Width, Height);
    // Distance to the nearer side as a part of the width, at most 0.5. The dark is full from 0.14,
    // or 33.6 units; the gold lines only begin at 14.4 and are full at 67.2, so they fade out
    // before the dark does.
    auto near = [](float x) { return std::min(x, Width - x) / Width; };
    relief.Lay(Box(-9, 1, Width + 18, Height - 2, 0),
               {[=](float x, float) { return Grain{Hex(0x140A12, 0.9f * Smooth(0, 0.14f, near(x)))}; }});
    relief.Lay(Together({Box(-9, 0, Width + 18, 2.5f, 0), Box(-9, Height - 2.5f, Width + 18, 2.5f, 0)}),
               {[=](float x, float) { return Grain{Hex(0xD9A441, Smooth(0.06f, 0.28f, near(x)))}; }});
    return relief.Finish();
}

constexpr Vector4 None = {0, 0, 0, 0};
// Name, border in units, and painter. Borders have to enclose what must not be stretched: in Leaf
// the brass corners end at 63, within 70, and 120 is the reach of the fold's shade. Cover's 38
// holds the spine of 32.
constexpr Part Parts[] = {
    {"Story/Cover", {38, 20, 20, 20}, Cover},
    {"Story/Pages", {18, 18, 18, 18}, Pages},
    {"Story/Clasp", None, Clasp},
    {"Story/Strap", None, Strap},
    {"Story/Buckle", None, Buckle},
    {"Story/Leaf", {70, 76, 120, 70}, Leaf},
    {"Story/MenuCard", {60, 60, 90, 60}, MenuCard},
    {"Story/PieceMask", None, PieceMask},
    {"Story/PieceFrame", None, PieceFrame},
    {"Story/RoadLamp", None, RoadLamp<true>},
    {"Story/RoadLampOut", None, RoadLamp<false>},
    {"Story/Step", None, Step},
    {"Story/Halo", None, Halo},
    {"Story/Shine", {90, 90, 90, 90}, Shine},
    {"Subtitles", None, Subtitles},
};

}  // namespace

std::span<const Part> StoryParts() {
    return Parts;
}
