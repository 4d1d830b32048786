/*
 * Paints the playing tables and the small pictures that lie on them. A Table holds the materials
 * and colours of one table and a Plan the places on it, so that PaintTable can put any of the
 * first together with any of the second. The painters work from back to front on a Relief, as what
 * is laid later covers what is there, and end with Finish. PaintBoardParts and PaintTables pair
 * the results with their paths. Random numbers start from fixed seeds, so another run gives the
 * same pieces and runes.
 */
#include "BoardPictures.h"

#include <cmath>
#include <numbers>
#include <random>

#include "Materials.h"
#include "Shapes.h"
#include "base/Format.h"

namespace {

// ---- Tables ----

// A table is 64 by 36 units of the board, and its middle lies below the camera.
constexpr float Unit = 15, Width = 64 * Unit, Height = 36 * Unit;

// The middle of the board is column 480 of 960; 19.75 units to the right of it is 776.25.
constexpr float X(float x) {
    return (Width / 2) + (x * Unit);
}
// On the board z grows upwards, in the picture y grows downwards, hence the minus. z = 0 gives row
// 261 and z = -9.9 gives 409.5.
constexpr float Y(float z) {
    return (Height / 2) - ((z + 0.6f) * Unit);
}

// Y turns the axis around, so the upper edge of the box comes from z + halfDepth.
Relief::Shape Around(float x, float z, float halfWidth, float halfDepth, float radius) {
    return Box(X(x - halfWidth), Y(z + halfDepth), 2 * halfWidth * Unit, 2 * halfDepth * Unit, radius * Unit);
}

// What a table's top is put together from, in rows.
struct Paving {
    // These are pixels of the picture, not units of the board as in a Place.
    float ShortestPiece;
    float LongestPiece;
    float RowHeight;
    float Gap;
    float Radius;
};
// Tiles have the same shortest and longest piece, which leaves Pave nothing to vary: all their
// rows start at -6 and form a grid.
constexpr Paving Planks{300, 620, 49, 1.6f, 1}, Boardwalk{120, 260, 34, 3.4f, 3}, Tiles{54, 54, 54, 1.8f, 2},
    Flagstones{55, 120, 60, 3.2f, 8}, Cobbles{26, 48, 28, 2.6f, 10};

struct Table {
    // Both what PaintTables compares its argument with and the folder of the pictures.
    const char* Name;
    Paving Pieces;
    bool IsWooden;
    Colour Dark, Light, Seam;
    Colour FrameDark, FrameLight;
    Colour Metal;
    Colour Lamp;
};
constexpr Table Tables[] = {
    {"Original",
     Planks,
     true,
     Hex(0x3E2414),
     Hex(0x6C4324),
     Hex(0x140A06),
     Hex(0x2C140C),
     Hex(0x5C2E18),
     {},
     Hex(0xFFB860)},
    {"Quellin", Boardwalk, true, Hex(0x2C2E20), Hex(0x565638), Hex(0x081614), Hex(0x241C10), Hex(0x4E3E22),
     Hex(0xD0E8C0), Hex(0xD8F090)},
    {"Sorvane",
     Tiles,
     false,
     Hex(0x243648),
     Hex(0x3A546A),
     Hex(0x0C141E),
     Hex(0x1E1414),
     Hex(0x483028),
     {},
     Hex(0xB8DCFF)},
    {"Karsith", Flagstones, false, Hex(0x342A28), Hex(0x524440), Hex(0x5A1C08), Hex(0x1A1212), Hex(0x3C2A24),
     Hex(0xFFC0A8), Hex(0xFF8C40)},
    {"RealmsOfUmbrath", Cobbles, false, Hex(0x262234), Hex(0x403A52), Hex(0x0C0A14), Hex(0x141018), Hex(0x362A3C),
     Hex(0xC8D0FF), Hex(0xB898FF)},
};

// Sorts the pieces by shade first, so that each shade can be laid as one shape with one surface.
void Pave(Relief& relief, const Table& table) {
    constexpr int Shades = 3;
    const Paving& paving = table.Pieces;
    // All tables draw from the same sequence. One more or one less draw anywhere below changes all
    // pieces after it.
    std::minstd_rand chance(7);
    auto between = [&](float from, float to) {
        return std::lerp(from, to, static_cast<float>(chance() % 1000) / 1000);
    };
    std::vector<Relief::Shape> pieces[Shades];
    for (float y = -20; y < Height; y += paving.RowHeight) {
        // A row starts left of the picture by a random length, so that the joints of neighbouring
        // rows do not line up, and its last piece may reach over the right edge.
        for (float x = -between(0, paving.LongestPiece - paving.ShortestPiece) - 6; x < Width;) {
            float length = between(paving.ShortestPiece, paving.LongestPiece);
            pieces[chance() % Shades].push_back(
                Box(x, y, length - paving.Gap, paving.RowHeight - paving.Gap, paving.Radius));
            // The step is the full length while the piece is shorter by the gap; what is left
            // between them shows the seam.
            x += length;
        }
    }
    relief.Lay(Box(0, 0, Width, Height, 0), Flat(table.Seam));
    for (int i = 0; i < Shades; i++) {
        // 0, 1/3 and 2/3. Wood goes only 0, 0.2 and 0.4 of the way to the dark colour, as it gets
        // that colour for its grain as well.
        float part = static_cast<float>(i) / Shades;
        Substance surface = table.IsWooden ? Wood(table.Dark, Lerp(table.Light, table.Dark, part * 0.6f))
                                           : Velvet(Lerp(table.Light, table.Dark, part));
        // Each piece is cut from another place, and finer than the wood of windows.
        surface.At = [at = surface.At, part](float x, float y) {
            // `at` is a copy of the old function, taken before this one replaces it. The three
            // shades look 0, 300 and 600 to the side in it.
            return at((1.6f * x) + (900 * part), (2.2f * y) + (700 * part));
        };
        // Rounder pieces get a broader and higher bevel: 2 and 1 for planks, 6.5 and 2.8 for
        // cobbles.
        relief.Lay(Together(pieces[i]), surface, {1.5f + (paving.Radius / 2), 0.8f + (paving.Radius / 5)});
    }
}

// Lamplight lies on the middle of the table, and its ends are in the dark.
void Light(Relief& relief, const Table& table) {
    Substance dusk{[lamp = table.Lamp](float x, float y) {
        // An oval distance: 0 in the middle, 0.96 at the left edge and 1.25 in a corner. Light and
        // dark both have no opacity at 0.55, so no line shows where they meet. The middle gets
        // 0.165 of the lamp, and a corner is held at 0.85.
        float away = std::hypot((x - (Width / 2)) / (Width * 0.52f), (y - (Height / 2)) / (Height * 0.62f));
        return Grain{away < 0.55f ? lamp.WithAlpha(0.3f * (0.55f - away))
                                  : Hex(0x08040A, std::min(0.85f, 1.25f * (away - 0.55f)))};
    }};
    relief.Lay(Box(0, 0, Width, Height, 0), dusk);
}

// Where things lie on a table, in units of the board.
struct Place {
    // All in units of the board, the radius too.
    float X, Z, HalfWidth, HalfDepth, Radius;
};
struct Plan {
    const char* File;
    // The frame around the field, with a wing for the decks and a seat for each avatar.
    Place Frame[4];
    Place Field;
    Place Wells[2];
    float Rivet;
    // Its upper edge; 0 = there is none.
    float HandTray;
};
constexpr Plan Plans[] = {
    {"Table.jpg",
     {{0, 0, 19.75f, 7.95f, 0.5f},
      {21, 0, 3.1f, 7.35f, 1.1f},
      {0, -9.9f, 3.3f, 4.3f, 3.3f},
      {0, 9.4f, 3.3f, 4.3f, 3.3f}},
     {0, 0, 19.2f, 7.46f},
     {{21.9f, -4.7f, 1.7f, 2.3f, 0.3f}, {21.9f, 4.7f, 1.7f, 2.3f, 0.3f}},
     2.4f,
     0},
    {"PhoneTable.jpg",
     {{0, 2.667f, 19.62f, 6.48f, 0.5f},
      {21, 2.667f, 3, 6.17f, 0.9f},
      {0, -6, 2.78f, 3.6f, 2.78f},
      {0, 11.2f, 2.78f, 3, 2.78f}},
     {0, 2.667f, 19.2f, 6.12f},
     {{21.75f, 6.52f, 1.6f, 1.98f, 0.3f}, {21.75f, -1.18f, 1.6f, 1.98f, 0.3f}},
     1.9f,
     -8.43f},
};

// The radius grows along with the sides, so that a rim between two sizes of a place is as wide at
// the corners as elsewhere.
Relief::Shape Around(const Place& place, float grown = 0) {
    return Around(place.X, place.Z, place.HalfWidth + grown, place.HalfDepth + grown, place.Radius + grown);
}

// Light comes before the frame, so only the paving is darkened by it.
Picture PaintTable(const Table& table, const Plan& plan) {
    Relief relief(Width, Height);
    Pave(relief, table);
    Light(relief, table);

    const float trayTop = Y(plan.HandTray);
    const bool hasTray = plan.HandTray != 0;
    // It reaches beyond the picture on the left, on the right and below, so that only its upper
    // edge is seen.
    auto tray = [&](float lower) { return Box(-20, trayTop + lower, Width + 40, Height, 0); };
    // `grown` is in units of the board but `trayLower` in pixels: 0.16 and -2.2 below both give a
    // brass rim of somewhat over 2 pixels.
    auto outline = [&](float grown, float trayLower) {
        std::vector<Relief::Shape> parts;
        for (const Place& part : plan.Frame)
            parts.push_back(Around(part, grown));
        if (hasTray)
            parts.push_back(tray(trayLower));
        return Together(parts);
    };
    const Substance metal = Brass(table.Metal);
    relief.Blur(outline(0.35f, 0), Shadow, 12, 4);
    // The wood laid next is a little smaller and leaves the rim of this metal uncovered.
    relief.Lay(outline(0.16f, -2.2f), metal, {2, 1.6f});
    relief.Lay(outline(0, 0), Wood(table.FrameDark, table.FrameLight), {3, 1.5f});
    relief.Lay(Around(plan.Field, 0.16f), metal, {1.4f, 1.2f});
    relief.Lay(Around(plan.Field), Flat(table.Seam));
    if (hasTray) {
        // Starts 5.5 pixels below the edge of the tray, which leaves a strip of wood above it. It
        // also covers the lower end of the seat that reaches into the tray.
        relief.Lay(tray(5.5f), Velvet(Lerp(table.FrameDark, Colour::Black, 0.25f)));
        relief.Shade(tray(5.5f), Shadow, 9, 4);
    }

    const Relief::Shape wells = Together({Around(plan.Wells[0]), Around(plan.Wells[1])});
    relief.Lay(wells, Velvet(Lerp(table.FrameDark, Colour::Black, 0.3f)));
    relief.Shade(wells, Shadow, 5, 2);

    std::vector<Relief::Shape> rivets;
    for (float side : {-1.f, 1.f}) {
        // On the wood between the field's brass and the outer edge; in the first plan that is
        // 7.79, between 7.62 and 7.95.
        const float z = plan.Field.Z + side * (plan.Field.HalfDepth + 0.33f);
        // The first lies beyond the seats, whose half width is at most 3.3.
        for (float x : {4.4f, 9.4f, 14.4f, 19.4f})
            rivets.insert(rivets.end(), {Disc(X(x), Y(z), plan.Rivet), Disc(X(-x), Y(z), plan.Rivet)});
    }
    relief.Lay(Together(rivets), metal, {plan.Rivet, 2});
    return relief.Finish();
}

// ---- What lies on them ----

Relief::Shape Diamond(float x, float y, float halfWidth, float halfHeight) {
    return [=](cairo_t* path) {
        cairo_move_to(path, x - halfWidth, y);
        cairo_line_to(path, x, y - halfHeight);
        cairo_line_to(path, x + halfWidth, y);
        cairo_line_to(path, x, y + halfHeight);
        cairo_close_path(path);
    };
}

Picture PaintDivider() {
    Relief relief(24, 250);
    // The rod goes 4 pixels past both ends, so no bevel closes it there, and the outer diamonds
    // are cut in half.
    const Relief::Shape rod = Together(
        {Box(9.6f, -4, 4.8f, 258, 0), Diamond(12, 125, 9, 15), Diamond(12, 0, 9, 11), Diamond(12, 250, 9, 11)});
    relief.Blur(rod, Shadow, 4);
    relief.Lay(rod, Brass(), {2.4f, 2});
    relief.Lay(Diamond(12, 125, 4.2f, 7.5f), Enamel(Hex(0x8A2A1C)), {3, 2});
    return relief.Finish();
}

// Is stretched along the shore.
Picture PaintCentreLine() {
    // The line runs 8 pixels past both sides, which makes all columns alike; otherwise stretching
    // would smear its ends.
    Relief relief(8, 8);
    relief.Blur(Box(-8, 2.6f, 24, 2.8f, 0), Shadow, 1.5f, 0.6f);
    relief.Lay(Box(-8, 3, 24, 2, 0), Brass(), {1, 0.8f});
    return relief.Finish();
}

Picture PaintSlot() {
    Relief relief(64, 64);
    const Relief::Shape hollow = Box(5, 5, 54, 54, 12);
    relief.Lay(hollow, Flat(Hex(0x0A0604, 0.32f)));
    relief.Shade(hollow, Hex(0x0A0402, 0.5f), 5, 2);
    // One pixel wide: the outer box is larger by 1 on each side, and so is its radius.
    relief.Lay(Between(Box(4, 4, 56, 56, 13), hollow), Flat(Hex(0xD9A441, 0.3f)));
    relief.Lay(Diamond(32, 32, 6, 6), Flat(Hex(0xD9A441, 0.16f)));
    return relief.Finish();
}

// The edges of the cards below the top one, and their shadow.
Picture PaintDeck() {
    Relief relief(80, 110);
    relief.Blur(Box(10, 14, 60, 88, 4), Shadow, 6, 2);
    // From the lowest card up. Each covers the one before except for 1.2 pixels at its bottom.
    for (int i = 5; i >= 0; i--) {
        auto down = static_cast<float>(i);
        relief.Lay(Box(10.6f, 13 + (1.2f * down), 58.8f, 84, 4), Flat(i % 2 ? Hex(0xC9B48A) : Hex(0x5A4028)));
    }
    return relief.Finish();
}

Picture PaintLaneGlow() {
    Relief relief(256, 100);
    const Relief::Shape lane = Box(4, 4, 248, 92, 6);
    relief.Lay(lane, Flat(Hex(0xFFFFFF, 0.1f)));
    relief.Shade(lane, Hex(0xFFFFFF, 0.9f), 11);
    const Relief::Shape edge = Between(lane, Box(5.2f, 5.2f, 245.6f, 89.6f, 5));
    relief.Blur(edge, Colour::White, 3);
    relief.Lay(edge, Flat(Colour::White));
    return relief.Finish();
}

// Each rune is a stem with some twigs, in a cell of its own. The picture repeats itself.
Picture PaintRunes() {
    constexpr int Cells = 6;
    constexpr float Cell = 24;
    // Offsets from the middle of a cell. They stay within 7 of it, while the cell reaches to 12,
    // so the glow has room before the edge.
    static constexpr Vector2 Twigs[][3] = {
        {{0, -7}, {5, -3}, {0, 1}}, {{-5, -6}, {0, -1}, {5, -6}}, {{-5, 6}, {0, 1}, {5, 6}}, {{0, -1}, {-5, 3}, {0, 7}},
        {{-4, -2}, {0, 0}, {4, 2}}, {{-5, -3}, {0, -7}, {5, -3}}, {{0, 0}, {5, 3}, {5, 7}}};
    Relief::Shape runes = [](cairo_t* path) {
        // The shape is drawn twice, for the glow and for the lines. The generator starts anew
        // inside of it, or the two would show different runes.
        std::minstd_rand chance(3);
        for (int i = 0; i < Cells * Cells; i++) {
            const int row = i / Cells;
            Vector2 middle{Cell * (static_cast<float>(i % Cells) + 0.5f), Cell * (static_cast<float>(row) + 0.5f)};
            cairo_move_to(path, middle.x, middle.y - 7);
            cairo_line_to(path, middle.x, middle.y + 7);
            for (int twig = 0; twig < 2; twig++) {
                // Without this the twig would be joined to the end of the stem by a line.
                cairo_new_sub_path(path);
                for (Vector2 point : Twigs[chance() % std::size(Twigs)])
                    cairo_line_to(path, middle.x + point.x, middle.y + point.y);
            }
        }
        cairo_set_line_width(path, 1.4);
        // Stroking also empties the path, so nothing is left of it to be filled.
        cairo_stroke(path);
    };
    Relief relief(Cells * Cell, Cells * Cell);
    relief.Lay(Box(0, 0, Cells * Cell, Cells * Cell, 0), Flat(Hex(0xFFFFFF, 0.12f)));
    relief.Blur(runes, Colour::White, 3);
    relief.Lay(runes, Flat(Colour::White));
    return relief.Finish();
}

}  // namespace

std::vector<PaintedFile> PaintBoardParts() {
    return {
        {"pictures/UI/Board/Divider.png", PaintDivider()},  {"pictures/UI/Board/CentreLine.png", PaintCentreLine()},
        {"pictures/UI/Board/Deck.png", PaintDeck()},        {"pictures/UI/Board/Runes.png", PaintRunes()},
        {"pictures/Common000/Board/Slot.png", PaintSlot()}, {"pictures/Common000/Board/LaneGlow.png", PaintLaneGlow()}};
}

// A name that no table has gives an empty list. Otherwise there is one picture for each plan.
std::vector<PaintedFile> PaintTables(std::string_view name) {
    std::vector<PaintedFile> files;
    for (const Table& table : Tables) {
        if (!name.empty() && name != table.Name)
            continue;
        for (const Plan& plan : Plans)
            files.push_back(
                {Format("pictures/Common000/Playmats/{0}/{1}", table.Name, plan.File), PaintTable(table, plan)});
    }
    return files;
}
