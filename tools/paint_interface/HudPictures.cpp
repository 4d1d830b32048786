/*
 * Paints the parts of the game's display and returns them as PNG entries with their paths.
 * PaintHudPictures at the end runs through the tables of signs, medals and deeds and calls the
 * Paint functions, each of which here fills a Relief of its own from back to front and finishes
 * it. Several pictures fit over one another, such as dial and timer ring, drop and level, or rune
 * holder and rune. They share their size and middle, so change such a pair together.
 */
#include "HudPictures.h"

#include <cmath>
#include <sstream>

#include "Emblems.h"
#include "Icons.h"
#include "Materials.h"
#include "Shapes.h"
#include "ui/ranks/RankStars.h"

namespace {

const Substance DarkWood = Wood(Hex(0x1A100A), Hex(0x382114));

// Centres a drawing of 64 units on a point. For the deeds, middle (52, 51) and size 92 put its
// corner at (6, 5) with a scale of 1.4375.
Relief::Shape Drawn(const char* drawing, float middleX, float middleY, float size) {
    return At(ShapeOf({"", drawing}), middleX - size / 2, middleY - size / 2, size / 64);
}

// Brass around a filling, with the shadow of both.
void LayFramed(Relief& relief, const Relief::Shape& outer, const Relief::Shape& inner, const Substance& filling) {
    // The order matters: the shadow lies under the brass, and the filling covers the brass except
    // for the rim. The inner shape therefore has to stay within the outer one.
    relief.Blur(outer, Shadow, 3, 2.5f);
    relief.Lay(outer, Brass(), {3, 3});
    relief.Lay(inner, filling, {12, 3});
    relief.Shade(inner, Hex(0x0A0402, 0.55f), 6, -4);
}

// ---- Signs ----

constexpr const char* Skull =
    "fill O 32 27 20 ; fill R 21 38 22 17 4 ; cut O 23.5 30 6 ; cut O 40.5 30 6 ; cut M 32 36 L 35.5 43 L 28.5 43 Z ; "
    "cut R 26.5 48 2.5 8 0 ; cut R 35 48 2.5 8 0";
constexpr const char* Swords =
    "line 7 M 53 11 L 19 45 M 11 11 L 45 45 ; line 5 M 11 38 L 26 53 M 53 38 L 38 53 ; "
    "line 6 M 18 46 L 10 54 M 46 46 L 54 54";
constexpr const char* Bolt = "fill M 38 4 L 13 37 L 29 37 L 24 60 L 51 25 L 34 25 Z";
constexpr const char* Helmet =
    "fill M 12 54 L 12 30 C 12 2 52 2 52 30 L 52 54 L 38 58 L 38 38 L 26 38 L 26 58 Z ; cut R 17 27 30 7 3";
// The commands work in order: the cut opens a hole of radius 13 in the eye, and the last fill puts
// a pupil of radius 7 back into it. Both a sign and a medal use this drawing, so a change shows in
// both.
constexpr const char* Eye = "fill M 3 32 C 18 9 46 9 61 32 C 46 55 18 55 3 32 Z ; cut O 32 32 13 ; fill O 32 32 7";

// The names become file names under Signs/.
constexpr Icon PlainSigns[] = {
    {"Pile",
     "fill M 15 52 L 15 24 C 15 2 49 2 49 24 L 49 52 Z ; fill R 8 51 48 7 2 ; cut R 22 23 20 4 1 ; "
     "cut R 22 32 20 4 1 ; cut R 26 41 12 4 1"},
    {"Watcher", Eye},
    {"DualWatcher",
     "fill M 2 32 C 8 14 26 14 32 32 C 26 50 8 50 2 32 Z M 32 32 C 38 14 56 14 62 32 C 56 50 38 50 32 32 Z ; "
     "cut O 17 32 8.5 ; cut O 47 32 8.5 ; fill O 17 32 4.5 ; fill O 47 32 4.5"},
    {"Connection",
     "fill O 32 51 5.5 ; line 6 A 32 52 17 225 315 ; line 6 A 32 52 29 225 315 ; line 6 A 32 52 41 228 312"},
    {"Hourglass",
     "fill R 14 5 36 6 2 ; fill R 14 53 36 6 2 ; line 4.5 M 19 11 C 19 27 29 27 29 32 C 29 37 19 37 19 53 "
     "M 45 11 C 45 27 35 27 35 32 C 35 37 45 37 45 53 ; fill M 32 39 L 42 52 L 22 52 Z M 25 20 L 39 20 L 32 29 Z"},
    {"Creature",
     "fill M 32 30 C 42 30 52 44 48 52 C 44 58 37 53 32 53 C 27 53 20 58 16 52 C 12 44 22 30 32 30 Z ; "
     "fill O 11 30 6 ; fill O 24 16 7 ; fill O 40 16 7 ; fill O 53 30 6"},
    {"Action", Bolt},
    {"Support", Lantern},
    {"More", "fill O 12 32 6.5 ; fill O 32 32 6.5 ; fill O 52 32 6.5"},
};

// How a card acted, on the strip of the log, and what became of one.
constexpr Emblem Medals[] = {
    {{"Activate", "line 7 A 32 34 19 -55 235 ; line 7 M 32 8 L 32 32"}, 0x2A6DA8},
    {{"Attack", Swords}, 0xA82E1C},
    {{"LastGasp", Skull}, 0x5A3A7C},
    {{"Pilfer", "fill M 25 22 L 39 22 C 58 38 56 57 32 57 C 8 57 6 38 25 22 Z M 21 7 L 43 7 L 38 18 L 26 18 Z"},
     0x2F7440},
    {{"Prophecy", Eye}, 0x1C7C8C},
    {{"Triggered", Bolt}, 0xB0701A},
    {{"EquipItem", Helmet}, 0x55585E},
    {{"Shackle", "line 7 R 7 22 28 20 10 ; line 7 R 29 22 28 20 10"}, 0x3C5A78},
    {{"Death", Skull}, 0x2A1412},
    {{"Banish", "line 6 A 32 32 5 0 180 A 36 32 9 180 360 A 31 32 14 0 180 A 37 32 20 180 360 A 31 32 26 0 110"},
     0x4A2A86},
};

// Between the cards of an entry of the log.
constexpr Icon Deeds[] = {
    {"DeedArrow", "fill M 5 24 L 33 24 L 33 9 L 60 32 L 33 55 L 33 40 L 5 40 Z"},
    {"DeedAttack", Swords},
    {"DeedEquip", Helmet},
};

Picture PaintDeed(const Icon& icon) {
    Relief relief(104, 104);
    auto shape = Drawn(icon.Drawing, 52, 51, 92);
    relief.Blur(shape, Shadow, 4, 3);
    relief.Lay(shape, Brass(), {5, 4});
    return relief.Finish();
}

// ---- Turns ----

Picture PaintEndTurn(const Substance& filling) {
    // The inner plaque is inset by 6 on each side, which is the width of the brass. The three
    // states of the button differ just in their filling, so one can replace another without a
    // shift.
    Relief relief(210, 104);
    LayFramed(relief, Plaque(6, 6, 198, 90, 14), Plaque(12, 12, 186, 78, 14), filling);
    return relief.Finish();
}

Picture PaintDial() {
    Relief relief(104, 104);
    LayFramed(relief, Disc(52, 51, 46), Disc(52, 51, 42), DarkWood);
    return relief.Finish();
}

// White, to take any colour.
Picture PaintTimerRing() {
    Relief relief(104, 104);
    // Fits the dial: same size and middle, and its outer radius of 40 stays 2 pixels inside the
    // dial's wooden face of 42.
    relief.Lay(Between(Disc(52, 51, 40), Disc(52, 51, 30)), Enamel({}), {4, 2});
    return relief.Finish();
}

constexpr const char* Drop = "fill M 32 2 C 40 14 58 24 58 39 C 58 68 6 68 6 39 C 6 24 24 14 32 2 Z";

Picture PaintMana() {
    Relief relief(124, 124);
    LayFramed(relief, Drawn(Drop, 62, 60, 116), Drawn(Drop, 62, 61.5f, 104), Enamel(Hex(0x10243C)));
    return relief.Finish();
}

// Rises in the drop.
Picture PaintManaLevel() {
    Relief relief(124, 124);
    // Same middle as the filling of PaintMana but one pixel smaller, 103 against 104, so the level
    // stays inside the brass when laid over it.
    auto shape = Drawn(Drop, 62, 61.5f, 103);
    relief.Lay(shape, Enamel(Hex(0x1F7FD8)), {22, 7});
    relief.Shade(shape, Hex(0x9FE4FF, 0.7f), 9, -5);
    return relief.Finish();
}

// ---- Avatars: 50 units are one of the board ----

Picture PaintAvatarFrame() {
    constexpr float Middle = 145;
    Relief relief(2 * Middle, 2 * Middle);
    auto band = [](float from, float to) { return Between(Disc(Middle, Middle, to), Disc(Middle, Middle, from)); };
    relief.Blur(band(100, 136), Shadow, 5, 3);
    relief.Lay(band(100, 133), DarkWood);
    relief.Shade(band(102, 132), Hex(0, 0.8f), 5, 2);
    // The two brass lips come after the wood because they cover its edges: 97 to 103 lies over the
    // edge at 100, and 131 to 137 over the one at 133. Nothing solid is laid within radius 97,
    // which leaves the middle open.
    relief.Lay(band(97, 103), Brass(), {2.6f, 2.8f});
    relief.Lay(band(131, 137), Brass(), {2.6f, 2.8f});
    return relief.Finish();
}

// The light around the player whose turn it is.
Picture PaintTurnLight() {
    constexpr float Middle = 176;
    Relief relief(2 * Middle, 2 * Middle);
    // Laid under the avatar's frame at the same scale and middle, the amber disc reaches 15 pixels
    // beyond the outer brass at 137 and the pale one 7. The picture is larger than the frame, 352
    // against 290, so align the middles and not the corners.
    relief.Blur(Disc(Middle, Middle, 152), Hex(0xFFA828), 13);
    relief.Blur(Disc(Middle, Middle, 144), Hex(0xFFF0B8), 4);
    return relief.Finish();
}

Picture PaintTick() {
    Relief relief(14, 26);
    relief.Lay(Box(2, 2, 10, 22, 3), Enamel(Hex(0xE8442C)), {4, 2.5f});
    return relief.Finish();
}

constexpr const char* RuneStone = "fill M 32 2 L 58 17 L 58 47 L 32 62 L 6 47 L 6 17 Z";

Picture PaintRuneHolder() {
    Relief relief(56, 56);
    LayFramed(relief, Drawn(RuneStone, 28, 28, 50), Drawn(RuneStone, 28, 28, 42), Flat(Hex(0x120C0A)));
    return relief.Finish();
}

Picture PaintRune() {
    Relief relief(56, 56);
    // One pixel smaller than the 42 of the holder's filling, so the brass around it stays visible.
    auto stone = Drawn(RuneStone, 28, 28, 41);
    relief.Blur(stone, Hex(0x70E8FF, 0.8f), 4);
    relief.Lay(stone, Enamel(Hex(0x1C9CC0)), {7, 4});
    relief.Lay(Drawn("line 6 M 25 14 L 25 50 M 25 15 L 41 25 L 25 34 L 41 49", 28, 28, 30), Flat(Hex(0xE4FCFF)));
    return relief.Finish();
}

// Inset 0 is the brass and inset 5 the filling: 118 - 2 * 5 = 108 wide, starting at 10. Plate and
// cover both take the filling from here, so the cover fits it exactly.
Relief::Shape HealthPlate(float inset) {
    return Plaque(5 + inset, 5 + inset, 118 - 2 * inset, 66 - 2 * inset, 10);
}

Picture PaintHealthPlate() {
    Relief relief(128, 78);
    LayFramed(relief, HealthPlate(0), HealthPlate(5), Enamel(Hex(0xB42818)));
    return relief.Finish();
}

Picture PaintHealthCover() {
    Relief relief(128, 78);
    relief.Lay(HealthPlate(5), Flat(Hex(0x1A0806, 0.78f)));
    return relief.Finish();
}

// ---- The ring ----

void LayBand(Relief& relief, const char* drawing, const Substance& material) {
    // A scale of 112 / 64 = 1.75 around (65, 70): the ring's circle at (32, 34) with radius 22
    // ends up at (65, 73.5) with radius 38.5.
    auto band = Drawn(drawing, 65, 70, 112);
    relief.Blur(band, Shadow, 4, 3);
    relief.Lay(band, material, {7, 6});
}

void LayGem(Relief& relief, float x, float y) {
    // The radius of 13 has to stay below the 13.5 of the sockets in PaintRing.
    auto gem = Disc(x, y, 13);
    relief.Blur(gem, Hex(0x58B8FF, 0.9f), 4);
    relief.Lay(gem, Enamel(Hex(0x2A8CF0)), {9, 6});
}

// The template sets the gems; in the log the picture brings them along.
enum class Gems { Missing, Set };

Picture PaintRing(Gems gems) {
    Relief relief(130, 130);
    LayBand(relief, "line 9 O 32 34 22", Brass());
    // The sockets come after the band and cover it where they sit. To set a picture from PaintGem,
    // whose middle is 22, into the first one, put its corner at (33 - 22, 47 - 22) = (11, 25).
    for (auto [x, y] : {Vector2(33, 47), Vector2(65, 31), Vector2(97, 47)}) {
        LayFramed(relief, Disc(x, y, 18), Disc(x, y, 13.5f), Flat(Hex(0x140E0C)));
        if (gems == Gems::Set)
            LayGem(relief, x, y);
    }
    return relief.Finish();
}

Picture PaintGem() {
    Relief relief(44, 44);
    LayGem(relief, 22, 22);
    return relief.Finish();
}

Picture PaintBrokenRing() {
    Relief relief(130, 130);
    const Substance dull = Brass(Hex(0x8A8078));
    // Two arcs with middles 3 units apart, so the halves do not line up. They meet near the top,
    // under the middle socket, and leave a gap at the bottom between 62 and 112 degrees.
    LayBand(relief, "line 8 A 31 34 22 112 270 ; line 8 A 34 35 22 -90 62", dull);
    for (auto [x, y] : {Vector2(32, 47), Vector2(65, 31), Vector2(98, 49)}) {
        relief.Blur(Disc(x, y, 17), Shadow, 3, 2.5f);
        relief.Lay(Disc(x, y, 17), dull, {3, 3});
        relief.Lay(Disc(x, y, 13), Flat(Hex(0x140E0C)));
    }
    return relief.Finish();
}

// ---- Frames ----

Picture PaintFrame(const Substance& material, float width) {
    Relief relief(64, 64);
    // The inner corner shrinks with the width, so the rim stays equally wide around the bend:
    // width 4.5 gives an inner box of 53 with corner 3.5. The width has to stay below 8.
    auto frame = Between(Box(1, 1, 62, 62, 8), Box(1 + width, 1 + width, 62 - 2 * width, 62 - 2 * width, 8 - width));
    relief.Blur(frame, Shadow, 1.5f, 1);
    relief.Lay(frame, material, {width / 2, width / 2});
    return relief.Finish();
}

// The tail of a speech bubble. It points down.
Picture PaintTail() {
    Relief relief(48, 48);
    // At 48 / 64 the flat top lies on the upper edge of the picture, from x 6 to 42, so it can
    // join the bubble without a gap. The tip is at y 42.
    auto tail = Drawn("fill M 8 0 L 56 0 C 46 14 40 34 32 56 C 24 34 18 14 8 0 Z", 24, 24, 48);
    relief.Lay(tail, Parchment(Hex(0xE6D0A2)));
    return relief.Finish();
}

// ---- Ranks ----

// Red is the sky, green the rim and the lines, blue the stars; each ladder has its own colours for them.
Picture PaintRank(int rank) {
    constexpr float Middle = 100;
    Relief relief(2 * Middle, 2 * Middle);
    relief.Lay(Disc(Middle, Middle, 92), {[](float x, float y) {
                   // Brightest at (100, 80), a little above the middle, with 0.62. The farthest
                   // place on the disc is its bottom, 112 away, where 0.62 - 112 / 230 leaves
                   // 0.13, so red does not fall below zero.
                   return Grain{{0.62f - std::hypot(x - Middle, y - 0.8f * Middle) / 230, 0, 0, 1}};
               }});
    // Reaches from 87 to 96 and so hides the edge of the sky at 92.
    relief.Lay(Between(Disc(Middle, Middle, 96), Disc(Middle, Middle, 87)), Flat({0, 1, 0, 1}), {4, 3});
    std::vector<Vector2> stars = RankStars(rank);
    std::ostringstream lines;
    for (Vector2& star : stars) {
        // RankStars gives offsets from the middle. They are overwritten here with places in the
        // picture, which the second loop relies on.
        star = {Middle + star.x, Middle + star.y};
        // The first star, known by its address, opens the path with M and the others continue it
        // with L. The lines thus join the stars in the order of the list.
        lines << (&star == &stars[0] ? "line 2.5 M " : " L ") << star.x << ' ' << star.y;
    }
    relief.Lay(ShapeOf({"", lines.str().c_str()}), Flat({0, 1, 0, 1}));
    // A loop of its own, after the lines are laid, so that the stars cover the ends of the lines.
    for (const Vector2& star : stars) {
        relief.Blur(Disc(star.x, star.y, 6), {0, 0, 1, 0.7f}, 6);
        relief.Lay(Drawn(FindIcon("Star").Drawing, star.x, star.y, 21), Flat({0, 0, 1, 1}));
    }
    return relief.Finish();
}

}  // namespace

std::vector<PaintedFile> PaintHudPictures() {
    std::vector<PaintedFile> files;
    // A slash in the name makes a folder below Hud. The picture is moved into the list, not
    // copied.
    auto add = [&](const std::string& name, Picture picture) {
        files.push_back({"pictures/UI/Hud/" + name + ".png", std::move(picture)});
    };
    for (const Icon& sign : PlainSigns)
        add(std::string("Signs/") + sign.Name, PaintIcon(sign));
    for (const Emblem& medal : Medals)
        add(std::string("Log/") + medal.Sign.Name, PaintMedal(medal));
    // Medals, deeds, Frame and Ring share the folder Log, so their names have to differ or two
    // entries would get the same path.
    for (const Icon& deed : Deeds)
        add(std::string("Log/") + deed.Name, PaintDeed(deed));
    add("Log/Frame", PaintFrame(Enamel({}), 4.5f));
    add("Log/Ring", PaintRing(Gems::Set));
    add("EndTurn", PaintEndTurn(Enamel(Hex(0xF0AE38))));
    add("EndTurnDone", PaintEndTurn(Enamel(Hex(0x7CCB4C))));
    add("EndTurnOff", PaintEndTurn(DarkWood));
    add("Dial", PaintDial());
    add("TimerRing", PaintTimerRing());
    add("Mana", PaintMana());
    add("ManaLevel", PaintManaLevel());
    add("Avatar/Frame", PaintAvatarFrame());
    add("Avatar/Turn", PaintTurnLight());
    add("Avatar/Tick", PaintTick());
    add("Avatar/RuneHolder", PaintRuneHolder());
    add("Avatar/Rune", PaintRune());
    add("Avatar/HealthPlate", PaintHealthPlate());
    add("Avatar/HealthCover", PaintHealthCover());
    add("Ring", PaintRing(Gems::Missing));
    add("RingGem", PaintGem());
    add("RingBroken", PaintBrokenRing());
    add("RowFrame", PaintFrame(Brass(Hex(0x8A7660)), 2));
    add("RowFramePremium", PaintFrame(Brass(), 3.5f));
    add("BubbleTail", PaintTail());
    // Both ends count, which makes 13 pictures. They bypass add because their folder lies beside
    // Hud and not in it.
    for (int rank = 0; rank <= 12; rank++)
        files.push_back({"pictures/UI/Ranks/" + std::to_string(rank) + ".png", PaintRank(rank)});
    return files;
}
