/*
 * Card packs are painted here for every family and tier, along with the cloth, lights and small
 * signs that surround them. PaintWrapper builds a pack from the bottom layer up, and Third makes
 * its small version. The cloth is put together from separate shapes for its border and its weave,
 * while the rays are computed pixel by pixel. PaintPackPictures runs it all and returns pictures
 * with their paths. Scenes and the card back are read from the content folder, so those files must
 * be there beforehand.
 */
#include "PackPictures.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Emblems.h"
#include "Materials.h"
#include "Shapes.h"
#include "base/Files.h"
#include "base/Format.h"

namespace {

// The name is used both to find the family's scene and to name its packs, so a new family needs a
// scene under pictures/UI/Packs/Scenes.
constexpr struct Family {
    const char* Name;
    uint32_t Cloth;
} Families[] = {{"Core", 0xA82C1E},    {"Varden", 0x2F7440},  {"Tolmere", 0x235E94},
                {"Sorvane", 0x8A5426}, {"Karsith", 0x62368A}, {"Umbrath", 0x36384E}};

enum class Tier { Regular, Legendary, Premium };

// Stretches a whole picture over the given area. It is read and decoded once, when the substance
// is made, and then kept inside the function that looks up points.
Substance PictureAt(const std::string& path, float left, float top, float width, float height) {
    Picture picture = Picture::Decode(Files::Read(Files::Join(Files::ContentFolder(), path)).value());
    return {[=](float x, float y) {
        // A share of 1 would fall just past the last pixel, so it is clamped; points outside the
        // area repeat the pixels at the edge.
        auto pixel = [](float share, int count) { return std::clamp(int(share * float(count)), 0, count - 1); };
        const uint8_t* at =
            picture.At(pixel((x - left) / width, picture.Width), pixel(1 - (y - top) / height, picture.Height));
        return Grain{{at[0] / 255.f, at[1] / 255.f, at[2] / 255.f, 1}, 0};
    }};
}

// The shadow grows with the edge, so thicker things seem to stand higher: an edge of 2.4 gives
// 2.88 and 1.92.
void Raise(Relief& relief, const Relief::Shape& shape, const Substance& material, float edge) {
    relief.Blur(shape, Shadow, edge * 1.2f, edge * 0.8f);
    relief.Lay(shape, material, {edge, edge});
}

// Centres a drawing of 64 units on x, y. Size 36 at 90, 208 means a scale of 0.5625 and a corner
// at 72, 190.
Relief::Shape SignAt(const char* drawing, float x, float y, float size) {
    return At(ShapeOf({"", drawing}), x - size / 2, y - size / 2, size / 64);
}

Relief::Shape Arch(float inset) {
    return [=](cairo_t* path) {
        cairo_new_sub_path(path);
        // As the end angle is less than the start, cairo adds a full turn to it, and the arc runs
        // from the left over the top to the right. An inset moves each side inwards equally: with
        // 5 the radius is 61, the left side 29 and the bottom 195.
        cairo_arc(path, 90, 102, 66 - inset, std::numbers::pi, 0);
        cairo_line_to(path, 156 - inset, 200 - inset);
        cairo_line_to(path, 24 + inset, 200 - inset);
        cairo_close_path(path);
    };
}

Picture PaintWrapper(const Family& family, Tier tier) {
    // Width and height are multiples of 3, so Third loses no row or column: 180 by 258 becomes 60
    // by 86.
    constexpr float Width = 180, Height = 258, Crimp = 17;
    const Substance gold = Brass(Hex(0xFFE2A0));
    Relief relief(Width, Height);
    // Reaches 4 units past the picture on each side, which keeps the edge of the cloth out of
    // sight.
    Relief::Shape all = Box(-4, -4, Width + 8, Height + 8, 0);
    relief.Lay(all, tier == Tier::Premium ? Velvet(Hex(0xF2BE48)) : Velvet(Hex(family.Cloth)));
    if (tier != Tier::Regular)
        relief.Lay(Star(90, 118, 170, 62, 20), tier == Tier::Premium ? Velvet(Hex(0xFFF0B8)) : Velvet(Hex(0xE8A52C)),
                   {1, 0.6f});
    relief.Shade(Box(0, Crimp, Width, Height - 2 * Crimp, 0), Hex(0x140602, 0.7f), 9);
    relief.Lay(Between(Plaque(9, 24, 162, 210, 8), Plaque(10.6f, 25.6f, 158.8f, 206.8f, 8)), gold, {0.7f, 0.6f});
    for (float top : {0.f, Height - Crimp}) {
        // Thirty ribs of 6 units fill the width. The upper ones run from -4 to 17 and the lower
        // ones from 241 to 262, so their outer ends are cut off by the picture.
        for (float x = 0; x < Width; x += 6)
            relief.Lay(Box(x, top == 0 ? -4 : top, 6, Crimp + 4, 1),
                       tier == Tier::Regular ? Brass(Hex(0xD8C0A0)) : gold, {2.6f, 1.6f});
    }

    relief.Blur(Arch(0), Shadow, 4, 2);
    // The scene's area starts at 24, 36, where the arch has its left side and its top. The frame
    // laid below is 5 wide and overlaps the scene by 2, so no cloth shows between them.
    relief.Lay(Arch(3), PictureAt(Format("pictures/UI/Packs/Scenes/{0}.jpg", family.Name), 24, 36, 132, 165));
    relief.Shade(Arch(4), Hex(0, 0.5f), 4, 2);
    relief.Lay(Between(Arch(0), Arch(5)), gold, {2.4f, 2.6f});

    // Runs from 198 to 218 and so covers the foot of the arch at 200; the seal sits on its middle,
    // 208.
    Relief::Shape band = Box(-4, 198, Width + 8, 20, 0);
    Raise(relief, band, tier == Tier::Regular ? Parchment(Hex(0xF2DFB4)) : Velvet(Hex(family.Cloth)), 1.4f);
    Raise(relief, Star(90, 208, 26, 23, 14), tier == Tier::Regular ? Enamel(Hex(0xB02418)) : gold, 2.4f);
    if (tier == Tier::Regular)
        Raise(relief, SignAt(Lantern, 90, 208, 36), gold, 1.2f);
    else
        Raise(relief, Star(90, 208, 19, 9, tier == Tier::Premium ? 8 : 5),
              Enamel(Hex(tier == Tier::Premium ? 0x58D8E8 : 0xF0701A)), 3);
    return relief.Finish();
}

// Averages blocks of 3 by 3 pixels, channel by channel, and rounds down. Rows or columns left over
// after division by 3 are dropped.
Picture Third(const Picture& large) {
    Picture small(large.Width / 3, large.Height / 3);
    for (int y = 0; y < small.Height; y++) {
        for (int x = 0; x < small.Width; x++) {
            for (int channel = 0; channel < 4; channel++) {
                int sum = 0;
                for (int i = 0; i < 9; i++)
                    sum += large.At(3 * x + i % 3, 3 * y + i / 3)[channel];
                small.At(x, y)[channel] = uint8_t(sum / 9);
            }
        }
    }
    return small;
}

// The sign in the middle of the cloth, and the light that it gives.
void LayRune(Relief& relief, float x, float y, const Substance& material, Bevel bevel) {
    relief.Lay(Between(Disc(x, y, 112), Disc(x, y, 109)), material, bevel);
    relief.Lay(Between(Disc(x, y, 92), Disc(x, y, 90.4f)), material, bevel);
    for (int i = 0; i < 16; i++) {
        float angle = float(i) * std::numbers::pi_v<float> / 8;
        // 100.5 is halfway between the rings at 92 and 109. Sixteen stars stand 22.5 degrees
        // apart, large and small in turn.
        relief.Lay(Star(x + 100.5f * std::sin(angle), y + 100.5f * std::cos(angle), i % 2 ? 3.5f : 7, 2.2f, 4),
                   material, bevel);
    }
    relief.Lay(Between(Star(x, y, 88, 60, 12), Star(x, y, 83, 58, 12)), material, bevel);
    relief.Lay(SignAt(Lantern, x, y, 96), material, bevel);
}

// Lanterns between stars, along the border of a cloth.
Relief::Shape Embroidery(float width, float height) {
    // The middle of the dark band that PaintCloth lays from 13 to 40.
    constexpr float Inset = 26.5f;
    std::vector<Relief::Shape> stitches;
    auto stitch = [&](float x, float y, int i) {
        stitches.push_back(i % 2 ? SignAt(Lantern, x, y, 20) : Star(x, y, 5, 1.8f, 4));
    };
    // An even number of steps puts a lantern next to both corners. A width of 720 gives 2 * 13 =
    // 26 steps of about 25.7 units; a side too short for one pair gives 0, and its loop doesn't
    // run.
    auto steps = [](float length) { return 2 * int((length - 2 * Inset) / 48); };
    for (int i = 1; i < steps(width); i++) {
        float x = Lerp(Inset, width - Inset, float(i) / float(steps(width)));
        stitch(x, Inset, i);
        stitch(x, height - Inset, i);
    }
    for (int i = 1; i < steps(height); i++) {
        float y = Lerp(Inset, height - Inset, float(i) / float(steps(height)));
        stitch(Inset, y, i);
        stitch(width - Inset, y, i);
    }
    // The loops above leave out both ends of a side, so the corners get their larger stars here,
    // once each.
    for (float x : {Inset, width - Inset}) {
        for (float y : {Inset, height - Inset})
            stitches.push_back(Star(x, y, 11, 4, 8));
    }
    return Together(stitches);
}

// A quiet pattern in the colour of the cloth.
Relief::Shape Weave(float width, float height) {
    std::vector<Relief::Shape> signs;
    constexpr float Step = 64, Border = 56;
    // For 720 by 404 this makes columns 9 and rows 8, that is nine rows 32 units apart. Even rows
    // hold ten lanterns and odd rows nine stars, which the centring shifts by half a step into the
    // gaps.
    const int columns = int((width - 2 * Border) / Step), rows = 2 * int((height - 2 * Border) / Step);
    for (int row = 0; row <= rows; row++) {
        for (int column = 0; column <= columns - row % 2; column++) {
            float x = width / 2 + (float(column) - float(columns - row % 2) / 2) * Step;
            float y = height / 2 + (float(row) - float(rows) / 2) * Step / 2;
            signs.push_back(row % 2 ? Star(x, y, 9, 3, 4) : SignAt(Lantern, x, y, 26));
        }
    }
    return Together(signs);
}

// Its size is that of a mesh.
Picture PaintCloth(float width, float height, uint32_t colour) {
    const Substance thread = Brass(Hex(0xC8A878));
    Relief relief(width, height);
    relief.Lay(Box(-4, -4, width + 8, height + 8, 0), Velvet(Hex(colour)));
    relief.Shade(Box(0, 0, width, height, 16), Hex(0x030206, 0.9f), 46);
    auto border = [&](float inset) { return Plaque(inset, inset, width - 2 * inset, height - 2 * inset, 16); };
    relief.Lay(Between(border(7), border(9.5f)), thread, {1.2f, 1});
    relief.Lay(Between(border(13), border(40)), Velvet(Lerp(Hex(colour), Hex(0x0A0710), 0.42f)), {1, -0.8f});
    // These two lines of thread lie over the inner and outer edges of the dark band, so they must
    // follow it.
    relief.Lay(Between(border(13), border(14)), thread, {0.5f, 0.4f});
    relief.Lay(Between(border(39), border(40.5f)), thread, {0.6f, 0.5f});
    relief.Lay(Embroidery(width, height), thread, {0.7f, 0.6f});
    relief.Lay(Weave(width, height), Velvet(Lerp(Hex(colour), Hex(0xD8E8C8), 0.11f)), {0.8f, 0.5f});
    return relief.Finish();
}

Picture PaintRuneLight() {
    Relief relief(256, 256);
    // The glow goes beneath the sharp lines. The outer ring ends 16 units from the edge of the
    // picture, which leaves the blur some room.
    relief.Blur(Between(Disc(128, 128, 112), Disc(128, 128, 106)), Colour::White, 5);
    LayRune(relief, 128, 128, Flat(Colour::White), {});
    return relief.Finish();
}

Picture PaintRays() {
    Picture picture(384, 384);
    for (int y = 0; y < picture.Height; y++) {
        for (int x = 0; x < picture.Width; x++) {
            Vector2 at{float(x) / 191.5f - 1, float(y) / 191.5f - 1};
            float angle = std::atan2(at.y, at.x);
            // Fourteen rays, made uneven by a slower wave. Both factors of the angle are whole
            // numbers, so there is no seam where it jumps from pi to -pi.
            float ray = std::clamp(0.35f + 0.9f * std::sin(14 * angle) + 0.3f * std::sin(5 * angle), 0.f, 1.f);
            float near = std::max(0.f, 1 - at.Length());
            // The four channels are equal, which is white already multiplied by its alpha. Near
            // the centre the gaps fill with light: halfway out, a full ray gives 127 and a gap 31.
            std::fill_n(picture.At(x, y), 4, uint8_t(255 * near * Lerp(ray, 1, near * near)));
        }
    }
    return picture;
}

Picture PaintPlain(const Substance& material, float shade) {
    Relief relief(128, 128);
    relief.Lay(Box(-4, -4, 136, 136, 0), material);
    relief.Shade(Box(0, 0, 128, 128, 0), Hex(0x3A1C08, shade), 9);
    return relief.Finish();
}

// Particles are square.
Picture PaintFlyingCard() {
    Relief relief(64, 64);
    // Box and picture share one area, so the card back is shown whole, with 10 empty units on
    // either side.
    relief.Lay(Box(10, 1, 44, 62, 4), PictureAt("pictures/Common000/CardBacks/Default.jpg", 10, 1, 44, 62));
    return relief.Finish();
}

}  // namespace

std::vector<PaintedFile> PaintPackPictures() {
    constexpr std::pair<Tier, const char*> Tiers[] = {
        {Tier::Regular, "Pack"}, {Tier::Legendary, "LegendaryPack"}, {Tier::Premium, "PremiumPack"}};
    std::vector<PaintedFile> files;
    for (const Family& family : Families) {
        for (auto [tier, name] : Tiers) {
            Picture wrapper = PaintWrapper(family, tier);
            // The small picture has to be made first, because the next line moves the wrapper
            // away.
            files.push_back({Format("pictures/Common000/Packs/{0}{1}_small.png", family.Name, name), Third(wrapper)});
            files.push_back({Format("pictures/Common000/Packs/{0}{1}.jpg", family.Name, name), std::move(wrapper)});
        }
    }
    // Unlike the packs, these names bring their own extension.
    auto add = [&](const char* name, Picture picture) {
        files.push_back({Format("pictures/UI/Packs/{0}", name), std::move(picture)});
    };
    add("RewardCloth.jpg", PaintCloth(720, 404, 0x1C4440));
    add("Rune.png", PaintRuneLight());
    add("Rays.png", PaintRays());
    add("Sheet.jpg", PaintPlain(Parchment(Hex(0xF6E6BE)), 0.45f));
    add("FlyingCard.png", PaintFlyingCard());
    add("Locked.png", PaintMedal({FindIcon("Lock"), 0x3A3A44}));
    add("Seal.png", PaintMedal({{"", Lantern}, 0xA82C1E}));
    add("Upgrade.png", PaintMedal({FindIcon("Up"), 0x2F7440}));
    return files;
}
