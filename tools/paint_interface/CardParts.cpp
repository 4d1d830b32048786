/*
 * Paints the parts that a card is put together from: frames and their masks, plates for texts,
 * gems, ornaments for rarities, and the effects that lie over or around a card. Small functions
 * give Shapes, which are drawn by cairo, and Substances, which give colours at a place; Raise and
 * SetGem lay them on a Relief. What has to end sharply goes through Outlined, while glows keep
 * their soft edges. AllCardParts and CardTileParts list the parts with the functions that paint
 * them, so nothing is painted until a caller runs one.
 */
#include "CardParts.h"

#include <cmath>
#include <numbers>

#include "Icons.h"
#include "Materials.h"
#include "Shapes.h"

namespace {

using Shape = Relief::Shape;

constexpr float Pi = std::numbers::pi_v<float>;

// --- Shapes and stuffs ---

Shape Drawn(const char* drawing, float middleX, float middleY, float size) {
    // Drawings are made on a square of 64. A size of 80 scales them by 1.25, and around 44, 43
    // their corner comes to 4, 3.
    return At(ShapeOf({"", drawing}), middleX - size / 2, middleY - size / 2, size / 64);
}

// The shape turns around its own 0, 0, which then lies at x, y; with y growing downwards, positive
// degrees turn it clockwise. The matrix stays changed, so whoever draws on with the same context
// has to save and restore it.
Shape Turned(const Shape& shape, float x, float y, float degrees) {
    return [=](cairo_t* path) {
        cairo_translate(path, x, y);
        cairo_rotate(path, degrees * Pi / 180);
        shape(path);
    };
}

// With its mirror image beyond a vertical line.
Shape Mirrored(const Shape& shape, float x) {
    return Together({shape, [=](cairo_t* path) {
                         // A point at px goes to 2 * x - px: around 126, a leaf at 130 gets its
                         // twin at 122.
                         cairo_translate(path, 2 * x, 0);
                         cairo_scale(path, -1, 1);
                         shape(path);
                     }});
}

// From its stalk, pointing to the right at 0 degrees and down at 90.
Shape Leaf(float x, float y, float degrees, float length) {
    // The blade lies along the x axis from its stalk at 0, 0, and is a little over two fifths as
    // wide as it is long.
    auto blade = [length](cairo_t* path) {
        cairo_move_to(path, 0, 0);
        cairo_curve_to(path, 0.2 * length, -0.34 * length, 0.65 * length, -0.24 * length, length, 0);
        cairo_curve_to(path, 0.65 * length, 0.24 * length, 0.2 * length, 0.34 * length, 0, 0);
    };
    return Turned(blade, x, y, degrees);
}

// With a corner at the top. A `dent` makes a star of it, whose inner corners are at that part of the radius.
Shape Polygon(float x, float y, float radius, int corners, float dent = 0) {
    return [=](cairo_t* path) {
        // A star has twice the points, and the odd ones are drawn in: 8 corners, radius 19 and
        // dent 0.55 alternate between 19 and 10.45.
        int points = dent > 0 ? 2 * corners : corners;
        cairo_new_sub_path(path);
        for (int i = 0; i < points; i++) {
            // Angle 0 is straight up because sine goes with x and cosine with minus y. Four
            // corners therefore give a square standing on its tip.
            float angle = 2 * Pi * float(i) / float(points), reach = dent > 0 && i % 2 ? radius * dent : radius;
            cairo_line_to(path, x + reach * std::sin(angle), y - reach * std::cos(angle));
        }
        cairo_close_path(path);
    };
}

// The tint goes above 1 and so makes the brass brighter, with less gain in blue to keep it warm.
Substance Gold() {
    return Brass({1.25f, 1.22f, 1.05f});
}

Substance Silver() {
    return Enamel(Hex(0xB4C0CE));
}

// Grey, so that it takes the colours of a card.
Substance Damask(float lightness) {
    return {[=](float x, float y) {
                // Goes from -1 to 1 in a pattern of small diamonds that repeats after about 6.3
                // pixels. The grey follows it between 0.86 and 1 times the lightness.
                float weave = std::sin((x + y) * 0.5f) * std::sin((x - y) * 0.5f);
                float grey = lightness * (0.93f + 0.07f * weave);
                return Grain{{grey, grey, grey}, 0.14f * weave};
            },
            0.35f};
}

// Lit from within, most of all in its lower half.
Substance Jewel(uint32_t dark, uint32_t light, float middleX, float middleY, float radius) {
    return {[=](float x, float y) {
                // The lightest place is 0.55 of the radius below the middle. The middle itself is
                // at 0.44 of the way to the dark colour, and full dark is reached 0.7 of the
                // radius above it.
                float away = std::hypot(x - middleX, y - middleY - 0.55f * radius) / (1.25f * radius);
                return Grain{Lerp(Hex(light), Hex(dark), away), 0};
            },
            0.9f};
}

// The shadow has to come first, as the shape covers all of it but what sticks out below and
// around. A bevel of 0 leaves the shape flat.
void Raise(Relief& relief, const Shape& shape, const Substance& material, float bevel = 2) {
    relief.Blur(shape, Shadow, 2, 1.2f);
    relief.Lay(shape, material, {bevel, bevel * 1.1f});
}

void SetGem(Relief& relief, float x, float y, float radius, int corners, uint32_t dark, uint32_t light,
            const Substance& setting) {
    // The setting is 1.36 times the gem: for a radius of 13.5 it reaches to 18.36. The gem must
    // follow it, or it would be hidden.
    Raise(relief, Polygon(x, y, radius * 1.36f, corners), setting);
    relief.Lay(Polygon(x, y, radius, corners), Jewel(dark, light, x, y, radius), {radius * 0.5f, radius * 0.35f});
}

// For what reaches over a card's edge. It hides the glow behind it wherever it is not clear, so it has no soft shadow
// there, which would be a dark, ragged line between its metal and the light.
Picture Outlined(const Relief& relief) {
    Picture picture = relief.Finish();
    for (int y = 0; y < picture.Height; y++) {
        for (int x = 0; x < picture.Width; x++) {
            uint8_t* pixel = picture.At(x, y);
            // An opacity up to 212 becomes 0, and 255 stays full. The few steps between them keep
            // the edge smooth: 220 gives 48. Something soft as a whole, like a halo, would mostly
            // vanish here.
            pixel[3] = uint8_t(std::clamp((pixel[3] - 212) * 6, 0, 255));
            // No channel may exceed the new opacity, so a place that has become clear is black as
            // well and brings no light of its own.
            for (int channel = 0; channel < 3; channel++)
                pixel[channel] = std::min(pixel[channel], pixel[3]);
        }
    }
    return picture;
}

// --- Frames ---

struct Outline {
    // PaintFrame and PaintFrameMask both take their shapes from here, which keeps the mask fitting
    // its frame pixel by pixel.
    float Width, Height;
    // From the edge to the picture.
    float Border;

    // The corners share their centres while the radius shrinks with the inset, from 20 at the edge
    // down to no less than 5: a card's window, at 18, has 5, and a support's, at 14, has 6.
    Shape Inside(float inset) const {
        return Box(inset, inset, Width - 2 * inset, Height - 2 * inset, std::max(20 - inset, 5.f));
    }
    Shape Window() const { return Inside(Border); }

    // Two rings, at the outer edge and around the picture. The inner one reaches 0.6 into the
    // window and so covers the seam.
    Shape Rims() const {
        return Together({Between(Inside(0), Inside(4)), Between(Inside(Border - 3), Inside(Border + 0.6f))});
    }

    Shape Corners() const {
        std::vector<Shape> parts;
        // The upper and the lower left corner; `way` flips the angles of the leaves for the lower
        // one.
        for (auto [y, way] : {std::pair{Border - 5, 1.f}, std::pair{Height - Border + 5, -1.f}}) {
            float x = Border - 5;
            // One leaf points into the card and two lie along its edges, leaning outwards by 2
            // degrees. The disc comes last and covers their stalks.
            parts.insert(parts.end(), {Leaf(x, y, way * 45, 27), Leaf(x, y, way * -2, 34), Leaf(x, y, way * 92, 34),
                                       Disc(x, y, 6.5f)});
        }
        return Mirrored(Together(parts), Width / 2);
    }
};

// 280 by 400 with a border of 18 leaves a window of 244 by 364; a support's window is 152 by 152.
constexpr Outline CardOutline{280, 400, 18}, SupportOutline{180, 180, 14};

Picture PaintFrame(const Outline& outline) {
    Relief relief(outline.Width, outline.Height);
    // This dark ground fills the window as well, so the frame is not clear there. It is the mask
    // that tells where the picture goes.
    relief.Lay(outline.Inside(1), Flat(Hex(0x181818)));
    // Its two edges lie below the rims, which are raised after it, so no gap can show between
    // them.
    Shape band = Between(outline.Inside(2), outline.Inside(outline.Border - 1));
    relief.Lay(band, Damask(0.98f), {6, 2.6f});
    Raise(relief, outline.Rims(), Brass(), 1.8f);
    Raise(relief, outline.Corners(), Brass(), 3);
    return Outlined(relief);
}

// Red: the picture. Green: the shade along its edge. Blue: the room of a long text, and the brass.
Picture PaintFrameMask(const Outline& outline) {
    Relief relief(outline.Width, outline.Height);
    // Each later layer replaces the channels of those before, so the order decides what a pixel
    // means.
    relief.Lay(Box(0, 0, outline.Width, outline.Height, 0), Flat(Hex(0)));
    relief.Lay(outline.Window(), Flat(Hex(0xFF0000)));
    // Yellow keeps red full and only adds green, so the picture's area stays whole under its
    // shade.
    relief.Shade(outline.Window(), Hex(0xFFFF00), 16, 3);
    // Only the card is taller than wide; the square support has no room for a long text. Blue with
    // full red means that room, and blue without red means brass.
    if (outline.Height > outline.Width)
        relief.Lay(Box(30, 224, 220, 148, 0), Flat(Hex(0xFF00FF)));
    relief.Lay(Together({outline.Rims(), outline.Corners()}), Flat(Hex(0x0000FF)));
    return relief.Finish();
}

Picture PaintShadow() {
    Relief relief(84, 114);
    // A card at a quarter of the frame's 280 by 400, with 7 pixels around it for the blur.
    relief.Blur(Box(7, 7, 70, 100, 5), Hex(0x050201, 0.85f), 5);
    return relief.Finish();
}

Picture PaintPortraitRing() {
    Relief relief(160, 160);
    Shape inner = Disc(80, 80, 68);
    // The ring covers the outer border of this shade. Inside of it the picture stays clear for the
    // portrait.
    relief.Shade(inner, Hex(0, 0.6f), 8, 2);
    Raise(relief, Between(Disc(80, 80, 76), inner), Brass(), 4);
    return relief.Finish();
}

// --- Plates for texts ---

// It takes the card's colour; the trim lies over it.
Picture PaintGround(float width, float height, float lightness) {
    Relief relief(width, height);
    Shape ground = Box(1, 1, width - 2, height - 2, 5);
    relief.Lay(ground, Velvet({lightness, lightness, lightness}));
    // A quarter of the height, but 16 at most: a plate of height 40 gets 10, and the high ones get
    // 16.
    relief.Shade(ground, Hex(0, 0.6f), std::min(height / 4, 16.f), 2);
    return relief.Finish();
}

// A rail with a flourish in its middle, for the edge between picture and text.
Picture PaintRail() {
    Relief relief(252, 24);
    Raise(relief, Box(1, 10, 250, 4, 2), Brass(), 1.8f);
    // The leaves start 2 and 4 pixels from the middle; the gold diamond laid last hides where they
    // begin.
    Raise(relief, Mirrored(Together({Leaf(130, 12, 0, 24), Leaf(128, 12, -32, 15), Leaf(128, 12, 32, 15)}), 126),
          Brass(), 2.5f);
    Raise(relief, Polygon(126, 12, 7.5f, 4), Gold(), 3);
    return relief.Finish();
}

Picture PaintBar() {
    Relief relief(252, 10);
    Raise(relief, Box(1, 2.5f, 250, 4, 2), Brass(), 1.8f);
    return relief.Finish();
}

Picture PaintPlaque(float width, float height, uint32_t colour) {
    // The spare 6 pixels are for the shadow. It falls downwards, so 4 of them are below and only 2
    // above.
    Relief relief(width + 6, height + 6);
    Raise(relief, Plaque(3, 2, width, height, 5), Brass(), 1.6f);
    Shape inner = Plaque(5, 4, width - 4, height - 4, 5);
    relief.Lay(inner, Velvet(Hex(colour)));
    relief.Shade(inner, Hex(0, 0.6f), 3, 1);
    return relief.Finish();
}

// Hangs from the name, with room for so many signs.
Picture PaintPennant(int signs) {
    // 50, 86 or 122 for one to three signs. The tip hangs 14 lower, and 4 more pixels hold its
    // shadow.
    float length = 14 + 36 * float(signs);
    Relief relief(46, length + 18);
    // Returns a shape that is drawn later, so it holds its numbers as copies. The inset leaves the
    // top at 0, so the cloth has no brass edge where it hangs from the name.
    auto cloth = [length](float inset) -> Shape {
        return [=](cairo_t* path) {
            cairo_move_to(path, 3 + inset, 0);
            cairo_line_to(path, 43 - inset, 0);
            cairo_line_to(path, 43 - inset, length - inset / 2);
            cairo_line_to(path, 23, length + 14 - inset);
            cairo_line_to(path, 3 + inset, length - inset / 2);
            cairo_close_path(path);
        };
    };
    Raise(relief, cloth(0), Brass(), 1.5f);
    relief.Lay(cloth(2), Velvet(Hex(0x2A1810)));
    return relief.Finish();
}

// --- Numbers ---

Picture PaintCostGem() {
    Relief relief(80, 80);
    // The inner corners of this star are at 33 and the gem ends at 29, so at least 4 pixels of
    // brass surround it.
    Raise(relief, Polygon(40, 39, 37.5f, 12, 0.88f), Brass(), 3);
    relief.Lay(Disc(40, 39, 29), Jewel(0x0A1F5C, 0x3A9BF0, 40, 39, 29), {9, 4});
    relief.Shade(Disc(40, 39, 29), Hex(0, 0.45f), 3, 1);
    return Outlined(relief);
}

Picture PaintPowerGem() {
    constexpr const char* Swords =
        "fill M 2 2 L 12 4 L 52 45 L 45 52 L 4 12 Z ; line 4 M 57 46 L 46 57 M 50 50 L 59 59";
    Relief relief(88, 88);
    // One sword and its mirror image make a crossed pair. The disc raised next covers the place
    // where they cross.
    Raise(relief, Mirrored(Drawn(Swords, 44, 43, 80), 44), Silver(), 2.5f);
    Raise(relief, Disc(44, 43, 32.5f), Brass(), 3);
    relief.Lay(Disc(44, 43, 28), Jewel(0x2A1404, 0xA85E10, 44, 43, 28), {8, 3.5f});
    relief.Shade(Disc(44, 43, 28), Hex(0, 0.45f), 3, 1);
    return Outlined(relief);
}

// Dark, so that red numbers can be read on it.
Picture PaintHealthGem() {
    constexpr const char* Shield =
        "fill M 32 1 C 40 6 50 7 60 6 C 62 34 56 52 32 64 C 8 52 2 34 4 6 C 14 7 24 6 32 1 Z";
    Relief relief(88, 88);
    Raise(relief, Drawn(Shield, 44, 45, 77), Brass(), 3);
    // The same drawing at a smaller size, so that the brass left around it follows the outline of
    // the shield.
    relief.Lay(Drawn(Shield, 44, 44.6f, 66), Jewel(0x220408, 0x8A1420, 44, 46, 30), {8, 3.5f});
    relief.Shade(Drawn(Shield, 44, 44.6f, 66), Hex(0, 0.45f), 3, 1);
    return Outlined(relief);
}

Picture PaintSocket(int corners) {
    Relief relief(72, 72);
    // The sides of a square on its tip are only 0.71 of the radius from the middle, 24.7 for 35.
    // It gets a larger radius than the round one so as not to look smaller.
    Raise(relief, Polygon(36, 35.5f, corners == 4 ? 35 : 29, corners), Brass(), 2.5f);
    // The negative height turns the bevel inwards and makes a hollow of it.
    relief.Lay(Polygon(36, 35.5f, corners == 4 ? 30 : 25.5f, corners), Enamel(Hex(0x241610)), {4, -1.5f});
    return Outlined(relief);
}

Picture PaintBurst(const Shape& shape, uint32_t rim, uint32_t dark, uint32_t light) {
    Relief relief(128, 128);
    Raise(relief, shape, Enamel(Hex(rim)), 3);
    // Moving by 64 * 0.14 keeps 64, 64 in place while the shape shrinks to 0.86. The light is
    // centred at row 68, near the middle of the burst.
    relief.Lay(At(shape, 64 * 0.14, 64 * 0.14, 0.86), Jewel(dark, light, 64, 46, 40), {5, 2});
    return relief.Finish();
}

// --- Rarities ---

struct Rarity {
    // AllCardParts puts this in front of the names of the crest and the vine.
    const char* Name;
    uint32_t Dark, Light;
    // Corners belong to the gem, and 24 look round. Leaves count the pairs of sprigs on each side;
    // with 1, the gem is small and there is no vine.
    int Corners, Leaves;
    // A plain function without arguments. Brass has a parameter and therefore needs a lambda
    // around it.
    Substance (*Metal)();
};

constexpr Rarity Rarities[] = {
    {"Common", 0x5A5650, 0xF0EADC, 24, 1, [] { return Brass(); }},
    {"Rare", 0x0C3C9C, 0x6CD0FF, 4, 2, Silver},
    {"Epic", 0x4A1084, 0xE890FF, 5, 3, Gold},
    {"Legendary", 0xB03C04, 0xFFE060, 6, 4, Gold},
};

// A gem between sprigs, which grow with its worth.
Picture PaintCrest(const Rarity& rarity) {
    Relief relief(150, 44);
    // From the outside in, so that each sprig covers the stalks of the next one out, and the gem
    // at last those of the innermost.
    for (int i = rarity.Leaves - 1; i >= 0; i--) {
        float x = 82 + 12 * float(i), length = 23 - 1.5f * float(i);
        Raise(relief, Mirrored(Together({Leaf(x, 25, -24, length), Leaf(x, 25, 16, length)}), 75), rarity.Metal(),
              2.5f);
    }
    SetGem(relief, 75, 22, rarity.Leaves == 1 ? 8.5f : 13.5f, rarity.Corners, rarity.Dark, rarity.Light,
           rarity.Metal());
    return Outlined(relief);
}

// The same along the sides of the frame.
Picture PaintVine(const Rarity& rarity) {
    Relief relief(36, 170);
    // Starts at Leaves and not one below, so a vine has one step more than its crest: three for
    // Rare. Each step has leaves above and below the gem, on both sides.
    for (int i = rarity.Leaves; i >= 0; i--) {
        float from = 5 + 13 * float(i), length = 22 - 1.2f * float(i);
        Shape leaves = Together({Leaf(18, 85 - from, -68, length), Leaf(18, 85 + from, 68, length)});
        Raise(relief, Mirrored(leaves, 18), rarity.Metal(), 2.5f);
    }
    SetGem(relief, 18, 85, 8.5f, rarity.Corners, rarity.Dark, rarity.Light, rarity.Metal());
    return Outlined(relief);
}

// The town's bell between boughs of laurel.
Picture PaintLaurel() {
    constexpr const char* Bell =
        "fill M 32 8 C 45 8 46 20 47 31 C 48 41 52 45 57 50 L 7 50 C 12 45 16 41 17 31 "
        "C 18 20 19 8 32 8 Z ; fill O 32 53 6 ; fill O 32 6 4";
    Relief relief(256, 64);
    // Outwards the leaves get shorter, from 33 to 24, sink by up to 3.6 and turn downwards: the
    // upper ones from -52 to -34 degrees, the lower ones from -6 to 6.
    for (int i = 6; i >= 0; i--) {
        float x = 138 + 13.5f * float(i), y = 42 + 0.1f * float(i * i), length = 33 - 1.5f * float(i);
        Raise(relief, Mirrored(Leaf(x, y, -52 + 3 * float(i), length), 128), Gold(), 3);
        Raise(relief, Mirrored(Leaf(x, y, -6 + 2 * float(i), length), 128), Gold(), 3);
    }
    // Laid over the boughs, it hides where both of them begin.
    Raise(relief, Polygon(128, 30, 28, 14, 0.84f), Gold(), 2.5f);
    relief.Lay(Disc(128, 30, 20), Jewel(0x4A0808, 0xD8401C, 128, 30, 20), {6, 2.5f});
    Raise(relief, Drawn(Bell, 128, 30, 31), Gold(), 3);
    return Outlined(relief);
}

Picture PaintUniqueGem() {
    Relief relief(40, 40);
    // The setting of the gem reaches to 8.84 and the inner corners of the star to 10.45, so all
    // eight points stay in view.
    Raise(relief, Polygon(20, 20, 19, 8, 0.55f), Gold(), 2.5f);
    SetGem(relief, 20, 20, 6.5f, 8, 0x0A6A58, 0x9CFFE0, Gold());
    return Outlined(relief);
}

// --- A card as a line of a list ---

Picture PaintTileEdge(const Substance& metal, float width) {
    Relief relief(32, 32);
    relief.Shade(Box(0, 0, 32, 32, 0), Hex(0, 0.55f), 5);
    // Bevels of half the width meet in the middle of the strip, so it has no flat top.
    relief.Lay(Between(Box(0, 0, 32, 32, 2), Box(width, width, 32 - 2 * width, 32 - 2 * width, 2)), metal,
               {width / 2, width / 2});
    return relief.Finish();
}

// The picture fades into the dark on which the name stands.
Picture PaintTileDusk() {
    Relief relief(64, 2);
    // Opaque up to about column 3 and clear from column 36 on. Nothing depends on the row, so two
    // rows are enough.
    relief.Lay(Box(0, 0, 64, 2, 0),
               {[](float x, float) { return Grain{Hex(0x1C100A, std::clamp(1.1f - x / 32, 0.f, 1.f))}; }});
    return relief.Finish();
}

// --- Over and around a card, at half its size: it covers 140 by 200 in the middle of 180 by 240 ---

Shape AroundCard(float by) {
    // `by` moves all four edges outwards, or inwards if negative. The card has 20 pixels around
    // it, which bounds what a glow may take up.
    return Box(20 - by, 20 - by, 140 + 2 * by, 200 + 2 * by, std::max(10 + by, 3.f));
}

Picture PaintHalo() {
    Relief relief(180, 240);
    // A broad glow first, from 7 pixels outside the card to 6 inside, then a narrow bright line on
    // its edge.
    relief.Blur(Between(AroundCard(7), AroundCard(-6)), Hex(0xFFFFFF, 0.82f), 10);
    relief.Blur(Between(AroundCard(3), AroundCard(-2)), Hex(0xFFFFFF), 1.2f);
    return relief.Finish().Halved();
}

Picture PaintRoundHalo() {
    Relief relief(200, 200);
    relief.Blur(Between(Disc(100, 100, 88), Disc(100, 100, 70)), Hex(0xFFFFFF), 10);
    // Lies around radius 76, where the brass of PaintPortraitRing ends.
    relief.Blur(Between(Disc(100, 100, 81), Disc(100, 100, 72)), Hex(0xFFFFFF), 1.5f);
    return relief.Finish().Halved();
}

Picture PaintBattlements() {
    Relief relief(180, 240);
    // The wall is 8 to 10 pixels wide, its hole ending 4 pixels inside the card. The five teeth
    // are 22 wide with gaps of 11 and reach down into it, so that they join as one shape.
    std::vector<Shape> wall{Between(Box(14, 16, 152, 209, 6), AroundCard(-4))};
    for (int i = 0; i < 5; i++)
        wall.push_back(Box(13 + 33 * float(i), 6, 22, 18, 2));
    Substance stone{[](float x, float y) {
        float row = std::floor(y / 15);
        // Each row is shifted by 11, half a stone, against the one above. x has to be 0 or more:
        // std::fmod keeps the sign, and all places left of 0 would count as joints.
        bool isJoint = y - row * 15 < 1.2f || std::fmod(x + 11 * row, 22.f) < 1.2f;
        // The shade comes from the numbers of row and stone alone, so it is the same all over one
        // stone.
        float shade = 0.5f + 0.5f * std::sin(row * 7 + 3 * std::floor((x + 11 * row) / 22));
        return Grain{isJoint ? Hex(0x4A4A52) : Lerp(Hex(0x9498A2), Hex(0xC8CAD0), shade), isJoint ? -0.4f : 0};
    }};
    Raise(relief, Together(wall), stone, 2.5f);
    return Outlined(relief);
}

Picture PaintBubble() {
    Relief relief(180, 240);
    // Reaches 8 pixels past the card on the left and right and 8 above and below.
    Shape bubble = Box(12, 12, 156, 216, 46);
    relief.Shade(bubble, Hex(0xFFFFFF, 0.95f), 20);
    relief.Blur(Between(bubble, Box(14, 14, 152, 212, 44)), Hex(0xFFFFFF), 1.5f);
    relief.Blur(Drawn("line 3.5 M 8 46 C 8 22 20 9 42 8", 54, 56, 64), Hex(0xFFFFFF, 0.9f), 1.5f);
    return relief.Finish().Halved();
}

Picture PaintVeil() {
    Relief relief(180, 240);
    relief.Lay(AroundCard(-2), Flat(Hex(0xFFFFFF, 0.45f)));
    // The white gathers at the edges, while the middle keeps only the thin layer laid before.
    relief.Shade(AroundCard(-2), Hex(0xFFFFFF), 34);
    return relief.Finish().Halved();
}

// Cracks that run in from the edge and leave the picture alone.
Picture PaintWounds() {
    constexpr float Width = 180, Height = 240;
    Relief relief(Width, Height);
    auto card = AroundCard(-2);
    relief.Shade(card, Hex(0xFFFFFF, 0.75f), 11);
    std::vector<Shape> cracks;
    // Where each begins on the card, and where it leads.
    for (auto [from, way] : {std::pair(Vector2(23, 62), Vector2(30, 15)),
                             {{23, 150}, {23, -9}},
                             {{157, 84}, {-27, 12}},
                             {{157, 172}, {-32, -16}},
                             {{62, 23}, {9, 24}},
                             {{128, 23}, {-13, 29}},
                             {{52, 217}, {12, -22}}}) {
        // At right angles to the crack and 0.22 of its length. It moves the bend to one side and
        // also measures the width.
        const Vector2 aside = Vector2(-way.y, way.x) * 0.22f;
        cracks.push_back([=](cairo_t* path) {
            // For a way of 30, 15 the crack is about 6.6 wide at the edge of the card, 3.3 at its
            // bend and pointed at its end.
            const Vector2 bend = from + way * 0.45f + aside, end = from + way;
            for (const Vector2& point :
                 {from - aside * 0.45f, bend - aside * 0.25f, end, bend + aside * 0.2f, from + aside * 0.45f})
                cairo_line_to(path, point.x, point.y);
            cairo_close_path(path);
        });
    }
    relief.Blur(Together(cracks), Hex(0xFFFFFF, 0.6f), 4);
    relief.Lay(Together(cracks), Flat(Hex(0xFFFFFF)));
    return relief.Finish().Halved();
}

Picture PaintChains() {
    Relief relief(180, 240);
    for (float degrees : {-36.f, 36.f}) {
        // Kept apart so that all rings are raised before the bars, which then lie over them.
        std::vector<Shape> rings, bars;
        for (int i = -3; i <= 3; i++) {
            float x = 26 * float(i);
            // Rings stand 26 apart. A bar goes from the hole of one ring into the hole of the
            // next, so seven rings need six bars.
            rings.push_back(Between(Box(x - 10, -7, 20, 14, 7), Box(x - 6, -3, 12, 6, 3)));
            if (i < 3)
                bars.push_back(Box(x + 4, -2.2f, 18, 4.4f, 2.2f));
        }
        for (const auto& links : {rings, bars})
            Raise(relief, Turned(Together(links), 90, 122, degrees), Silver());
    }
    // The lock is about 45 pixels wide around 90, 120 and covers the crossing of the chains.
    Raise(relief, At(ShapeOf(FindIcon("Lock")), 68, 98, 0.7), Brass(), 3);
    return relief.Finish();
}

Picture PaintWeb() {
    Relief relief(180, 240);
    auto threads = [](cairo_t* path) {
        constexpr int Spokes = 10;
        auto reach = [path](int spoke, float part) {
            float angle = 2 * Pi * float(spoke) / Spokes;
            // An oval, 78 wide and 104 high from its middle, to suit the shape of a card.
            cairo_line_to(path, 90 + 78 * part * std::cos(angle), 120 + 104 * part * std::sin(angle));
        };
        for (int spoke = 0; spoke < Spokes; spoke++) {
            cairo_move_to(path, 90, 120);
            reach(spoke, 1);
            for (float part : {0.25f, 0.48f, 0.7f, 0.9f}) {
                cairo_new_sub_path(path);
                reach(spoke, part);
                // After the last spoke this is spoke 10, at the same place as spoke 0, which
                // closes the ring.
                reach(spoke + 1, part);
            }
        }
        cairo_set_line_width(path, 1.8);
        cairo_stroke(path);
    };
    Raise(relief, threads, Flat(Hex(0xF0F0E8)), 0);
    return relief.Finish();
}

// Pale, so that it takes any colour.
Picture PaintSign(const char* drawing) {
    Relief relief(72, 72);
    // A dark haze below the pale sign, so that it stands out on light ground too.
    relief.Blur(Drawn(drawing, 36, 36, 60), Hex(0), 3);
    Raise(relief, Drawn(drawing, 36, 36, 60), Enamel(Hex(0xF4F4F4)));
    return relief.Finish();
}

constexpr Icon Signs[] = {
    {"Arrow", "fill M 32 4 L 58 34 L 42 34 L 42 60 L 22 60 L 22 34 L 6 34 Z"},
    {"Crosshair", "line 4 O 32 32 21 ; line 4 M 32 3 L 32 20 M 32 44 L 32 61 M 3 32 L 20 32 M 44 32 L 61 32"},
    {"Crown", "fill M 8 52 L 4 16 L 20 32 L 32 8 L 44 32 L 60 16 L 56 52 Z"},
    {"Hush", "line 5 O 32 32 27 ; line 5 M 13 51 L 51 13"},
    {"Links", "line 6 R 4 22 32 20 10 ; line 6 R 28 22 32 20 10"},
};

}  // namespace

std::vector<CardPart> AllCardParts() {
    // The same as the height of the card in the pictures made around it: 200 of 240 rows, or 100
    // in the halved ones and in PaintShadow.
    constexpr float OverCard = 200, SoftOverCard = 100;
    std::vector<CardPart> parts{
        {"Frame", [] { return PaintFrame(CardOutline); }},
        {"FrameMask", [] { return PaintFrameMask(CardOutline); }},
        {"SupportFrame", [] { return PaintFrame(SupportOutline); }},
        {"SupportFrameMask", [] { return PaintFrameMask(SupportOutline); }},
        {"Shadow", PaintShadow, SoftOverCard},
        {"PortraitRing", PaintPortraitRing, OverCard},
        {"NameGround", [] { return PaintGround(246, 40, 0.66f); }},
        {"ShortGround", [] { return PaintGround(246, 140, 0.3f); }},
        {"LongGround", [] { return PaintGround(246, 176, 0.3f); }},
        {"Rail", PaintRail},
        {"Bar", PaintBar},
        {"TypePlaque", [] { return PaintPlaque(128, 22, 0x2A1810); }},
        {"BannerPlaque", [] { return PaintPlaque(156, 26, 0x6A1A16); }},
        {"CostGem", PaintCostGem},
        {"PowerGem", PaintPowerGem},
        {"HealthGem", PaintHealthGem},
        {"RoundSocket", [] { return PaintSocket(48); }},
        {"DiamondSocket", [] { return PaintSocket(4); }},
        {"DamageBurst", [] { return PaintBurst(Polygon(64, 64, 62, 11, 0.7f), 0xFFC840, 0x8A0C08, 0xF0441C); }},
        {"HealBurst", [] { return PaintBurst(Polygon(64, 64, 56, 16, 0.9f), 0xE8FFC0, 0x0C5A1C, 0x4CC040); }},
        {"Laurel", PaintLaurel},
        {"UniqueGem", PaintUniqueGem},
        {"Halo", PaintHalo, SoftOverCard},
        {"RoundHalo", PaintRoundHalo, SoftOverCard},
        {"Bubble", PaintBubble, SoftOverCard},
        {"Veil", PaintVeil, SoftOverCard},
        {"Wounds", PaintWounds, SoftOverCard},
        {"Battlements", PaintBattlements, OverCard},
        {"Chains", PaintChains, OverCard},
        {"Web", PaintWeb, OverCard},
    };
    // `signs` is gone when the painter runs, so it is copied into it.
    for (int signs = 1; signs <= 3; signs++)
        parts.push_back({"Pennant" + std::to_string(signs), [=] { return PaintPennant(signs); }});
    for (const Rarity& rarity : Rarities) {
        // Refers to the entry in Rarities itself, which lasts as long as the program. A copy made
        // by the loop would be gone by the time of painting. The signs below rely on the same.
        parts.push_back({std::string(rarity.Name) + "Crest", [&] { return PaintCrest(rarity); }});
        if (rarity.Leaves > 1)
            parts.push_back({std::string(rarity.Name) + "Vine", [&] { return PaintVine(rarity); }});
    }
    for (const Icon& sign : Signs)
        parts.push_back({sign.Name, [&] { return PaintSign(sign.Drawing); }, OverCard});
    return parts;
}

std::span<const Part> CardTileParts() {
    // Static, because the span that is returned only points at these entries.
    static constexpr Part Parts[] = {
        {"Tile/Edge", {8, 8, 8, 8}, [] { return PaintTileEdge(Brass({0.7f, 0.7f, 0.7f}), 1.5f); }},
        {"Tile/Gilding", {7, 7, 7, 7}, [] { return PaintTileEdge(Gold(), 4); }},
        {"Tile/Dusk", {}, PaintTileDusk},
    };
    return Parts;
}
