/*
 * Turns a description such as "800x500 Dusk, ..." into a picture. The first part gives the size,
 * the sky and words for special treatment; each further part is a layer, painted over those before
 * it. In view units the height is 100, y grows upwards and x = 0 is the middle. Cut figures are
 * painted on a canvas of their own and then put on the stage. Halo and tints rework the pixels
 * only when all layers are there.
 */
#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "CardPainter.h"
#include "base/Text.h"
#include "engine/draw/CairoPicture.h"

// Backdrops and tiles of the menus. views/Menu.txt tells how they are written.

namespace {

// The landmarks are empty, so these must not be the land of Scenery::PaintLandscape, which picks
// one of three.
const Scenery::Palette Dusk = {Hex(0x1E1B45), Hex(0xF59A55), Hex(0xFFE9C2), Hex(0x3B2748), Hex(0xC4452F), {}, true};
const Scenery::Palette Night = {Hex(0x0B0E26), Hex(0x8A4A52), Hex(0xFFE9C2), Hex(0x1D1630), Hex(0xD9482B), {}, true};
const Scenery::Palette Room = {Hex(0x24140E), Hex(0x7A4522), Hex(0xFFD890), Hex(0x3A2316), Hex(0xC4452F), {}};
const Scenery::Palette Blue = {Hex(0x0C1236), Hex(0x7A4E7E), Hex(0xFFE9C2), Hex(0x1A2144), Hex(0xC4452F), {}, true};

// Attributes are tried first. The names with "Clear" share a palette with their plain ones;
// PaintView leaves out the sky by that ending.
const Scenery::Palette& FindPalette(const std::string& name) {
    if (auto attribute = ParseEnum<CardSubtype>(name))
        return Scenery::PaletteOf(*attribute);
    if (name == "Dusk" || name == "Clear")
        return Dusk;
    if (name == "Blue" || name == "BlueClear")
        return Blue;
    if (name == "Room")
        return Room;
    if (name == "Night")
        return Night;
    throw std::runtime_error("There is no sky \"" + name + "\"");
}

struct Layer {
    std::string Shape;
    // X and Y say where the shape's origin goes, in view units. A negative scale mirrors it.
    double X = 0, Y = 0, Scale = 1;
    double Haze = 0, Dark = 0;
    // How far all that lies behind it is out of focus.
    double Soft = 0;
    bool IsCut = false;
    // How wide its paper edge is beside the usual one.
    double Edge = 1;
};

Layer ReadLayer(const std::string& text) {
    std::istringstream words(text);
    Layer layer;
    words >> layer.Shape;
    // Taken from the back, so free numbers fill X, then Y, then Scale. "pine -30 12 0.5 haze 0.4"
    // stands at -30, 12 in half size; a fourth free number throws.
    std::vector<double*> unread = {&layer.Scale, &layer.Y, &layer.X};
    for (std::string word; words >> word;) {
        if (word == "cut") {
            layer.IsCut = true;
        } else if (word == "edge") {
            words >> layer.Edge;
        } else if (word == "haze" || word == "dark" || word == "soft") {
            words >> (word == "haze" ? layer.Haze : word == "dark" ? layer.Dark : layer.Soft);
        } else if (auto number = Text::ToDouble(word); number && !unread.empty()) {
            *unread.back() = *number;
            unread.pop_back();
        } else {
            throw std::runtime_error("\"" + word + "\" means nothing in: " + text);
        }
    }
    return layer;
}

// What shines keeps its colour.
Colours Dimmed(Colours colours, const Layer& layer, const Scenery::Palette& palette) {
    // Darkness comes first and haze lies over it: with a dark of 0.5 and a haze of 0.4, a colour
    // keeps 0.5 * 0.6 = 0.3 of itself.
    for (auto& [name, colour] : colours) {
        if (name != "flame" && name != "light" && name != "gold")
            colour = Mix(Mix(colour, Mix(palette.SkyAbove, palette.Land, 0.5), layer.Dark),
                         Mix(palette.SkyAbove, palette.SkyBelow, 0.42), layer.Haze);
    }
    return colours;
}

// Takes over the pattern: the caller must not use or destroy it afterwards.
void Cover(cairo_t* cairo, cairo_pattern_t* pattern) {
    cairo_set_source(cairo, pattern);
    cairo_paint(cairo);
    cairo_pattern_destroy(pattern);
}

void PaintSky(Canvas& canvas, const Scenery::Palette& palette, double halfWidth, Chance& chance) {
    cairo_t* cairo = canvas.Cairo();
    const Colour middle = Mix(Mix(palette.SkyAbove, palette.SkyBelow, 0.45), palette.Accent, 0.18);
    cairo_pattern_t* sky = cairo_pattern_create_linear(0, 100, 0, 38);
    for (auto [offset, colour] : {std::pair(0.0, palette.SkyAbove), {0.55, middle}, {1.0, palette.SkyBelow}})
        cairo_pattern_add_color_stop_rgb(sky, offset, colour.r, colour.g, colour.b);
    Cover(cairo, sky);
    // About one star for each unit of width, so 160 for 800x500. They fade towards the horizon:
    // the factor (y - 64) / 40 falls from 0.9 at the top to 0.05 at 66.
    for (int star = 0; palette.IsNight && star < 2 * halfWidth; star++) {
        const double y = chance.Between(66, 100);
        cairo_new_path(cairo);
        cairo_arc(cairo, chance.Between(-halfWidth, halfWidth), y, chance.Between(0.07, 0.22), 0, 7);
        cairo_set_source_rgba(cairo, 1, 0.94, 0.8, (y - 64) / 40 * chance.Between(0.4, 1));
        cairo_fill(cairo);
    }
}

// Three boxes are nearly as good as a lens.
void Soften(cairo_surface_t* surface, int radius) {
    cairo_surface_flush(surface);
    const int width = cairo_image_surface_get_width(surface), height = cairo_image_surface_get_height(surface);
    const int stride = cairo_image_surface_get_stride(surface);
    uint8_t* pixels = cairo_image_surface_get_data(surface);
    std::vector<int> line;
    // Works on a row or a column, depending on `step`. The sum slides along, so the time hardly
    // depends on the radius: with a radius of 2, pixel 5 averages 3 to 7, then 8 is added and 3
    // taken off.
    auto soften = [&](uint8_t* first, int step, int count) {
        line.resize(count);
        for (int pass = 0; pass < 3; pass++) {
            int sum = 0;
            // Beyond the ends the border pixel is repeated, so the edges don't fade.
            auto at = [&](int i) { return static_cast<int>(first[std::clamp(i, 0, count - 1) * step]); };
            for (int i = -radius; i <= radius; i++)
                sum += at(i);
            for (int i = 0; i < count; i++) {
                line[i] = sum / (2 * radius + 1);
                sum += at(i + radius + 1) - at(i - radius);
            }
            // Written back only after the pass, as the sliding sum still needs the old values.
            for (int i = 0; i < count; i++)
                first[i * step] = static_cast<uint8_t>(line[i]);
        }
    };
    for (int channel = 0; channel < 4; channel++) {
        for (int y = 0; y < height; y++)
            soften(pixels + y * stride + channel, 4, width);
        for (int x = 0; x < width; x++)
            soften(pixels + 4 * x + channel, stride, height);
    }
    cairo_surface_mark_dirty(surface);
}

void PaintDarkCorners(cairo_t* cairo, double halfWidth) {
    // Stretches the circle to the shape of the view. The scale is not undone, so nothing may be
    // painted in view units after this.
    cairo_scale(cairo, halfWidth / 50, 1);
    cairo_pattern_t* dark = cairo_pattern_create_radial(0, 52, 34, 0, 50, 78);
    cairo_pattern_add_color_stop_rgba(dark, 0, 0.07, 0.03, 0.08, 0);
    cairo_pattern_add_color_stop_rgba(dark, 1, 0.07, 0.03, 0.08, 0.6);
    Cover(cairo, dark);
}

// Only what is more than two thirds solid remains: glows would end at the edge of the picture.
int WithoutGlow(int alpha) {
    // 170 and less become 0, 200 becomes 90, and 255 stays.
    return std::max(0, (3 * alpha) - (2 * 255));
}

// For the shader of three colours: blue for outlines, red for what is dark, green for what is light.
void SplitByBrightness(Picture& picture) {
    for (int y = 0; y < picture.Height; y++) {
        for (int x = 0; x < picture.Width; x++) {
            uint8_t* pixel = picture.At(x, y);
            // Taken before the channels are overwritten. Below about 0.16 a pixel is all outline,
            // from 0.75 on all light, and between 0.24 and 0.35 only red.
            const double brightness = (0.3 * pixel[0] + 0.6 * pixel[1] + 0.1 * pixel[2]) / 255;
            const double outline = std::clamp((0.24 - brightness) * 12, 0.0, 1.0);
            const double light = std::clamp((brightness - 0.35) * 2.5, 0.0, 1.0);
            pixel[0] = static_cast<uint8_t>(150 * (1 - outline) * (1 - light));
            pixel[1] = static_cast<uint8_t>(255 * light);
            pixel[2] = static_cast<uint8_t>(255 * outline);
            pixel[3] = static_cast<uint8_t>(WithoutGlow(pixel[3]));
        }
    }
}

void DropGlows(cairo_surface_t* surface) {
    cairo_surface_flush(surface);
    uint8_t* pixels = cairo_image_surface_get_data(surface);
    const int count = cairo_image_surface_get_stride(surface) * cairo_image_surface_get_height(surface);
    for (int i = 0; i < count; i += 4) {
        const int alpha = pixels[i + 3];
        const int kept = WithoutGlow(alpha);
        // Colours in a cairo surface are multiplied by alpha, so they must shrink with it: when
        // alpha goes from 200 to 90, a 100 becomes 45.
        for (int channel = 0; channel < 4; channel++)
            pixels[i + channel] = static_cast<uint8_t>(alpha > 0 ? pixels[i + channel] * kept / alpha : 0);
    }
    cairo_surface_mark_dirty(surface);
}

// White light in the shape of the picture.
void TurnIntoHalo(cairo_surface_t* surface) {
    DropGlows(surface);
    Soften(surface, cairo_image_surface_get_width(surface) / 40);
    cairo_t* cairo = cairo_create(surface);
    // Changes the colour to white but keeps the alpha, which holds the blurred shape.
    cairo_set_operator(cairo, CAIRO_OPERATOR_ATOP);
    cairo_set_source_rgb(cairo, 1, 1, 1);
    cairo_paint(cairo);

    // Where the picture reaches its border, the light would end in a straight line.
    cairo_set_operator(cairo, CAIRO_OPERATOR_DEST_IN);
    const double side = cairo_image_surface_get_width(surface);
    for (const bool isUpright : {false, true}) {
        // Only the alpha of the fade counts here. The two passes multiply, so corners fade in both
        // directions.
        cairo_pattern_t* fade = cairo_pattern_create_linear(0, 0, isUpright ? 0 : side, isUpright ? side : 0);
        cairo_pattern_add_color_stop_rgba(fade, 0, 1, 1, 1, 0);
        cairo_pattern_add_color_stop_rgba(fade, 0.06, 1, 1, 1, 1);
        cairo_pattern_add_color_stop_rgba(fade, 0.94, 1, 1, 1, 1);
        cairo_pattern_add_color_stop_rgba(fade, 1, 1, 1, 1, 0);
        cairo_set_source(cairo, fade);
        cairo_paint(cairo);
        cairo_pattern_destroy(fade);
    }
    cairo_destroy(cairo);
}

// Shadows and glows may fade out there. The last row is the upper one.
bool ReachesUpperEdge(const Picture& view) {
    constexpr int Solid = 128;
    for (int x = 0; x < view.Width; x++) {
        if (view.At(x, view.Height - 1)[3] >= Solid)
            return true;
    }
    return false;
}

}  // namespace

Picture CardPainter::PaintView(const std::string& path, ViewParts shown) const {
    const std::vector<std::string> parts = Text::Split(_book.FindPicture(path).value(), ',');
    int width = 0, height = 0;
    char by = 0;
    std::string sky;
    if (!(std::istringstream(parts[0]) >> width >> by >> height >> sky))
        throw std::runtime_error(path + " needs a size and a sky first, such as \"800x500 Dusk\"");

    // Canvases are square; the picture is their lower left part.
    const int side = std::max(width, height);
    // 800x500 gives 80: the view is 160 units wide and 100 high. The scale below is then 500 /
    // 800, so 100 units fill 500 of the 800 pixels.
    const double halfWidth = 50.0 * width / height;
    auto useViewUnits = [&](Canvas& canvas) {
        cairo_scale(canvas.Cairo(), 1.0 * height / side, 1.0 * height / side);
        cairo_translate(canvas.Cairo(), halfWidth, 0);
    };
    // Starts from the path alone, and the colours are mixed before the stars draw from it. A view
    // and its figures painted separately thus draw their colours from the same point.
    Chance chance(path);
    const Scenery::Palette& palette = FindPalette(sky);
    const Colours colours = MixColours(palette, chance);
    const bool hasSky = shown == ViewParts::All && !sky.ends_with("Clear");
    Canvas stage(side);
    useViewUnits(stage);
    if (hasSky)
        PaintSky(stage, palette, halfWidth, chance);

    for (size_t i = 1; i < parts.size(); i++) {
        const Layer layer = ReadLayer(parts[i]);
        if (shown == ViewParts::Figures && !layer.IsCut)
            continue;
        auto paint = [&](Canvas& canvas, Canvas::Layer what) {
            cairo_save(canvas.Cairo());
            cairo_translate(canvas.Cairo(), layer.X, layer.Y);
            // Only the width may be negative, so a mirrored shape still stands upright.
            cairo_scale(canvas.Cairo(), layer.Scale, std::abs(layer.Scale));
            canvas.SetLayer(what);
            canvas.Paint(_book, layer.Shape, Dimmed(colours, layer, palette));
            cairo_restore(canvas.Cairo());
        };
        // Blurs all that is painted so far, so it must come before this layer. A soft of 2 at a
        // height of 500 is a radius of 10 pixels.
        if (layer.Soft > 0)
            Soften(stage.Surface(), std::max(1, static_cast<int>(layer.Soft * height / 100)));
        // Of a cut layer only the lights go straight onto the stage; the figure follows from its
        // own canvas, where nothing else can blur its outline.
        paint(stage, layer.IsCut ? Canvas::Layer::Lights : Canvas::Layer::Everything);
        if (!layer.IsCut)
            continue;
        Canvas figure(side);
        useViewUnits(figure);
        paint(figure, Canvas::Layer::Figure);
        // One view unit is height / 100 pixels. Small figures get a thinner edge: a scale of 0.5
        // gives 0.65 of it, and from about 0.77 on it is full.
        PutOnStage(stage, figure, layer.Edge * height / 100.0 * std::min(1.0, std::abs(layer.Scale) * 1.3));
    }
    if (hasSky)
        PaintDarkCorners(stage.Cairo(), halfWidth);

    if (parts[0].ends_with(" halo"))
        TurnIntoHalo(stage.Surface());
    const Picture whole = PictureOf(stage.Surface(), ColumnsAPixel::One);
    Picture view(width, height);
    // Row 0 is the lowest, so the first rows of the square are the view. A pixel has 4 bytes.
    for (int y = 0; y < height; y++)
        std::copy_n(whole.At(0, y), 4 * width, view.At(0, y));
    const bool hasFigures = std::ranges::any_of(parts, [](auto& part) { return part.find(" cut") != part.npos; });
    // Without a sky, a figure that touches the top would show a straight cut. Figures painted
    // alone may touch it, as may views that are marked as hanging.
    const bool mayReachEdge = shown != ViewParts::All || hasSky || parts[0].ends_with(" hanging");
    if (hasFigures && !mayReachEdge && ReachesUpperEdge(view))
        throw std::runtime_error(path + " cuts a figure off at its upper edge");
    // The channels now hold shares for the shader and no colours, so the flag of the painted
    // picture is not passed on.
    if (parts[0].ends_with(" tints"))
        SplitByBrightness(view);
    else
        view.IsPremultiplied = whole.IsPremultiplied;
    return view;
}
