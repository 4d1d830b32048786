/*
 * Paints the pieces of the menus and lists them in a table, together with the borders that stay
 * fixed when a piece is stretched. A painter makes a Relief in its own units, with y downwards,
 * and puts layers on it from the bottom up: Blur for shadows and halos, Lay for material, Shade
 * for light or dark along the inside of an edge. Later layers lie over earlier ones, so the order
 * of the calls matters. Finish turns the result into a Picture. AllParts hands out the table,
 * while PaintBackground stands apart from it.
 */
#include "Parts.h"

#include <algorithm>
#include <cmath>

#include "Icons.h"
#include "Materials.h"
#include "Shapes.h"

namespace {

const Substance DarkWood = Wood(Hex(0x20130C), Hex(0x46291A));
const Substance RedWood = Wood(Hex(0x3A1E10), Hex(0x764224));

// ---- Buttons ----

enum class State { Normal, Lit, Down, Off };

// Light that falls on the upper half of a convex plate.
void Gleam(Relief& relief, const Relief::Shape& plate, State state) {
    // A pressed or disabled plate gets darkness along its upper edge in place of light, so that it
    // looks hollow. The last argument of Shade picks the edge: positive for the upper one,
    // negative for the lower one, which is darkened in every state.
    if (state == State::Down || state == State::Off)
        relief.Shade(plate, Hex(0x0A0402, state == State::Down ? 0.85f : 0.4f), 7, 5);
    else
        relief.Shade(plate, Hex(0xFFDFA0, state == State::Lit ? 0.75f : 0.34f), 6, 4);
    relief.Shade(plate, Hex(0x0A0402, 0.55f), 6, -4);
}

// Pressed material keeps its hue at 0.8 of its brightness. Disabled material goes three quarters
// of the way to grey and then down to 0.75. A tint of (1, 0.5, 0) has a grey of 0.575, so it
// becomes (0.8, 0.4, 0) when pressed and about (0.51, 0.42, 0.32) when disabled. The height of the
// grain stays as it was.
Substance Faded(const Substance& material, State state) {
    if (state == State::Normal || state == State::Lit)
        return material;
    return {[=](float x, float y) {
                Grain grain = material.At(x, y);
                float grey = 0.3f * grain.Tint.r + 0.55f * grain.Tint.g + 0.15f * grain.Tint.b;
                float part = state == State::Off ? 0.75f : 0, dark = state == State::Off ? 0.75f : 0.8f;
                grain.Tint = Lerp(grain.Tint, {grey, grey, grey, 1}, part);
                grain.Tint = {grain.Tint.r * dark, grain.Tint.g * dark, grain.Tint.b * dark, 1};
                return grain;
            },
            material.Gloss, material.IsMetal};
}

// The rim is what is left between the two shapes, so `inner` has to lie within `outer`. Shadow and
// halo come first because they also spread under the plate, which must cover them. A pressed
// button keeps the rim of a normal one, so that only the plate inside seems to sink.
void PaintPlate(Relief& relief, const Relief::Shape& outer, const Relief::Shape& inner, const Substance& filling,
                State state) {
    relief.Blur(outer, Shadow, 3, 2.5f);
    if (state == State::Lit)
        relief.Blur(outer, Hex(0xFFC860, 0.9f), 3.5f);
    relief.Lay(inner, Faded(filling, state));
    Gleam(relief, inner, state);
    relief.Lay(Between(outer, inner), Faded(Brass(), state == State::Down ? State::Normal : state), {2.2f, 2.4f});
}

// The plate is 190 by 74 and its filling 181 by 65, which leaves a rim of 4.5 all round. Gold and
// ButtonGlow repeat the height and the margin, so they have to change along with them.
Picture PaintButton(const Substance& filling, State state) {
    constexpr float Width = 200, Height = 84, Margin = 5, Rim = 4.5f;
    Relief relief(Width, Height);
    PaintPlate(relief, Plaque(Margin, Margin, Width - 2 * Margin, Height - 2 * Margin, 11),
               Plaque(Margin + Rim, Margin + Rim, Width - 2 * (Margin + Rim), Height - 2 * (Margin + Rim), 11), filling,
               state);
    return relief.Finish();
}

// Part::Paint takes no arguments, so the state is a template argument and each button in the table
// is a function of its own.
template <State state>
Picture PlainButton() {
    return PaintButton(RedWood, state);
}

// 84 is the height of PaintButton's picture: the colour runs from light gold at its top to dark
// gold at its bottom, and at y = 21 `up` is 0.75. The tint of the brass is multiplied in, which
// keeps its grain.
const Substance Gold{[](float x, float y) {
                         Grain grain = Brass().At(x, y);
                         float up = 1 - y / 84;
                         Colour warm = Lerp(Hex(0xB9741C), Hex(0xFFD468), up);
                         grain.Tint = {warm.r * grain.Tint.r, warm.g * grain.Tint.g, warm.b * grain.Tint.b, 1};
                         return grain;
                     },
                     0.4f};

template <State state>
Picture PrimaryButton() {
    return PaintButton(Gold, state);
}

template <State state>
Picture RoundButton() {
    constexpr float Size = 72;
    Relief relief(Size, Size);
    PaintPlate(relief, Disc(Size / 2, Size / 2, 31), Disc(Size / 2, Size / 2, 26), RedWood, state);
    return relief.Finish();
}

template <bool isOn>
Picture Tab() {
    // The shape is 100 high in a picture of 72, so its lower corners and lower rim fall outside
    // and the tab stays open at the bottom.
    constexpr float Width = 160, Height = 72;
    Relief relief(Width, Height);
    auto shape = [](float inset) {
        return [=](cairo_t* path) {
            RoundedRectangle(path, 3 + inset, 4 + inset, Width - 6 - 2 * inset, 100, 14 - inset);
        };
    };
    relief.Blur(shape(0), Shadow, 3, 1);
    relief.Lay(shape(3), isOn ? RedWood : DarkWood);
    relief.Shade(shape(3), isOn ? Hex(0xFFD890, 0.6f) : Hex(0xFFD890, 0.16f), 8, 5);
    // The inner shape ends at 107, far below the picture. Moved up by 38 it ends at 69, so the
    // darkness sets in softly around there and fills the lowest rows. With a small shift it would
    // stay out of sight.
    if (!isOn)
        relief.Shade(shape(3), Hex(0x0A0402, 0.7f), 12, -38);
    relief.Lay(Between(shape(0), shape(3)), isOn ? Brass() : Brass(Hex(0x8A7660)), {1.5f, 1.6f});
    return relief.Finish();
}

// ---- Surfaces ----

Picture WoodTile() {
    // The box goes past the picture on all sides, so that none of its edges shows in the tile.
    Relief relief(256, 256);
    relief.Lay(Box(-9, -9, 300, 300, 0), Wood(Hex(0x1F130C), Hex(0x3E2617), 256));
    return relief.Finish();
}

// Falls on windows from above and leaves their corners dark. Stretched over all of them.
Picture WindowLight() {
    Relief relief(64, 64);
    relief.Lay(Box(0, 0, 64, 64, 0), {[](float x, float y) {
                   // At (32, 18) `away` is 0, which gives the warm colour at an opacity of 0.17.
                   // In the lower left corner its square is 2: hardly any light is left, and near
                   // black covers 0.41. One translucent colour does both, mixed by the share of
                   // each. The sum is never zero, because the light fades only where the dark has
                   // grown.
                   float away = std::hypot((x - 32) / 32, (y - 18) / 46);
                   float lit = 0.17f * std::exp(-3 * away * away), dark = 0.62f * (1 - std::exp(-0.55f * away * away));
                   return Grain{Lerp(Hex(0x050201), Hex(0xFFB060), lit / (lit + dark)).WithAlpha(lit + dark)};
               }});
    return relief.Finish();
}

// The frame of windows: a brass rail with plates on its corners, and the shadow that it throws on both sides.
Picture Frame() {
    // The rail lies from 22 to 35. Wood fills all of it first, then strips of brass cover 3.4 at
    // the outer edge and 2.6 at the inner one, so that 7 of the wood stays in sight.
    constexpr float Size = 200, Margin = 22, Rail = 13;
    Relief relief(Size, Size);
    auto frame = [](float inset, float radius) {
        return Box(Margin + inset, Margin + inset, Size - 2 * (Margin + inset), Size - 2 * (Margin + inset), radius);
    };
    Relief::Shape outer = frame(0, 10), inner = frame(Rail, 3);
    relief.Blur(Between(frame(-2, 12), frame(6, 4)), Hex(0x000000, 0.9f), 12, 6);
    relief.Shade(inner, Hex(0x060201, 0.9f), 12, 6);
    relief.Lay(Between(outer, inner), RedWood, {5, 4});
    relief.Lay(Between(outer, frame(3.4f, 8)), Brass(), {1.7f, 2});
    relief.Lay(Between(frame(Rail - 2.6f, 5), inner), Brass(), {1.3f, 1.5f});
    for (int corner = 0; corner < 4; corner++) {
        // An odd `corner` is mirrored sideways, and 2 and 3 are mirrored up and down: corner 3
        // takes the stud from (31, 31) to (169, 169). Only the outline is mirrored, not the
        // painted result, so the light still falls on all four plates from the same side.
        auto turned = [=](const Relief::Shape& shape) {
            return [=](cairo_t* path) {
                cairo_translate(path, corner % 2 ? Size : 0, corner / 2 ? Size : 0);
                cairo_scale(path, corner % 2 ? -1 : 1, corner / 2 ? -1 : 1);
                shape(path);
            };
        };
        // A leaf over the corner that runs out along both rails.
        auto leaf = turned([](cairo_t* path) {
            // The leaf begins at 18 and its farthest control point is at 18 + 50 = 68. The table
            // keeps 72 units fixed for this frame, so the plates are not stretched. A longer leaf
            // would need a wider border.
            constexpr double a = Margin - 4, b = Margin + Rail + 5;
            cairo_move_to(path, a + 7, a);
            cairo_line_to(path, a + 42, a);
            cairo_curve_to(path, a + 50, a + 8, a + 44, b - 4, a + 34, b - 5);
            cairo_curve_to(path, b + 8, b - 5, b + 2, b + 2, b, b);
            // From the inner corner the outline goes back as its own mirror image, with x and y
            // exchanged. A change to one half belongs in the other too.
            cairo_curve_to(path, b + 2, b + 2, b - 5, b + 8, b - 5, a + 34);
            cairo_curve_to(path, b - 4, a + 44, a + 8, a + 50, a, a + 42);
            cairo_line_to(path, a, a + 7);
            cairo_curve_to(path, a, a + 3, a + 3, a, a + 7, a);
        });
        relief.Blur(leaf, Shadow, 3, 2);
        relief.Lay(leaf, Brass(), {4, 4});
        auto stud = turned(Disc(Margin + 9, Margin + 9, 6));
        relief.Blur(stud, Shadow, 1.5f, 1);
        relief.Lay(stud, Enamel(Hex(0xA3241B)), {6, 4});
    }
    return relief.Finish();
}

Picture Paper() {
    constexpr float Size = 240, Margin = 10;
    Relief relief(Size, Size);
    // The edge is worn, but the same everywhere, so that it can be stretched.
    auto sheet = Plaque(Margin, Margin, Size - 2 * Margin, Size - 2 * Margin, 9);
    relief.Blur(sheet, Shadow, 5, 4);
    relief.Lay(sheet, Parchment(Hex(0xF3E3BE)), {1.5f, 0.8f});
    // Without a shift, Shade darkens all edges alike: first a wide brown band, then a narrow and
    // darker one over it.
    relief.Shade(sheet, Hex(0x7A4718, 0.75f), 13);
    relief.Shade(sheet, Hex(0x4A2508, 0.5f), 3);
    auto line = [](float inset) {
        return Plaque(Margin + inset, Margin + inset, Size - 2 * (Margin + inset), Size - 2 * (Margin + inset), 9);
    };
    relief.Lay(Between(line(7), line(8)), Flat(Hex(0x6B3F17, 0.6f)));
    return relief.Finish();
}

// A hollow in which lists and texts lie. The colour of its edge tells whether it is in use, and whether what is in it
// is good or bad.
template <uint32_t edge>
Picture Hollow() {
    Relief relief(64, 64);
    auto outer = Box(1, 1, 62, 62, 9), inner = Box(3, 3, 58, 58, 7);
    relief.Lay(inner, Flat(Hex(0x0E0704, 0.72f)));
    relief.Shade(inner, Hex(0x000000, 0.85f), 5, 4);
    // The negative height makes the rim dip where others rise, so its light and dark sides change
    // places and it looks pressed in.
    relief.Lay(Between(outer, inner), Brass(Hex(edge)), {1, -0.9f});
    return relief.Finish();
}

// A line on paper to write on. Its colour tells the same as the edge of a hollow, and so does a mark at its end.
Picture WritingLine(uint32_t ink, float thickness, const char* mark = nullptr) {
    constexpr float Width = 96, Height = 64;
    Relief relief(Width, Height);
    // The lower edge of the line stays at 62 whatever its thickness, so the line does not jump
    // when its state changes. The mark is placed at (58, 20), within the borders of 44 at the
    // right and 48 at the bottom, so it keeps its form when the line is stretched.
    relief.Lay(Box(0, Height - 2 - thickness, Width, thickness, 1), Flat(Hex(ink)));
    if (mark)
        relief.Lay(At(ShapeOf(FindIcon(mark)), Width - 38, Height - 44, 0.5), Flat(Hex(ink)));
    return relief.Finish();
}

Picture Ruled() {
    return WritingLine(0x8A6A48, 2.5f);
}
Picture RuledLit() {
    return WritingLine(0xC8741A, 5);
}
Picture RuledGood() {
    return WritingLine(0x3F7A2C, 4, "Check");
}
Picture RuledBad() {
    return WritingLine(0xA82A1C, 4, "Close");
}

Picture Tooltip() {
    Relief relief(96, 96);
    auto outer = Box(10, 8, 76, 76, 10), inner = Box(12.5f, 10.5f, 71, 71, 8);
    // The box leaves 8 units free above and 12 below, because its shadow is moved down by 4.
    relief.Blur(outer, Hex(0, 0.85f), 7, 4);
    relief.Lay(inner, Flat(Hex(0x1B100A, 0.97f)));
    relief.Shade(inner, Hex(0xFFD890, 0.14f), 12, 6);
    relief.Lay(Between(outer, inner), Brass(), {1.2f, 1.2f});
    return relief.Finish();
}

// What the parts of a page lie on: felt in the colour of the dusk, framed and stitched in brass.
Picture Felt() {
    constexpr float Size = 144, Margin = 9;
    Relief relief(Size, Size);
    auto plate = [](float inset) {
        return Plaque(Margin + inset, Margin + inset, Size - 2 * (Margin + inset), Size - 2 * (Margin + inset), 12);
    };
    relief.Blur(plate(0), Hex(0, 0.85f), 6, 4);
    // The felt starts at 2 and the rim ends at 3.5, so they overlap and no gap can show between
    // them.
    relief.Lay(plate(2), Flat(Hex(0x27182A, 0.97f)));
    relief.Shade(plate(3), Hex(0x9C5C7C, 0.36f), 16, 6);
    // Has to follow the light shade: it is narrower and lies over it as the shadow of the rim.
    relief.Shade(plate(3), Hex(0x08030C, 0.8f), 5, 4);
    relief.Lay(Between(plate(0), plate(3.5f)), Brass(), {1.8f, 1.9f});
    relief.Lay(Between(plate(9), plate(10)), Flat(Hex(0xC89A50, 0.5f)));
    return relief.Finish();
}

// Along an edge of the screen: dark wood with a rail of brass, whose shadow falls on the page.
template <bool isAbove>
Picture Bar() {
    constexpr float Width = 480, Height = 112, Shade = 16, Rail = 5;
    Relief relief(Width, Height);
    // `from` counts from the edge of the screen, so one set of numbers serves both bars. The rail
    // has 91 and 5: it lies from 91 to 96 in the upper bar and from 112 - 91 - 5 = 16 to 21 in the
    // lower one.
    auto strip = [](float from, float height) {
        return Box(-40, isAbove ? from : Height - from - height, Width + 80, height, 0);
    };
    // The blur has no shift, since the shadow must fall down from one bar and up from the other.
    // The 16 units of `Shade` are left free for it.
    relief.Blur(strip(-20, Height - Shade + 20), Hex(0, 0.9f), 7);
    relief.Lay(strip(-20, Height - Shade + 20), Wood(Hex(0x190E09), Hex(0x3A2215), Width));
    relief.Lay(strip(Height - Shade - Rail - 5, 1.5f), Brass(Hex(0x8F7452)), {0.7f, 0.6f});
    relief.Lay(strip(Height - Shade - Rail, Rail), Brass(), {2.2f, 2});
    return relief.Finish();
}

// Around a picture, which begins 14 inside it.
Picture TileFrame() {
    constexpr float Size = 96, Margin = 11;
    Relief relief(Size, Size);
    auto edge = [](float inset, float radius) {
        return Box(Margin + inset, Margin + inset, Size - 2 * (Margin + inset), Size - 2 * (Margin + inset), radius);
    };
    // The opening begins at 11 + 8 = 19, so a picture that begins at 14 reaches 5 units under the
    // rail and leaves no gap.
    relief.Blur(Between(edge(-1, 9), edge(6, 3)), Hex(0, 0.95f), 6, 2);
    relief.Lay(Between(edge(0, 8), edge(8, 3)), DarkWood, {2, 1.5f});
    relief.Lay(Between(edge(0, 8), edge(4.5f, 5)), Brass(), {2, 2});
    return relief.Finish();
}

// Darker and darker downwards, as a calm ground for a caption on a picture.
Picture Gloom() {
    Relief relief(8, 64);
    relief.Lay(Box(-4, -4, 16, 72, 0), {[](float, float y) {
                   // The curve starts and ends level, so no band shows. At y = 22 `part` is 0.5
                   // and the opacity 0.45; from y = 44 down it stays at 0.9, an even ground for
                   // the text.
                   const float part = std::min(y / 44, 1.f);
                   return Grain{Hex(0x120806, 0.9f * part * part * (3 - 2 * part))};
               }});
    return relief.Finish();
}

// The brass edge below a picture.
Picture Rail() {
    constexpr float Height = 7;
    Relief relief(8, Height);
    relief.Lay(Box(-4, -4, 16, Height + 8, 0), {[](float, float y) {
                   const float down = y / Height;
                   // Both halves have the same brown at 0.55, so there is no step between them.
                   return Grain{down < 0.55f ? Lerp(Hex(0xFFDF9A), Hex(0xB5762A), down / 0.55f)
                                             : Lerp(Hex(0xB5762A), Hex(0x3A1D0A), (down - 0.55f) / 0.45f)};
               }});
    return relief.Finish();
}

// A ring and a link seen from its side. The next ones follow above and below.
Picture Chain() {
    constexpr float Width = 26, Height = 30;
    Relief relief(Width, Height);
    auto oval = [](float grow) { return Box(6.5f - grow, 1 - grow, 13 + 2 * grow, 18 + 2 * grow, 6.5f + grow); };
    auto side = [](float grow) {
        // The link begins at 16 and ends at 31, one unit below the picture. The second copy, a
        // full height further up, paints that rest at the top, so that the pictures join when they
        // are stacked.
        auto link = [=](float y) { return Box(10.5f - grow, y - grow, 5 + 2 * grow, 15 + 2 * grow, 2.5f + grow); };
        return Together({link(16), link(16 - Height)});
    };
    relief.Lay(Between(oval(3.4f), oval(-3.4f)), Flat(Hex(0x2A160A)));
    relief.Lay(Between(oval(1.8f), oval(-1.8f)), Flat(Hex(0xD9A04C)), {1, 1});
    relief.Lay(side(1.6f), Flat(Hex(0x2A160A)));
    relief.Lay(side(0), Flat(Hex(0xE9B868)), {1.5f, 1});
    return relief.Finish();
}

// Sticks out of a book, above its pages.
template <uint32_t Cloth>
Picture Bookmark() {
    constexpr float Width = 80, Height = 92;
    Relief relief(Width, Height);
    // Both boxes end below the picture, so the cloth is cut off straight at the bottom, without
    // corners or an edge.
    auto edge = Box(2, 2, Width - 4, Height + 20, 12), cloth = Box(6, 6, Width - 12, Height + 20, 9);
    relief.Lay(edge, Flat(Hex(0x24120A)));
    relief.Lay(cloth, Velvet(Hex(Cloth)));
    relief.Shade(cloth, Hex(0xFFFFFF, 0.2f), 8, 5);
    relief.Lay(Between(Box(11, 11, Width - 22, Height + 20, 7), Box(13, 13, Width - 26, Height + 20, 5)),
               Flat(Hex(0xFFE6A8)));
    return relief.Finish();
}

// What lies behind a dialog: lamplight around its middle, night in the corners.
Picture Shade() {
    constexpr float Width = 96, Height = 54;
    Relief relief(Width, Height);
    relief.Lay(Box(-4, -4, Width + 8, Height + 8, 0), {[](float x, float y) {
                   // Both are 0 in the middle and reach 0.5 at the borders, whatever the format of
                   // the picture.
                   const float across = (x - Width / 2) / Width, down = (y - Height / 2) / Height;
                   const float light = 0.15f * std::max(0.f, 1 - std::hypot(across * 2.4f, down * 2));
                   const float away = std::clamp(std::hypot(across * 1.28f, down * 1.2f) - 0.4f, 0.f, 0.6f) / 0.6f;
                   const float night = 0.52f * away;
                   // Three layers folded into one: black that lets 0.4 of the page through,
                   // lamplight on it, and night over both. In the middle, with a light of 0.15,
                   // the opacity is 1 - 0.4 * 0.85 = 0.66. The warmth is divided by it because
                   // blending multiplies by it again. It is at least 0.6, so the division is
                   // sound.
                   const float alpha = 1 - 0.4f * (1 - light) * (1 - night);
                   const float warmth = light * (1 - night) / alpha;
                   return Grain{Colour{warmth + 0.02f, 0.6f * warmth + 0.01f, 0.24f * warmth, alpha}};
               }});
    return relief.Finish();
}

template <int light>
Picture Row() {
    Relief relief(64, 64);
    auto outer = Box(2, 2, 60, 60, 8), inner = Box(3.5f, 3.5f, 57, 57, 6.5f);
    // `light` is the index here and must be 0, 1 or 2. Rows at 0 get no rim.
    constexpr uint32_t Fill[] = {0x5A3722, 0x7A4C2C, 0xA36A2A};
    constexpr float Strength[] = {0.45f, 0.7f, 0.8f};
    relief.Lay(outer, Flat(Hex(Fill[light], Strength[light])));
    relief.Shade(inner, Hex(0xFFD890, 0.12f + 0.12f * light), 6, 4);
    if (light)
        relief.Lay(Between(outer, inner), Flat(Hex(light == 2 ? 0xFFD372 : 0xC79A55, 0.9f)));
    return relief.Finish();
}

// On paper, where the others would look burnt.
Picture RowOnPaper() {
    Relief relief(64, 64);
    auto outer = Box(2, 2, 60, 60, 8), inner = Box(5.5f, 5.5f, 53, 53, 5);
    relief.Lay(outer, Flat(Hex(0xFFE3A0)));
    relief.Shade(inner, Hex(0xFFFFFF, 0.7f), 7, 4);
    relief.Lay(Between(outer, inner), Flat(Hex(0xD98A1C)));
    return relief.Finish();
}

// A piece of a line that may hang at any angle: its edges are soft.
Picture Cord() {
    Relief relief(16, 11);
    // The boxes run past both ends, so that pieces join without a seam. One unit above and below
    // stays clear, which gives the long edges room to fade.
    relief.Lay(Box(-2, 1, 20, 9, 0), Flat(Hex(0x1C0D12)));
    relief.Lay(Box(-2, 2.8f, 20, 4.6f, 0), Flat(Hex(0xD9B98A)));
    return relief.Finish();
}

// ---- Small parts of controls ----

Picture CheckBox() {
    Relief relief(52, 52);
    auto outer = Box(3, 3, 46, 46, 9), inner = Box(7.5f, 7.5f, 37, 37, 5);
    relief.Blur(outer, Shadow, 2, 1.5f);
    relief.Lay(inner, Flat(Hex(0x140A06)));
    relief.Shade(inner, Hex(0, 0.9f), 5, 4);
    relief.Lay(Between(outer, inner), Brass(), {2.2f, 2.2f});
    return relief.Finish();
}

Picture CheckMark() {
    // As large as CheckBox, so the mark fits when it is drawn over the same area.
    Relief relief(52, 52);
    auto mark = At(ShapeOf(FindIcon("Check")), 3, 1, 0.74);
    relief.Blur(mark, Hex(0xFF9A20, 0.8f), 4);
    relief.Lay(mark, Enamel(Hex(0xFFD25E)), {3, 2.4f});
    return relief.Finish();
}

Picture Groove() {
    Relief relief(40, 20);
    // The hollow is 14 high with a radius of 7, the same as the bar in Fill.
    auto outer = Box(0.5f, 0.5f, 39, 19, 9.5f), inner = Box(3, 3, 34, 14, 7);
    relief.Lay(inner, Flat(Hex(0x120905)));
    relief.Shade(inner, Hex(0, 0.9f), 3, 3);
    relief.Lay(Between(outer, inner), Brass(Hex(0xB89870)), {1.25f, 1.2f});
    return relief.Finish();
}

Picture Fill() {
    Relief relief(28, 14);
    auto bar = Box(0, 0, 28, 14, 7);
    relief.Lay(bar, Enamel(Hex(0xF0A52C)), {4, 1.5f});
    relief.Shade(bar, Hex(0xFFF3B0, 0.8f), 2.5f, 2);
    relief.Shade(bar, Hex(0x8A3A08, 0.7f), 3, -3);
    return relief.Finish();
}

Picture Knob() {
    Relief relief(52, 52);
    auto outer = Disc(26, 25, 21);
    relief.Blur(outer, Shadow, 3, 3);
    relief.Lay(outer, Brass(), {7, 6});
    relief.Lay(Disc(26, 25, 10), Enamel(Hex(0xA3241B)), {8, 5});
    return relief.Finish();
}

Picture Handle() {
    Relief relief(18, 48);
    auto bar = Box(2, 2, 14, 44, 7);
    relief.Blur(bar, Shadow, 1.5f, 1);
    relief.Lay(bar, Brass(), {5, 4});
    return relief.Finish();
}

template <uint32_t colour>
Picture Badge() {
    Relief relief(48, 48);
    // The table keeps 23.5 of the 48 units fixed on either side, so only the one in the middle
    // stretches and the disc turns into a pill.
    auto outer = Disc(24, 23, 20), inner = Disc(24, 23, 16.5f);
    relief.Blur(outer, Shadow, 2.5f, 2.5f);
    relief.Lay(inner, Enamel(Hex(colour)), {7, 2});
    relief.Lay(Between(outer, inner), Brass(), {1.75f, 2});
    return relief.Finish();
}

Picture FocusRing() {
    Relief relief(64, 64);
    auto ring = Between(Box(6, 6, 52, 52, 12), Box(9, 9, 46, 46, 9));
    relief.Blur(ring, Hex(0xFFB840), 2.5f);
    relief.Lay(ring, Flat(Hex(0xFFF0C0)));
    return relief.Finish();
}

// The light around buttons, which reaches beyond them. It is white, and gets its colour where it is used.
constexpr float GlowReach = 14;

// `around` is all that lies outside the button. Shade tints a shape along its edges, so here the
// light begins at the outline of the button and fades away from it, and the button itself stays
// clear. The box is far larger than the picture, so that its own outer edge adds no light.
Picture PaintLight(float width, float height, const Relief::Shape& button) {
    Relief relief(width, height);
    auto around = Between(Box(-width, -height, 3 * width, 3 * height, 0), button);
    // Each pass adds to the one before. Where one covers half, three leave 0.5 * 0.5 * 0.5 of the
    // ground, which makes an opacity of 0.875.
    for (float radius : {11.f, 11.f, 6.f})
        relief.Shade(around, Hex(0xFFFFFF), radius);
    return relief.Finish();
}

Picture ButtonGlow() {
    // The margin is that of PaintButton plus the reach, so the plate is 74 high in both. The width
    // may differ, since the middle is stretched.
    constexpr float Width = 130, Height = 84 + 2 * GlowReach, Margin = GlowReach + 5;
    return PaintLight(Width, Height, Plaque(Margin, Margin, Width - 2 * Margin, Height - 2 * Margin, 11));
}

Picture RoundGlow() {
    constexpr float Size = 72 + 2 * GlowReach;
    return PaintLight(Size, Size, Disc(Size / 2, Size / 2, 31));
}

// ---- Ornaments ----

template <uint32_t Cloth, uint32_t Tails>
Picture Ribbon() {
    constexpr float Width = 320, Height = 84;
    Relief relief(Width, Height);
    auto tail = [](bool isRight) {
        return [=](cairo_t* path) {
            if (isRight) {
                cairo_translate(path, Width, 0);
                cairo_scale(path, -1, 1);
            }
            // The tail runs to 66 while the band begins at 42, and the band is laid later, so it
            // hides where the tail ends. The point at (22, 49) cuts the notch. The table keeps 72
            // units fixed at each side, which holds the whole tail.
            cairo_move_to(path, 4, 22);
            cairo_line_to(path, 66, 22);
            cairo_line_to(path, 66, 76);
            cairo_line_to(path, 4, 76);
            cairo_line_to(path, 22, 49);
            cairo_close_path(path);
        };
    };
    const Substance cloth = Velvet(Hex(Cloth)), shaded = Velvet(Hex(Tails));
    for (bool isRight : {false, true}) {
        relief.Blur(tail(isRight), Shadow, 3, 3);
        relief.Lay(tail(isRight), shaded, {1.5f, 1});
    }
    auto band = Box(42, 6, Width - 84, 60, 2);
    relief.Blur(band, Hex(0, 0.85f), 4, 4);
    relief.Lay(band, cloth, {1.5f, 1});
    relief.Shade(band, Hex(0xFFB080, 0.25f), 10, 6);
    relief.Shade(band, Hex(0x200400, 0.6f), 10, -6);
    for (float y : {11.f, 58.5f})
        relief.Lay(Box(42, y, Width - 84, 2.6f, 0), Brass(), {1.2f, 1});
    return relief.Finish();
}

// A flag on a rod, which a player's name stands on.
template <uint32_t cloth, bool isMirrored = false>
Picture Pennant() {
    constexpr float Width = 250, Height = 108, Rod = 13, Top = 13, Bottom = Height - 15, Tail = 24;
    Relief relief(Width, Height);
    auto flag = [](float inset) {
        return [=](cairo_t* path) {
            // Pointed corners must move in faster than the straight edges. For a trim of even
            // width they need about 1.77 times the inset with this slant, and 1.7 comes close.
            const float right = Width - 8 - 1.7f * inset;
            cairo_move_to(path, Rod + inset, Top + inset);
            cairo_line_to(path, right, Top + inset);
            cairo_line_to(path, Width - 8 - Tail - inset, (Top + Bottom) / 2);
            cairo_line_to(path, right, Bottom - inset);
            cairo_line_to(path, Rod + inset, Bottom - inset);
            cairo_close_path(path);
        };
    };
    relief.Blur(flag(0), Hex(0, 0.85f), 4, 4);
    relief.Lay(flag(0), Velvet(Hex(cloth)), {1.5f, 1});
    relief.Shade(flag(0), Hex(0xFFB080, 0.25f), 12, 6);
    relief.Shade(flag(0), Hex(0x080204, 0.6f), 12, -6);
    relief.Lay(Between(flag(4.5f), flag(6.5f)), Brass(), {1, 1});
    auto rod = Together({Box(Rod - 4.5f, 6, 9, Height - 14, 4), Disc(Rod, 8, 7), Disc(Rod, Height - 10, 7)});
    relief.Blur(rod, Shadow, 3, 2);
    relief.Lay(rod, Brass(), {4, 4});
    const Picture flying = relief.Finish();
    if (!isMirrored)
        return flying;
    // Copies the finished picture with its columns in reverse, four bytes for each pixel. The
    // light is mirrored with it, and the table exchanges the left and right borders to match.
    Picture mirrored(flying.Width, flying.Height);
    for (int y = 0; y < flying.Height; y++) {
        for (int x = 0; x < flying.Width; x++)
            std::copy_n(flying.At(flying.Width - 1 - x, y), 4, mirrored.At(x, y));
    }
    return mirrored;
}

// Fades out at both ends.
Picture Line() {
    constexpr float Width = 200, Height = 8;
    Relief relief(Width, Height);
    Substance fading{[](float x, float) {
        // Opacity grows over 90 units from either end: 0.5 at x = 45, and full from 90 to 110. The
        // dark line below fades in the same way, so that neither sticks out.
        float fromEnd = std::min(x, Width - x) / 90;
        return Grain{Hex(0xD9A650).WithAlpha(std::min(fromEnd, 1.f)), 0};
    }};
    Substance under{[](float x, float) {
        return Grain{Hex(0x080301).WithAlpha(std::min(std::min(x, Width - x) / 90, 1.f) * 0.8f), 0};
    }};
    relief.Lay(Box(0, 4.5f, Width, 2, 0), under);
    relief.Lay(Box(0, 2.5f, Width, 2, 0), fading);
    return relief.Finish();
}

Picture Coin() {
    Relief relief(64, 64);
    relief.Blur(Disc(32, 32, 27), Shadow, 3, 2.5f);
    relief.Lay(Disc(32, 32, 27), Enamel(Hex(0xE9A52E)), {5, 4});
    // The negative height sinks the inner disc below the rim, and the star rises out of it again.
    relief.Lay(Disc(32, 32, 20), Enamel(Hex(0xC97F1B)), {3, -2});
    relief.Lay(At(ShapeOf(FindIcon("Star")), 15.4, 15, 0.52), Enamel(Hex(0xFFD76E)), {4, 3});
    return relief.Finish();
}

Picture Gem(Colour tint) {
    Relief relief(72, 72);
    auto stone = [](float inset) {
        return [=](cairo_t* path) {
            for (int i = 0; i < 8; i++) {
                // Eight corners, an eighth of a turn apart. The half step turns the stone so that
                // flat sides, not corners, lie at the top, the bottom and the sides. With no path
                // begun, the first cairo_line_to only sets the starting point.
                double angle = (i + 0.5) * 0.78539816, radius = 31 - inset;
                cairo_line_to(path, 36 + radius * std::cos(angle), 35 + radius * std::sin(angle));
            }
            cairo_close_path(path);
        };
    };
    relief.Blur(stone(0), Shadow, 3, 3);
    relief.Lay(stone(0), Brass(), {4, 4});
    relief.Lay(stone(4.5f), Enamel(tint), {9, 5});
    relief.Shade(stone(4.5f), Hex(0, 0.45f), 3);
    return relief.Finish();
}

Picture CostGem() {
    return Gem(Hex(0x2A6BB5));
}
Picture AttackGem() {
    return Gem(Hex(0xB98A24));
}
Picture HealthGem() {
    return Gem(Hex(0xB3261C));
}

Picture CardFrame() {
    constexpr float Width = 140, Height = 140;
    Relief relief(Width, Height);
    auto card = [](float inset, float radius) {
        // Leaves 4 units free above and 7 below, for a shadow that is moved down by 3.
        return Box(5 + inset, 4 + inset, Width - 10 - 2 * inset, Height - 11 - 2 * inset, radius);
    };
    relief.Blur(card(0, 14), Hex(0, 0.8f), 4, 3);
    // Wood is laid over the whole card first. The trims and the dark middle then cover it, and it
    // stays in sight only between the insets 3 and 10.
    relief.Lay(card(0, 14), RedWood, {5, 4});
    relief.Lay(Between(card(0, 14), card(3, 12)), Brass(), {1.5f, 1.6f});
    relief.Lay(Between(card(10, 6), card(12, 4)), Brass(), {1, 1.2f});
    relief.Lay(card(12, 4), Flat(Hex(0x150B07)));
    return relief.Finish();
}

constexpr Vector4 All(float width) {
    return {width, width, width, width};
}

// The borders depend on the shapes painted above, so a change to a margin, a radius or an ornament
// has to be checked against its row here. What must not be distorted has to lie within the border.
// A border of 0 leaves that side free to stretch up to its edge.
const Part Parts[] = {
    {"Wood", All(0), WoodTile},
    {"Light", All(0), WindowLight},
    {"Frame", All(72), Frame},
    {"Paper", All(36), Paper},
    {"Hollow", All(14), Hollow<0xA08560>},
    {"HollowLit", All(14), Hollow<0xFFC24A>},
    {"Ruled", {8, 48, 44, 8}, Ruled},
    {"RuledLit", {8, 48, 44, 8}, RuledLit},
    {"RuledGood", {8, 48, 44, 8}, RuledGood},
    {"RuledBad", {8, 48, 44, 8}, RuledBad},
    {"Tooltip", All(30), Tooltip},
    {"Felt", All(44), Felt},
    {"TopBar", All(0), Bar<true>},
    {"BottomBar", All(0), Bar<false>},
    {"TileFrame", All(30), TileFrame},
    {"Gloom", All(0), Gloom},
    {"Rail", All(0), Rail},
    {"Chain", All(0), Chain},
    {"BookmarkBlue", {24, 0, 24, 24}, Bookmark<0x3F7FB8>},
    {"BookmarkRed", {24, 0, 24, 24}, Bookmark<0xB8402E>},
    {"BookmarkGreen", {24, 0, 24, 24}, Bookmark<0x4B8A55>},
    {"BookmarkViolet", {24, 0, 24, 24}, Bookmark<0x7F5A9B>},
    {"Shade", All(0), Shade},
    {"Row", All(14), Row<0>},
    {"RowLit", All(14), Row<1>},
    {"RowOn", All(14), Row<2>},
    {"RowOnPaper", All(14), RowOnPaper},
    {"Cord", All(0), Cord},
    {"Button", All(28), PlainButton<State::Normal>},
    {"ButtonLit", All(28), PlainButton<State::Lit>},
    {"ButtonDown", All(28), PlainButton<State::Down>},
    {"ButtonOff", All(28), PlainButton<State::Off>},
    {"Primary", All(28), PrimaryButton<State::Normal>},
    {"PrimaryLit", All(28), PrimaryButton<State::Lit>},
    {"PrimaryDown", All(28), PrimaryButton<State::Down>},
    {"PrimaryOff", All(28), PrimaryButton<State::Off>},
    {"Round", All(0), RoundButton<State::Normal>},
    {"RoundLit", All(0), RoundButton<State::Lit>},
    {"RoundDown", All(0), RoundButton<State::Down>},
    {"RoundOff", All(0), RoundButton<State::Off>},
    {"ButtonGlow", All(44), ButtonGlow},
    {"RoundGlow", All(0), RoundGlow},
    {"Tab", All(20), Tab<false>},
    {"TabOn", All(20), Tab<true>},
    {"CheckBox", All(0), CheckBox},
    {"CheckMark", All(0), CheckMark},
    {"Groove", {10, 9.5f, 10, 9.5f}, Groove},
    {"Fill", {7, 6.5f, 7, 6.5f}, Fill},
    {"Knob", All(0), Knob},
    {"Handle", {8, 10, 8, 10}, Handle},
    {"Badge", {23.5f, 0, 23.5f, 0}, Badge<0xB3261C>},
    {"BadgeGood", {23.5f, 0, 23.5f, 0}, Badge<0x3F7A2C>},
    {"Focus", All(24), FocusRing},
    {"Ribbon", {72, 0, 72, 0}, Ribbon<0x8E2118, 0x5C130E>},
    {"RibbonViolet", {72, 0, 72, 0}, Ribbon<0x46246E, 0x2A1648>},
    {"Pennant", {26, 0, 56, 0}, Pennant<0x7C1D18>},
    {"PennantOther", {26, 0, 56, 0}, Pennant<0x24365E>},
    {"PennantFacing", {56, 0, 26, 0}, Pennant<0x24365E, true>},
    {"Line", All(0), Line},
    {"Coin", All(0), Coin},
    {"Cost", All(0), CostGem},
    {"Attack", All(0), AttackGem},
    {"Health", All(0), HealthGem},
    {"Card", All(30), CardFrame},
};

}  // namespace

// The table lasts as long as the program, so the span stays valid.
std::span<const Part> AllParts() {
    return Parts;
}

// A table by candlelight, with an inlay of brass.
Picture PaintBackground() {
    constexpr float Width = 960, Height = 540, Board = 108;
    Relief relief(Width, Height);
    for (int i = 0; i < 5; i++) {
        // Each board is cut from another place of the tree.
        Substance wood = Wood(Hex(0x2A180E), Hex(i % 2 ? 0x5E3820 : 0x54311C));
        // Dividing by 1.6 makes the grain larger, and the offsets take each board to another part
        // of the pattern. The function keeps its own copy of the wood.
        auto shifted = [wood, i](float x, float y) { return wood.At(x / 1.6f + 700.f * i, y / 1.6f + 90.f * i); };
        auto y = static_cast<float>(i) * Board;
        // Five boards of 108 fill the height of 540. Each is laid 1.6 lower than its share, which
        // leaves a seam, and runs past both sides so that its ends stay out of sight.
        relief.Lay(Box(-20, y + 0.8f, Width + 40, Board - 1.6f, 2), {shifted, 0.3f}, {2.5f, 1.6f});
        for (float x : {18.f, Width - 18}) {
            for (float nail : {16.f, Board - 16}) {
                relief.Blur(Disc(x, y + nail, 4), Shadow, 1.5f, 1);
                relief.Lay(Disc(x, y + nail, 4), Brass(Hex(0x9A8468)), {3.5f, 2});
            }
        }
    }
    auto ring = [](float radius, float width) {
        return Between(Disc(Width / 2, Height / 2, radius), Disc(Width / 2, Height / 2, radius - width));
    };
    auto star = [](float reach, float waist) -> Relief::Shape {
        return [=](cairo_t* path) {
            for (int i = 0; i < 16; i++) {
                // Sixteen corners make eight rays: every odd one is at the waist, and the others
                // take turns between the full reach and 0.72 of it. For a reach of 196 the short
                // rays end at 141. The first points straight up.
                double angle = i * 0.39269908, radius = i % 2 ? waist : i % 4 ? reach * 0.72 : reach;
                cairo_line_to(path, Width / 2 + radius * std::sin(angle), Height / 2 - radius * std::cos(angle));
            }
            cairo_close_path(path);
        };
    };
    const Substance inlay = Brass(Hex(0x8F7452));
    // The negative height makes the brass look let into the wood. Each blur comes just before its
    // shape and darkens the wood around it.
    for (const Relief::Shape& shape : {ring(212, 3), ring(202, 1.5f), ring(120, 2), star(196, 46)}) {
        relief.Blur(shape, Hex(0x0A0402, 0.5f), 1.5f);
        relief.Lay(shape, inlay, {1.2f, -0.7f});
    }
    // Smaller than the brass star by 8 at the tips and 6 at the waist, so that a brass outline is
    // left around it. It also covers the inner ring where that crosses the rays.
    relief.Lay(star(188, 40), Wood(Hex(0x22120A), Hex(0x4A2716)), {1.5f, -1});
    relief.Lay(Disc(Width / 2, Height / 2, 26), inlay, {9, 5});
    relief.Lay(Disc(Width / 2, Height / 2, 15), Enamel(Hex(0x7E1C14)), {13, 7});

    // Has to be laid last, so that boards, nails and inlay share one light. It is an ellipse
    // around a point a little above the middle, warm at an opacity of 0.16 there. In the lower
    // corners `away` is about 1.23, which gives near black at 0.92.
    relief.Lay(Box(0, 0, Width, Height, 0), {[](float x, float y) {
                   float away = std::hypot((x - Width / 2) / Width, (y - Height * 0.42f) / Height * 0.85f) * 1.75f;
                   float lit = 0.16f * std::exp(-5 * away * away), dark = 0.95f * (1 - std::exp(-2.2f * away * away));
                   return Grain{Lerp(Hex(0x080302), Hex(0xFFB050), lit / (lit + dark)).WithAlpha(lit + dark)};
               }});
    return relief.Finish();
}
