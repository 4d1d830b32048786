/*
 * Paints the round emblems of attributes and mechanics, the backs of cards, the rim of a coin and
 * the masks for a card's colours. Tables pair each sign with its colours, and PaintEmblems walks
 * through them and returns the pictures with their paths. Most are built on a Relief, layer over
 * layer, with LaySign putting the sign on top; the coin and the masks are computed pixel by pixel
 * instead. PaintMedal is also called from outside for emblems that are not in these tables.
 */
#include "Emblems.h"

#include <cmath>

#include "Materials.h"
#include "Shapes.h"
#include "base/Text.h"

namespace {

// The order counts: CardBacks takes signs from here by index. The names, in lower case, become
// file names, which PaintCollectionPictures searches for.
constexpr Emblem Attributes[] = {
    {{"Strength", "fill R 12 11 32 18 3 ; fill M 46 13 L 56 20 L 46 27 Z ; line 8 M 28 28 L 28 53"}, 0xC43A22},
    {{"Intelligence",
      "fill M 8 15 C 18 11 28 13 30.5 18 L 30.5 51 C 26 46 16 45 8 48 Z ; "
      "fill M 56 15 C 46 11 36 13 33.5 18 L 33.5 51 C 38 46 48 45 56 48 Z"},
     0x2A7DB8},
    {{"Willpower",
      "fill M 33 6 C 36 18 50 27 49 41 C 47 59 17 59 15 41 C 14 32 22 29 23 20 C 29 23 32 16 33 6 Z ; "
      "cut M 32 34 C 35 40 40 43 38 48 C 36 54 28 54 26 48 C 25 43 30 41 32 34 Z"},
     0xD99A1E},
    {{"Agility",
      "fill M 52 9 C 32 10 20 25 18 41 C 36 47 52 32 52 9 Z ; cut M 48 14 L 19 45 L 17 43 L 46 12 Z ; "
      "line 4.5 M 11 54 L 24 39"},
     0x3F9450},
    {{"Endurance",
      "fill M 32 8 C 58 24 54 46 32 50 C 10 46 6 24 32 8 Z ; cut R 30.8 20 2.4 32 0 ; "
      "line 4.5 M 32 42 L 32 57"},
     0x8450A8},
    {{"Neutral",
      "fill O 32 32 17 ; line 10 M 32 11 L 32 53 M 11 32 L 53 32 M 17 17 L 47 47 M 47 17 L 17 47 ; "
      "cut O 32 32 7.5"},
     0x8B6B43},
};

// Enamels shared by groups of mechanics; changing one recolours its whole group, as Blow does for
// Slay, Battle and Charge.
constexpr uint32_t Deed = 0xB98020, Blow = 0xA92A1C, Shelter = 0x2E6EA6, Dark = 0x5C3F7E, Growth = 0x3D8248;

// The steps of a sign work in order, and a cut takes away from what was drawn before it. In
// "Double" the cut from 23 to 56 clears a gap in the rear card, and the fill from 26 to 53 then
// sets the front card into it, 3 units clear at either side. With the cut last, the front card
// would be gone.
constexpr Emblem Mechanics[] = {
    {{"Generic", "fill M 32 6 L 38 26 L 58 32 L 38 38 L 32 58 L 26 38 L 6 32 L 26 26 Z"}, Deed},
    {{"LastGasp",
      "fill O 32 27 17 ; fill R 22 36 20 16 3 ; cut O 25 28 4.6 ; cut O 39 28 4.6 ; cut R 28 44 2 9 0 ; "
      "cut R 34 44 2 9 0 ; cut M 32 33 L 35 39 L 29 39 Z"},
     Dark},
    {{"Pilfer",
      "fill M 23 12 L 41 12 L 36 21 L 28 21 Z ; fill M 27 24 L 37 24 C 53 34 55 54 32 54 C 9 54 11 34 27 24 "
      "Z ; cut O 32 40 7 ; fill O 32 40 3"},
     Deed},
    {{"Slay", "fill M 27 25 L 37 25 L 37 42 L 32 56 L 27 42 Z ; line 5 M 19 22 L 45 22 ; line 6 M 32 8 L 32 20"}, Blow},
    {{"TreasureHunt",
      "line 4.5 M 12 16 L 25 11 L 39 16 L 52 11 L 52 48 L 39 53 L 25 48 L 12 53 Z ; "
      "line 6 M 25 25 L 39 39 M 39 25 L 25 39"},
     Deed},
    {{"Reanimated",
      "fill M 16 54 L 16 28 C 16 6 48 6 48 28 L 48 54 Z ; "
      "cut M 32 18 L 42 30 L 36 30 L 36 45 L 28 45 L 28 30 L 22 30 Z"},
     Dark},
    {{"Veteran", "line 6.5 M 14 25 L 32 13 L 50 25 M 14 39 L 32 27 L 50 39 M 14 53 L 32 41 L 50 53"}, Deed},
    {{"Expertise", "fill M 32 6 L 39.5 23 L 58 25 L 44 37.5 L 48 56 L 32 46.5 L 16 56 L 20 37.5 L 6 25 L 24.5 23 Z"},
     Deed},
    {{"BeastForm", "fill O 32 42 12 ; fill O 15 31 6 ; fill O 25.5 19 6.5 ; fill O 38.5 19 6.5 ; fill O 49 31 6"},
     Growth},
    {{"Summon", "fill M 26 8 L 38 8 L 38 26 L 49 26 L 32 44 L 15 26 L 26 26 Z ; line 6 M 14 53 L 50 53"}, Deed},
    {{"Assemble",
      "fill O 32 32 17 ; line 10 M 32 11 L 32 53 M 11 32 L 53 32 M 17 17 L 47 47 M 47 17 L 17 47 ; "
      "cut O 32 32 7.5"},
     Deed},
    {{"Battle", "line 6.5 M 13 11 L 48 46 M 51 11 L 16 46 ; line 5.5 M 37 52 L 53 36 M 27 52 L 11 36"}, Blow},
    {{"Activate", "line 5.5 O 32 32 22 ; fill M 25 20 L 46 32 L 25 44 Z"}, Deed},
    {{"Exalt", "fill M 12 44 L 9 17 L 21 29 L 32 11 L 43 29 L 55 17 L 52 44 Z ; fill R 12 47 40 7 1"}, Deed},
    {{"Plot",
      "fill M 14 10 L 42 10 L 42 46 L 14 46 Z ; cut R 19 17 18 3 0 ; cut R 19 24 18 3 0 ; cut R 19 31 12 3 0 ; "
      "line 5 M 48 18 L 48 54 L 22 54"},
     Dark},
    {{"Prophecy", "line 5.5 M 7 32 C 20 11 44 11 57 32 C 44 53 20 53 7 32 Z ; fill O 32 32 8.5"}, Shelter},
    {{"Unsummon", "fill M 26 56 L 38 56 L 38 38 L 49 38 L 32 20 L 15 38 L 26 38 Z ; line 6 M 14 11 L 50 11"}, Shelter},
    {{"Wounded",
      "fill M 32 7 C 39 21 49 30 49 40 C 49 62 15 62 15 40 C 15 30 25 21 32 7 Z ; "
      "cut M 24 38 L 28 38 C 28 45 32 48 37 49 L 36 52 C 28 52 24 46 24 38 Z"},
     Blow},
    {{"Silence", "fill M 8 24 L 19 24 L 33 11 L 33 53 L 19 40 L 8 40 Z ; line 6 M 42 24 L 57 40 M 57 24 L 42 40"},
     Dark},
    {{"Betray",
      "fill M 32 55 C 2 34 6 11 21 11 C 28 11 32 17 32 20 C 32 17 36 11 43 11 C 58 11 62 34 32 55 Z ; "
      "cut M 30 12 L 38 27 L 30 35 L 36 56 L 32 56 L 25 34 L 33 27 L 26 12 Z"},
     Blow},
    {{"Breakthrough",
      "fill R 25 7 8 16 1 ; fill R 25 41 8 16 1 ; line 8 M 8 32 L 40 32 ; fill M 38 19 L 57 32 L 38 45 Z"},
     Blow},
    {{"Charge", "line 8.5 M 13 14 L 30 32 L 13 50 M 32 14 L 49 32 L 32 50"}, Blow},
    {{"Drain",
      "fill M 32 7 C 39 21 49 30 49 40 C 49 62 15 62 15 40 C 15 30 25 21 32 7 Z ; cut R 29 32 6 18 0 ; "
      "cut R 23 38 18 6 0"},
     Dark},
    {{"Guard",
      "fill M 32 6 L 54 13 C 55 34 49 49 32 58 C 15 49 9 34 10 13 Z ; "
      "cut M 32 13 L 32 51 C 43 44 48 34 48 18 Z"},
     Shelter},
    {{"Rally", "line 5.5 M 17 8 L 17 57 ; fill M 19 10 L 54 14 L 45 24 L 54 35 L 19 37 Z"}, Blow},
    {{"Regenerate",
      "fill M 32 55 C 2 34 6 11 21 11 C 28 11 32 17 32 20 C 32 17 36 11 43 11 C 58 11 62 34 32 55 Z ; "
      "cut R 29 21 6 20 0 ; cut R 22 28 20 6 0"},
     Growth},
    {{"Lethal",
      "fill M 13 10 L 29 10 C 29 28 26 40 21 50 C 16 40 13 28 13 10 Z ; "
      "fill M 35 10 L 51 10 C 51 28 48 40 43 50 C 38 40 35 28 35 10 Z ; fill O 21 56 3.4 ; fill O 43 56 3.4"},
     Growth},
    {{"Ward", "line 5.5 O 32 32 22 ; line 4.5 A 32 32 13 180 270"}, Shelter},
    {{"Cover",
      "fill M 6 21 C 18 14 28 20 32 23 C 36 20 46 14 58 21 C 58 42 42 49 36 37 C 34 33 30 33 28 37 C 22 49 6 "
      "42 6 21 Z ; cut O 19 29 4.6 ; cut O 45 29 4.6"},
     Dark},
    {{"Shackle", "line 6.5 O 22 22 11.5 ; line 6.5 O 42 42 11.5 ; line 6 M 28 28 L 36 36"}, Shelter},
    {{"Shout",
      "fill M 8 24 L 19 24 L 33 11 L 33 53 L 19 40 L 8 40 Z ; line 5 A 33 32 11 -48 48 ; "
      "line 5 A 33 32 21 -48 48"},
     Deed},
    {{"Banish", "line 6.5 O 32 32 21 ; line 6.5 M 18 18 L 46 46"}, Dark},
    {{"Indestructible", "fill M 18 10 L 46 10 L 58 25 L 32 57 L 6 25 Z ; cut M 9 24 L 55 24 L 55 27 L 9 27 Z"},
     Shelter},
    {{"Change", "line 7 A 32 32 20 -50 230 ; fill M 35 5 L 52 17 L 33 27 Z"}, Shelter},
    {{"Double", "fill M 8.5 20 L 25 12 L 36 47 L 21 53 Z ; cut R 23 9.5 33 46 6 ; fill R 26 12 27 41 4"}, Deed},
    {{"Mobilize", "fill M 32 9 L 57 54 L 7 54 Z ; cut M 32 30 L 42 55 L 22 55 Z ; line 4 M 32 4 L 32 14"}, Growth},
    {{"Empower", "fill M 37 5 L 13 36 L 29 36 L 26 59 L 51 26 L 34 26 Z"}, Shelter},
    {{"Consume", "fill O 32 32 23 ; cut M 30 32 L 60 15 L 60 49 Z ; cut O 33 18 3.4"}, Blow},
    {{"WaxWane", "fill A 32 32 23 90 270 Z ; line 4.5 O 32 32 20.8"}, Dark},
    {{"Invade",
      "fill M 11 55 L 11 29 C 11 2 53 2 53 29 L 53 55 Z ; cut M 20 56 L 20 31 C 20 13 44 13 44 31 L 44 56 Z ; "
      "fill O 32 38 7"},
     Dark},
    {{"Animal",
      "fill M 12 8 L 27 18 L 37 18 L 52 8 L 56 34 C 54 62 10 62 8 34 Z ; cut O 22 33 4.6 ; cut O 42 33 4.6 ; "
      "cut M 26 43 L 38 43 L 32 50 Z"},
     Growth},
    {{"Undead",
      "fill M 11 57 L 11 29 C 11 0 53 0 53 29 L 53 57 L 46 49 L 39 57 L 32 49 L 25 57 L 18 49 Z ; cut O 24 27 5 ; "
      "cut O 40 27 5 ; cut O 32 40 4"},
     Dark},
    {{"Additional", "fill O 14 32 6 ; fill O 32 32 6 ; fill O 50 32 6"}, Deed},
};

constexpr Colour Ivory = Hex(0xFFF4D6);

// Centres the sign's field of 64 on the given point. For a medal, size 34 around (32, 31.5) starts
// at (15, 14.5) with a scale of 0.53. Shadow and bevel are fractions of size, so a sign keeps its
// look at 34 on a medal and at 70 on a card back.
void LaySign(Relief& relief, const Icon& sign, const Substance& material, float middleX, float middleY, float size) {
    auto shape = At(ShapeOf(sign), middleX - size / 2, middleY - size / 2, size / 64);
    relief.Blur(shape, Shadow, size / 24, size / 30);
    relief.Lay(shape, material, {size / 22, size / 26});
}

// Fills the picture, so that it can still be read on a card in the hand.
Picture PaintButtonSign(const Emblem& emblem) {
    Relief relief(64, 64);
    relief.Lay(Disc(32, 32, 31.5f), Enamel(Hex(emblem.Enamel)), {9, 3});
    LaySign(relief, emblem.Sign, Enamel(Ivory), 32, 32, 45);
    // Halved once everything is laid, so that shapes and bevels are worked out at full size.
    return relief.Finish().Halved();
}

// ---- Card backs ----

struct CardBack {
    // Becomes the file's name as it stands, not in lower case like the names of emblems.
    const char* Name;
    uint32_t Cloth;
    uint32_t Stones;
    Icon Sign;
    // Of the star behind the sign.
    int Rays;
};

// Attributes 0, 4 and 5 are Strength, Endurance and Neutral; reordering that table would change
// these backs without an error.
constexpr CardBack CardBacks[] = {
    {"Default", 0x7A1E1A, 0xC98A1E, {"Lantern", Lantern}, 8},
    {"Hearth", 0x4A2A1C, 0xC43A22, Attributes[0].Sign, 12},
    {"Tide",
     0x17405E,
     0x6FC2D8,
     {"Fish",
      "fill M 8 32 C 18 14 38 14 46 32 C 38 50 18 50 8 32 Z ; fill M 42 32 L 58 18 L 54 32 L 58 46 Z ; "
      "cut O 19 29 3 ; cut M 29 22 L 33 32 L 29 42 L 31.5 42 L 35.5 32 L 31.5 22 Z"},
     6},
    {"Moth",
     0x3A2A52,
     0xC9A0E0,
     {"Moth",
      "fill M 30 26 C 20 6 4 8 6 24 C 7 36 20 38 30 34 Z ; fill M 34 26 C 44 6 60 8 58 24 C 57 36 44 38 34 34 Z ; "
      "fill M 30 36 C 18 40 16 52 24 55 C 30 54 31 44 31 38 Z ; fill M 34 36 C 46 40 48 52 40 55 C 34 54 33 44 33 "
      "38 Z ; line 4 M 32 22 L 32 46 ; cut O 17 23 3.5 ; cut O 47 23 3.5"},
     10},
    {"Oak", 0x24452C, 0xA8D070, Attributes[4].Sign, 8},
    {"Clockwork", 0x5A4426, 0x7C8FA0, Attributes[5].Sign, 16},
    {"Moon", 0x161C38, 0xE6ECFF, {"Moon", "fill O 32 32 24 ; cut O 42 26 19"}, 14},
    {"Fair",
     0x8A3A5A,
     0xF2C14E,
     {"Tent",
      "fill M 32 8 L 56 30 L 8 30 Z ; fill M 11 33 L 53 33 L 50 55 L 14 55 Z ; cut M 32 33 L 40 56 L 24 56 Z ; "
      "fill M 32 2 L 42 5 L 32 9 Z"},
     20},
};

Picture PaintCardBack(const CardBack& back) {
    constexpr float Width = 180, Height = 252, X = Width / 2, Y = Height / 2;
    Relief relief(Width, Height);
    auto frame = [](float inset, float radius) {
        return Box(inset, inset, Width - 2 * inset, Height - 2 * inset, radius);
    };
    // Reaches 4 units past the picture, so that wood covers it to the corners: the back is saved
    // as a JPEG, which has no transparency.
    relief.Lay(frame(-4, 0), Wood(Hex(0x2C170D), Hex(0x5E3620)));
    relief.Lay(frame(10, 8), Velvet(Hex(back.Cloth)));
    // Shaded before the brass is laid, which therefore stays bright. The second rim below runs
    // from 9 to 12 and hides the edge of the velvet at 10.
    relief.Shade(frame(10, 8), Hex(0x050201, 0.85f), 22, 4);
    relief.Lay(Between(frame(3, 12), frame(5, 10)), Brass(), {1, 1.2f});
    relief.Lay(Between(frame(9, 9), frame(12, 6)), Brass(), {1.5f, 1.8f});

    const Substance thread = Brass(Hex(0xC8A878));
    relief.Lay(Between(frame(17, 4), frame(18.2f, 3)), thread, {0.6f, 0.5f});
    // The points reach 70 from the middle, just inside the thread, whose inner edge is at 90 -
    // 18.2 = 71.8. The disc of 50 laid over it later covers the star's inner corners at 44, so
    // that just the points look out.
    auto star = Star(X, Y, 70, 44, back.Rays);
    relief.Blur(star, Shadow, 4, 2);
    relief.Lay(star, thread, {3, 2.2f});
    auto outer = Disc(X, Y, 50), inner = Disc(X, Y, 43);
    relief.Blur(outer, Shadow, 4, 3);
    relief.Lay(inner, Wood(Hex(0x2A150C), Hex(0x5A311C)));
    relief.Shade(inner, Hex(0, 0.8f), 9, 4);
    relief.Lay(Between(outer, inner), Brass(), {3.5f, 3.5f});
    LaySign(relief, back.Sign, Brass(Hex(0xFFE2A0)), X, Y, 70);

    // Puts a gem above and below the middle, at y = 126 - 92 = 34 and 218, and a stud near each
    // corner. The studs are 26 units from both edges next to them: 90 - 64 across and 126 - 100
    // down.
    for (float side : {-1.f, 1.f}) {
        auto gem = Star(X, Y + side * 92, 11, 9, 4);
        relief.Blur(gem, Shadow, 2, 2);
        relief.Lay(gem, Brass(), {2.5f, 2.5f});
        relief.Lay(Star(X, Y + side * 92, 7.5f, 6, 4), Enamel(Hex(back.Stones)), {4, 3});
        for (float corner : {-1.f, 1.f}) {
            auto stud = Disc(X + corner * 64, Y + side * 100, 5);
            relief.Blur(stud, Shadow, 2, 1.5f);
            relief.Lay(stud, Enamel(Hex(back.Stones)), {4, 3});
        }
    }
    return relief.Finish();
}

// Multiplied with the picture that lies on it: a round piece of it in a dark rim of brass.
Picture PaintCoin() {
    constexpr int Size = 256;
    Picture coin(Size, Size);
    // Rises from 0 to 1 between from and to and stays level outside them; from and to must differ.
    auto blend = [](float from, float to, float at) { return std::clamp((at - from) / (to - from), 0.f, 1.f); };
    for (int y = 0; y < Size; y++) {
        for (int x = 0; x < Size; x++) {
            // Distance of the pixel's centre from the middle, as a share of the radius: 1 at the
            // middle of an edge, about 1.41 in a corner.
            float away = std::hypot(static_cast<float>(x) + 0.5f - Size / 2, static_cast<float>(y) + 0.5f - Size / 2) /
                         (Size / 2);
            // The picture gives way to brass between 0.84 and 0.87. The bevel is 0 at 0.925 and 1
            // at 0.87 and 0.98, so the brass is brightest along the middle of the rim and dark at
            // both of its edges. Nearer the centre it grows far past 1, hence the min.
            float rim = blend(0.84f, 0.87f, away), bevel = std::abs(away - 0.925f) / 0.055f;
            Colour brass = Lerp(Hex(0xFFC860), Hex(0x6A3E14), std::min(bevel, 1.f));
            // White leaves the multiplied picture as it is up to 0.6; from there it darkens
            // towards the rim.
            Colour tint = Lerp(Lerp(Hex(0xFFFFFF), Hex(0x90807A), blend(0.6f, 0.86f, away)), brass, rim);
            tint.a = 1 - blend(0.97f, 0.99f, away);
            for (int c = 0; c < 4; c++)
                coin.At(x, y)[c] = static_cast<uint8_t>(std::lround(255 * (&tint.r)[c]));
        }
    }
    return coin;
}

// ---- Colours of a card ----

// Red, green and blue take the card's first, second and third colour: side by side, with a soft seam.
Picture PaintColourMask(int colours) {
    // Takes 1 to 3 colours: the clamp below needs an upper bound of at least 0, and there are
    // three channels to hold them. The rows are all alike.
    constexpr int Width = 64, Height = 8;
    Picture mask(Width, Height);
    for (int y = 0; y < Height; y++) {
        for (int x = 0; x < Width; x++) {
            // Counts in bands, with the middle of colour c at position c. For two colours it runs
            // from about -0.48 to 1.48; clamping it to 0 and 1 keeps the outer halves of the bands
            // pure.
            float position = (static_cast<float>(x) + 0.5f) / Width * static_cast<float>(colours) - 0.5f;
            for (int c = 0; c < 3; c++) {
                float away =
                    std::abs(std::clamp(position, 0.f, static_cast<float>(colours - 1)) - static_cast<float>(c));
                // Full up to 0.35 from a band's middle and nothing from 0.65 on, so the shares of
                // two neighbours add up to 1 across the seam. For two colours, x = 31 gives
                // position 0.484: red gets 0.552, or 141, and green 0.448, or 114, together 255.
                float share = c < colours ? std::clamp((0.65f - away) / 0.3f, 0.f, 1.f) : 0;
                mask.At(x, y)[c] = static_cast<uint8_t>(std::lround(255 * share));
            }
            mask.At(x, y)[3] = 255;
        }
    }
    return mask;
}

}  // namespace

// The medal sits half a unit above the middle, which leaves 3.5 units below it for the shadow and
// 2.5 above. The rim, 4.5 wide, is laid after the shade so that just the enamel is darkened.
Picture PaintMedal(const Emblem& emblem) {
    Relief relief(64, 64);
    auto outer = Disc(32, 31.5f, 29), inner = Disc(32, 31.5f, 24.5f);
    relief.Blur(outer, Shadow, 2, 1.5f);
    relief.Lay(inner, Enamel(Hex(emblem.Enamel)), {9, 3});
    relief.Shade(inner, Hex(0, 0.5f), 4, 2);
    relief.Lay(Between(outer, inner), Brass(), {2.2f, 2.4f});
    LaySign(relief, emblem.Sign, Enamel(Ivory), 32, 31.5f, 34);
    return relief.Finish();
}

// Each attribute gets two pictures, a medal and a small sign without a rim; a mechanic gets the
// small sign alone. The paths do not share one root: the .tga files start at Common000, the others
// at pictures/Common000.
std::vector<PaintedFile> PaintEmblems() {
    std::vector<PaintedFile> files;
    for (const Emblem& emblem : Attributes) {
        std::string path = "pictures/Common000/Attributes/" + Text::ToLower(emblem.Sign.Name);
        files.push_back({path + ".png", PaintMedal(emblem)});
        files.push_back({path + "_small.png", PaintButtonSign(emblem)});
    }
    for (const Emblem& emblem : Mechanics)
        files.push_back({"Common000/Mechanics/" + Text::ToLower(emblem.Sign.Name) + ".tga", PaintButtonSign(emblem)});
    for (const CardBack& back : CardBacks)
        files.push_back({"pictures/Common000/CardBacks/" + std::string(back.Name) + ".jpg", PaintCardBack(back)});
    files.push_back({"pictures/Common000/Board/Coin.png", PaintCoin()});
    for (int colours = 1; colours <= 3; colours++)
        files.push_back({"Common000/Cards/colours" + std::to_string(colours) + ".tga", PaintColourMask(colours)});
    return files;
}
