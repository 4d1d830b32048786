/*
 * Paints backdrops in a square of 100 by 100 units, with y growing upwards. An attribute picks the
 * palette, and a landscape, a table or a burst of light is then laid down from back to front,
 * while the vignette goes over what is already there. Random choices come from the one Chance that
 * the caller passes in, so a draw that is added or moved shifts those after it and changes the
 * picture.
 */
#include "Scenery.h"

#include <cmath>
#include <numbers>

static constexpr double FullTurn = 2 * std::numbers::pi;

static void SetSource(cairo_t* cairo, Colour colour, double alpha = 1) {
    cairo_set_source_rgba(cairo, colour.r, colour.g, colour.b, alpha);
}

// Fills the current path and leaves it empty. The gradient starts at `to`, the upper end; beyond
// its range cairo goes on with the end colours.
static void FillGradient(cairo_t* cairo, Colour above, Colour below, double from, double to) {
    cairo_pattern_t* gradient = cairo_pattern_create_linear(0, to, 0, from);
    cairo_pattern_add_color_stop_rgb(gradient, 0, above.r, above.g, above.b);
    cairo_pattern_add_color_stop_rgb(gradient, 1, below.r, below.g, below.b);
    cairo_set_source(cairo, gradient);
    cairo_fill(cairo);
    cairo_pattern_destroy(gradient);
}

// ---- Landscapes ----

const Scenery::Palette& Scenery::PaletteOf(CardSubtype attribute) {
    // Static, so the returned reference stays valid. Each list needs three landmarks, as
    // PutLandmark picks an index below 3 without looking at the size.
    static const std::pair<CardSubtype, Palette> palettes[] = {
        {CardSubtype::Strength,
         {Hex(0x8C2F2B),
          Hex(0xF4A259),
          Hex(0xFFE9B0),
          Hex(0x7A3B2E),
          Hex(0xD9482B),
          {"kettle_house", "chimney", "pine"}}},
        {CardSubtype::Intelligence,
         {Hex(0x1F3B63),
          Hex(0x6FB7C8),
          Hex(0xE8FBFF),
          Hex(0x24556B),
          Hex(0x2F8FC4),
          {"drowned_arch", "book_stack", "sail"}}},
        {CardSubtype::Willpower,
         {Hex(0xC27A2C),
          Hex(0xFFE09A),
          Hex(0xFFF8DC),
          Hex(0x8A6A3B),
          Hex(0xF0B429),
          {"bell_tower", "lamp_post", "gabled_house"}}},
        {CardSubtype::Agility,
         {Hex(0x173B3A),
          Hex(0x7CB67A),
          Hex(0xF7FBD0),
          Hex(0x2C5B3F),
          Hex(0x4FA35B),
          {"reeds", "stilt_house", "willow"}}},
        {CardSubtype::Endurance,
         {Hex(0x34244A),
          Hex(0xB58AA5),
          Hex(0xFBE7F2),
          Hex(0x4B3A52),
          Hex(0x8E5BA6),
          {"crooked_tree", "mushrooms", "grave"}}},
    };
    static const Palette road = {Hex(0x4B6A78), Hex(0xF3D3A0), Hex(0xFFF3D6),
                                 Hex(0x8C6A3E), Hex(0xB98B4E), {"signpost", "gabled_house", "haystack"}};
    for (const auto& [subtype, palette] : palettes) {
        if (subtype == attribute)
            return palette;
    }
    return road;
}

// How far the points of a crest lie apart. The first and the last are that far outside the picture.
static constexpr double CrestStep = 4;

// One row of hills, as a sheet of paper with its shadow on the row behind it.
static void PaintHills(cairo_t* cairo, double height, double swing, Colour colour, Chance& chance,
                       std::vector<std::pair<double, double>>& crest) {
    // About one wave across the picture at full swing, and two to three at 0.35 of it. A crest at
    // 52 with a swing of 5.5 thus stays between about 44.6 and 59.4.
    double phases[] = {chance.Between(0, FullTurn), chance.Between(0, FullTurn)};
    double waves[] = {chance.Between(0.7, 1.3), chance.Between(2, 3)};
    crest.clear();
    // Gives 28 points, from x = -4 to x = 104. PaintLandscape finds them by index and relies on
    // this start and step.
    for (double x = -CrestStep; x <= 100 + CrestStep; x += CrestStep)
        crest.emplace_back(x, height + (swing * std::sin(phases[0] + (x / 100 * FullTurn * waves[0]))) +
                                  (swing * 0.35 * std::sin(phases[1] + (x / 100 * FullTurn * waves[1]))));
    auto trace = [&](double lift) {
        cairo_new_path(cairo);
        for (auto [x, y] : crest)
            cairo_line_to(cairo, x, y + lift);
        cairo_line_to(cairo, 104, -5);
        cairo_line_to(cairo, -4, -5);
        cairo_close_path(cairo);
    };
    // The shadow is the same sheet, 1.6 higher. It must come first: the hill then covers all but a
    // thin rim above the crest.
    trace(1.6);
    SetSource(cairo, Hex(0x1B1020), 0.22);
    cairo_fill(cairo);
    trace(0);
    FillGradient(cairo, Mix(colour, Hex(0xFFE9C0), 0.14), Mix(colour, Hex(0x22142A), 0.3), height - 30, height + swing);
}

static void PaintSky(Canvas& canvas, const Scenery::Palette& sky, Chance& chance) {
    cairo_t* cairo = canvas.Cairo();
    cairo_rectangle(cairo, 0, 0, 100, 100);
    FillGradient(cairo, sky.SkyAbove, sky.SkyBelow, 30, 100);

    double sunX = chance.Below(2) ? chance.Between(14, 30) : chance.Between(70, 86);
    double sunY = chance.Between(68, 84);
    canvas.Glow(sunX, sunY, 60, sky.Light, 0.6);
    cairo_new_path(cairo);
    cairo_arc(cairo, sunX, sunY, chance.Between(6, 10), 0, FullTurn);
    SetSource(cairo, sky.Light);
    cairo_fill(cairo);
    for (int i = 0; i < 3; i++) {
        double y = chance.Between(62, 94);
        double x = chance.Between(-10, 80);
        cairo_set_line_width(cairo, chance.Between(2, 4.5));
        SetSource(cairo, sky.Light, 0.16);
        cairo_move_to(cairo, x, y);
        cairo_line_to(cairo, x + chance.Between(20, 45), y + 0.5);
        cairo_stroke(cairo);
    }
}

// In the colours of the distance: `haze` tells how much of the hill's colour lies over them.
static void PutLandmark(Canvas& canvas, const ShapeBook& book, const Scenery::Palette& land, const Colours& colours,
                        std::pair<double, double> place, double size, Colour hill, double haze, Chance& chance) {
    // A copy, as the caller's colours serve the other landmarks too. At a haze of 0.62 a colour
    // keeps 0.38 * 0.8, about 0.3 of itself.
    Colours distant = colours;
    for (auto& [name, colour] : distant)
        colour = Mix(Mix(colour, hill, haze), land.Land, 0.2);
    cairo_t* cairo = canvas.Cairo();
    cairo_save(cairo);
    cairo_translate(cairo, place.first, place.second);
    double scale = size * chance.Between(0.85, 1.15);
    cairo_scale(cairo, chance.Below(2) ? scale : -scale, scale);
    canvas.Paint(book, land.Landmarks[static_cast<size_t>(chance.Below(3))], distant);
    cairo_restore(cairo);
}

void Scenery::PaintLandscape(Canvas& canvas, const ShapeBook& book, const Palette& sky, const Palette& land,
                             const Colours& colours, Chance& chance) {
    PaintSky(canvas, sky, chance);
    std::vector<std::pair<double, double>> crest;
    for (int row = 0; row < 3; row++) {
        // From far to near, the height falls from 52 over 37 to 22, and the share of the land's
        // colour grows from 0.42 over 0.71 to 1.
        Colour colour = Mix(sky.SkyBelow, land.Land, 0.42 + (0.29 * row));
        PaintHills(canvas.Cairo(), 52 - (15 * row), 5.5 - row, colour, chance, crest);
        if (row == 2)
            break;
        // Landmarks stand left and right of the subject.
        for (double side : {chance.Between(4, 22), chance.Between(78, 96)}) {
            // The crest begins at -4, hence the shift. A side of 22 gives 6.5, cut to 6, the point
            // at x = 20; 96 gives 25, still within the 28 points. The foot sinks 2 units into the
            // hill.
            const auto& [x, y] = crest[static_cast<size_t>((side + CrestStep) / CrestStep)];
            PutLandmark(canvas, book, land, colours, {x, y - 2}, 0.2 + (0.1 * row), colour, 0.62 - (0.2 * row), chance);
        }
    }
    canvas.Glow(50, 42, 46, sky.Light, 0.32);
}

// ---- Things and deeds ----

void Scenery::PaintTable(Canvas& canvas, const Palette& palette, Chance& chance) {
    cairo_t* cairo = canvas.Cairo();
    const Colour wood = Hex(0x5A3A26);
    for (int plank = 0; plank < 4; plank++) {
        cairo_rectangle(cairo, 0, plank * 25, 100, 25);
        Colour colour = Mix(wood, Hex(0x8A5A36), chance.Between(0, 0.5));
        FillGradient(cairo, Mix(colour, Hex(0xC98B52), 0.2), Mix(colour, Hex(0x24130E), 0.35), plank * 25,
                     (plank * 25) + 25);
        for (int grain = 0; grain < 3; grain++) {
            // The grain starts 4 to 21 units up the plank and bends by at most 3, so it stays
            // between 1 and 24 and never crosses a joint.
            double y = (plank * 25) + chance.Between(4, 21);
            cairo_move_to(cairo, -2, y);
            cairo_curve_to(cairo, 30, y + chance.Between(-3, 3), 70, y + chance.Between(-3, 3), 102, y);
            cairo_set_line_width(cairo, 0.6);
            SetSource(cairo, Hex(0x2B170F), 0.45);
            cairo_stroke(cairo);
        }
    }
    // A strip of cloth shows the attribute.
    cairo_save(cairo);
    cairo_translate(cairo, 50, 50);
    cairo_rotate(cairo, chance.Between(-0.2, 0.2));
    // Reaches 70 to each side, so its ends stay outside the picture even when it is turned by 0.2,
    // about 11 degrees.
    cairo_rectangle(cairo, -70, -17, 140, 34);
    canvas.FillPaper(Mix(palette.Accent, Hex(0x3A1E18), 0.25));
    cairo_rotate(cairo, chance.Between(-0.16, 0.16));
    const double sheet[] = {-37, -36, 0, -39, 38, -35, 35, 0, 38, 36, 0, 38, -36, 38, -39, 2};
    cairo_new_path(cairo);
    for (size_t i = 0; i < 8; i++)
        cairo_line_to(cairo, sheet[2 * i], sheet[(2 * i) + 1]);
    cairo_close_path(cairo);
    canvas.FillPaper(Hex(0xE8CF9F));
    cairo_restore(cairo);
    canvas.Glow(34, 70, 72, Hex(0xFFE2A0), 0.6);
}

void Scenery::PaintBurst(Canvas& canvas, const Palette& palette, const Palette& other, Chance& chance) {
    cairo_t* cairo = canvas.Cairo();
    cairo_rectangle(cairo, 0, 0, 100, 100);
    FillGradient(cairo, Mix(palette.SkyAbove, Hex(0x120A14), 0.25), other.Land, 0, 100);
    double turn = chance.Between(0, 1);
    constexpr int Rays = 14;
    for (int ray = 0; ray < Rays; ray++) {
        double from = (ray + turn) * FullTurn / Rays;
        // A ray fills 28 to 62 percent of its step, so a gap to the next one remains.
        double reach = chance.Between(0.28, 0.62) * FullTurn / Rays;
        cairo_move_to(cairo, 50, 48);
        // The farthest corner is about 72 units from the middle, so with 90 no ray ends inside the
        // picture.
        cairo_line_to(cairo, 50 + (90 * std::cos(from)), 48 + (90 * std::sin(from)));
        cairo_line_to(cairo, 50 + (90 * std::cos(from + reach)), 48 + (90 * std::sin(from + reach)));
        cairo_close_path(cairo);
        // The colours alternate all the way round only because the number of rays is even.
        SetSource(cairo, ray % 2 ? palette.SkyBelow : other.Accent, 0.4);
        cairo_fill(cairo);
    }
    canvas.Glow(50, 48, 62, palette.Light, 0.95);
}

void Scenery::PaintVignette(Canvas& canvas) {
    // Clear up to about 46 units from the middle, then darker outwards. The corners, about 71
    // away, lie three quarters of the way to 78 and get an alpha of nearly 0.5.
    cairo_pattern_t* dark = cairo_pattern_create_radial(50, 52, 46, 50, 50, 78);
    cairo_pattern_add_color_stop_rgba(dark, 0, 0.1, 0.04, 0.06, 0);
    cairo_pattern_add_color_stop_rgba(dark, 1, 0.1, 0.04, 0.06, 0.62);
    cairo_rectangle(canvas.Cairo(), 0, 0, 100, 100);
    cairo_set_source(canvas.Cairo(), dark);
    cairo_fill(canvas.Cairo());
    cairo_pattern_destroy(dark);
}
