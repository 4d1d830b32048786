#include "MatPainter.h"

#include <cmath>
#include <numbers>

#include "engine/draw/CairoPicture.h"

namespace {

using MatPainter::Mat;

constexpr int FieldWidth = 1600, FieldHeight = 624;
// In hundredths of the width.
constexpr double Top = 100.0 * FieldHeight / FieldWidth, Horizon = Top / 2;
constexpr double MoonRadius = 2.1;
constexpr Colour Dark = Hex(0x0C0810);

void SetSource(cairo_t* cairo, Colour colour, double alpha) {
    cairo_set_source_rgba(cairo, colour.r, colour.g, colour.b, alpha);
}

// From one place to the other, and on beyond them.
void Wash(cairo_t* cairo, Vector2 from, Colour first, Vector2 to, Colour last) {
    cairo_pattern_t* wash = cairo_pattern_create_linear(from.x, from.y, to.x, to.y);
    cairo_pattern_add_color_stop_rgba(wash, 0, first.r, first.g, first.b, first.a);
    cairo_pattern_add_color_stop_rgba(wash, 1, last.r, last.g, last.b, last.a);
    cairo_set_source(cairo, wash);
    cairo_paint(cairo);
    cairo_pattern_destroy(wash);
}

void Streak(cairo_t* cairo, double x, double y, double length, double width) {
    cairo_move_to(cairo, x - (length / 2), y);
    cairo_line_to(cairo, x + (length / 2), y);
    cairo_set_line_width(cairo, width);
    cairo_stroke(cairo);
}

enum class Moon { Shown, Hidden };

// Returns where the moon stands.
Vector2 PaintSky(Canvas& canvas, const Mat& mat, Chance& chance, Moon moon) {
    cairo_t* cairo = canvas.Cairo();
    Wash(cairo, {0, Horizon}, mat.SkyBelow, {0, Top}, mat.SkyAbove);
    for (int i = 0; i < 110; i++) {
        double y = chance.Between(Horizon + 5, Top);
        SetSource(cairo, mat.Light, chance.Between(0.1, 0.6) * (y - Horizon) / Horizon);
        cairo_arc(cairo, chance.Between(0, 100), y, chance.Between(0.05, 0.15), 0, 2 * std::numbers::pi);
        cairo_fill(cairo);
    }
    const double moonX = chance.Between(54, 60), moonY = Top - 5.5;
    canvas.Glow(moonX, moonY, 13, mat.Light, 0.3);
    if (moon == Moon::Shown) {
        SetSource(cairo, Mix(mat.Light, mat.SkyBelow, 0.35), 1);
        cairo_arc(cairo, moonX, moonY, MoonRadius, 0, 2 * std::numbers::pi);
        cairo_fill(cairo);
    }
    for (int i = 0; i < 9; i++) {
        double x = chance.Between(0, 100), y = chance.Between(Horizon + 8, Top - 3), length = chance.Between(6, 14);
        SetSource(cairo, Mix(mat.SkyBelow, mat.Light, 0.2), 0.16);
        Streak(cairo, x, y, length, 0.9);
        Streak(cairo, x + (length / 3), y - 0.9, length * 0.8, 0.9);
    }
    return {static_cast<float>(moonX), static_cast<float>(moonY)};
}

void PaintHills(Canvas& canvas, Colour colour, double lowest, double highest, Chance& chance) {
    std::vector<double> ridge;
    for (double x = -10; x < 120; x += chance.Between(7, 13))
        ridge.insert(ridge.end(), {x, Horizon + chance.Between(lowest, highest)});
    cairo_t* cairo = canvas.Cairo();
    canvas.Smooth(ridge.data(), ridge.size() / 2, false);
    cairo_line_to(cairo, 120, Horizon);
    cairo_line_to(cairo, -10, Horizon);
    SetSource(cairo, colour, 1);
    cairo_fill(cairo);
}

// The farther away, the more of the haze's colour all but its lights have.
void Stand(Canvas& canvas, const ShapeBook& book, const char* shape, Vector2 foot, double height, Colour haze,
           double distance) {
    Colours colours = CardPainter::ColoursOf(shape);
    for (auto& [name, colour] : colours)
        colour = Mix(colour, haze, name == "flame" || name == "light" ? distance / 3 : distance);
    Canvas measure;
    measure.SetLayer(Canvas::Layer::Figure);
    measure.Paint(book, shape, colours);
    const Canvas::Extent extent = measure.FindExtent();
    const double scale = height / extent.Height;
    cairo_save(canvas.Cairo());
    cairo_translate(canvas.Cairo(), foot.x - ((extent.Left + (extent.Width / 2)) * scale),
                    foot.y - (extent.Bottom * scale));
    cairo_scale(canvas.Cairo(), scale, scale);
    canvas.Paint(book, shape, colours);
    cairo_restore(canvas.Cairo());
}

void PaintShore(Canvas& canvas, const ShapeBook& book, const Mat& mat, Chance& chance) {
    auto row = [&](double foot, double height, double gap, double darkness, double distance) {
        for (double x = chance.Between(0, gap); x < 102; x += gap * chance.Between(0.6, 1.5)) {
            Vector2 place{static_cast<float>(x), static_cast<float>(Horizon + (foot * chance.Between(0.7, 1)))};
            Stand(canvas, book, mat.Shore[chance.Below(static_cast<int>(mat.Shore.size()))], place,
                  height * chance.Between(0.75, 1.25), Mix(mat.SkyBelow, Dark, darkness), distance);
        }
    };
    PaintHills(canvas, Mix(mat.SkyBelow, mat.SkyAbove, 0.6), 4, 10, chance);
    PaintHills(canvas, Mix(mat.SkyBelow, Dark, 0.4), 3, 5.5, chance);
    row(2.8, 4.2, 4.2, 0.45, 0.93);
    PaintHills(canvas, Mix(mat.SkyBelow, Dark, 0.56), 1.2, 2.6, chance);
    row(-0.2, 5.6, 7, 0.66, 0.8);
    for (size_t i = 0; i < mat.Landmarks.size(); i++) {
        Vector2 foot{i == 0 ? 13.f : 87.f, Horizon};
        Stand(canvas, book, mat.Landmarks[i], foot, 14, Mix(mat.SkyBelow, Dark, 0.6), 0.76);
    }
}

// Bands of light that the waves part, fainter towards whoever looks.
void PaintMoonlight(Canvas& canvas, Vector2 moon, const Mat& mat) {
    constexpr int Bands = 9;
    const double middle = (2 * Horizon) - moon.y;
    canvas.Glow(moon.x, middle, 3 * MoonRadius, mat.Light, 0.2);
    cairo_t* cairo = canvas.Cairo();
    for (int i = 0; i < Bands; i++) {
        const double height = 1 - ((2 * i + 1.0) / Bands);
        const double halfWidth = MoonRadius * std::sqrt(1 - (height * height));
        const double shift = (i % 2 == 0 ? 0.12 : -0.12) * (1 + (0.2 * i));
        cairo_save(cairo);
        cairo_translate(cairo, moon.x + shift, middle + (height * MoonRadius));
        cairo_scale(cairo, halfWidth, 0.21);
        cairo_arc(cairo, 0, 0, 1, 0, 2 * std::numbers::pi);
        cairo_restore(cairo);
        SetSource(cairo, Mix(mat.Light, mat.Water, 0.3), 0.42 - (0.025 * i));
        cairo_fill(cairo);
    }
}

// Mirrors what stands above it, in thin strips that the waves shift.
void PaintWater(Canvas& canvas, const Canvas& above, Vector2 moon, const Mat& mat, Chance& chance) {
    cairo_t* cairo = canvas.Cairo();
    cairo_save(cairo);
    cairo_rectangle(cairo, 0, 0, 100, Horizon);
    cairo_clip(cairo);
    cairo_save(cairo);
    cairo_identity_matrix(cairo);
    const int shore = FieldWidth - (FieldHeight / 2);
    for (int depth = 0; depth < FieldHeight / 2; depth++) {
        double shift = (1 + (depth / 45.0)) * std::sin(22 * std::log(12.0 + depth));
        cairo_set_source_surface(cairo, above.Surface(), shift, (2 * depth) + 1);
        cairo_pattern_set_extend(cairo_get_source(cairo), CAIRO_EXTEND_PAD);
        cairo_rectangle(cairo, 0, shore + depth, FieldWidth, 1);
        cairo_fill(cairo);
    }
    cairo_restore(cairo);
    Wash(cairo, {0, Horizon}, mat.Water.WithAlpha(0.5f), {0, 0}, Mix(mat.Water, Dark, 0.3).WithAlpha(0.86f));
    PaintMoonlight(canvas, moon, mat);
    for (int i = 0; i < 130; i++) {
        double depth = chance.Between(0.03, 1);
        SetSource(cairo, Mix(mat.Water, mat.Light, 0.4), chance.Between(0.05, 0.17));
        Streak(cairo, chance.Between(0, 100), Horizon * (1 - depth), chance.Between(1, 3) * (1 + depth),
               0.1 + (0.16 * depth));
    }
    cairo_restore(cairo);
}

// The field lies lower than its frame.
void PaintShadowOfFrame(cairo_t* cairo) {
    const Colour shadow = Dark.WithAlpha(0.7f), none = Dark.WithAlpha(0);
    Wash(cairo, {0, Top}, shadow, {0, Top - 2.2}, none);
    Wash(cairo, {0, 0}, shadow, {0, 1}, none);
    Wash(cairo, {0, 0}, shadow, {1.8f, 0}, none);
    Wash(cairo, {100, 0}, shadow, {98.6f, 0}, none);
}

}  // namespace

const std::vector<Mat>& MatPainter::AllMats() {
    static const std::vector<Mat> mats = {
        {"Original",
         Hex(0x241C3C),
         Hex(0x7A4A4C),
         Hex(0x1C3A48),
         Hex(0xFFE2A8),
         {"gabled_house", "gabled_house", "gabled_house", "lamp_post", "kettle_house", "pine"},
         {"bell_tower", "great_lamp"},
         {"kettle", "mouse", "candle"}},
        {"Quellin",
         Hex(0x12262A),
         Hex(0x4A6A48),
         Hex(0x122A3C),
         Hex(0xE4F4B8),
         {"reeds", "willow", "stilt_house", "reeds", "willow"},
         {"old_willow", "marsh_house"},
         {"heron", "toad", "toadstool"}},
        {"Sorvane",
         Hex(0x121C3A),
         Hex(0x3E5F86),
         Hex(0x0E3436),
         Hex(0xD8ECFF),
         {"drowned_arch", "sail", "book_stack", "gabled_house", "bell_tower"},
         {"drowned_arch", "bell_tower"},
         {"owl", "fish", "bell"}},
        {"Karsith",
         Hex(0x2A1418),
         Hex(0x8A4426),
         Hex(0x222632),
         Hex(0xFFC884),
         {"chimney", "pine", "kettle_house", "pine", "gabled_house"},
         {"kettle_house", "chimney"},
         {"anvil", "hedgehog", "gear"}},
        {"RealmsOfUmbrath",
         Hex(0x120E22),
         Hex(0x4E3A6C),
         Hex(0x12262C),
         Hex(0xDCCBFF),
         {"crooked_tree", "grave", "mushrooms", "grave", "standing_stone"},
         {"crooked_tree", "drowned_arch"},
         {"ghost", "moth", "mushrooms"}},
    };
    return mats;
}

Picture MatPainter::PaintField(const Mat& mat, const ShapeBook& book) {
    Chance chance(mat.Name);
    Chance same = chance;
    Canvas field(FieldWidth);
    const Vector2 moon = PaintSky(field, mat, chance, Moon::Shown);
    PaintShore(field, book, mat, chance);

    // The strips would make an angular lump of the moon's disc.
    Canvas mirrored(FieldWidth);
    PaintSky(mirrored, mat, same, Moon::Hidden);
    PaintShore(mirrored, book, mat, same);
    PaintWater(field, mirrored, moon, mat, chance);
    PaintShadowOfFrame(field.Cairo());
    // The field is the lower part of its square canvas, and rows go from the bottom up.
    Picture picture = PictureOf(field.Surface(), ColumnsAPixel::One);
    picture.Height = FieldHeight;
    picture.Pixels.resize(size_t{4} * FieldWidth * FieldHeight);
    return picture;
}

Picture MatPainter::PaintProp(const Mat& mat, size_t index, const ShapeBook& book) {
    constexpr int Size = 200;
    Canvas measure;
    measure.SetLayer(Canvas::Layer::Figure);
    measure.Paint(book, mat.Props[index], CardPainter::ColoursOf(mat.Props[index]));
    const Canvas::Extent extent = measure.FindExtent();

    Canvas canvas(Size);
    canvas.SetLayer(Canvas::Layer::Figure);
    const double height = 92 * extent.Height / std::max(extent.Width, extent.Height);
    Stand(canvas, book, mat.Props[index], {50, 4}, height, mat.SkyBelow, 0.18);
    return PictureOf(canvas.Surface(), ColumnsAPixel::One);
}
