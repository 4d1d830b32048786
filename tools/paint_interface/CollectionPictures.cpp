/*
 * Paints the pictures of the collection screen in code and returns them in memory, each with the
 * path it belongs under. Tables hold the signs and colours; small functions lay shapes on a Relief
 * from back to front, and PaintCollectionPictures gathers their results. Medals come from
 * PaintMedal, and the small attribute icons are picked out of what PaintEmblems returns.
 * CollectionPictureSettings adds the settings of the pictures that stretch; a shared name is the
 * one link between such a picture and its settings.
 */
#include "CollectionPictures.h"

#include <algorithm>
#include <cmath>

#include "Emblems.h"
#include "Icons.h"
#include "Materials.h"
#include "Shapes.h"
#include "base/Format.h"
#include "base/Text.h"

namespace {

constexpr const char* Folder = "pictures/UI/Collection/";

// Name becomes the file's name under Folder. The drawing is made on a field of 64 by 64, which
// LaySign scales to the size it needs.
constexpr Icon Icons[] = {
    {"AllSets", "fill R 8 10 12 44 2 ; fill R 23 16 11 38 2 ; fill M 37 17 L 47 14 L 58 51 L 48 54 Z"},
    {"AllRarities",
     "fill M 32 4 L 44 17 L 32 30 L 20 17 Z ; fill M 32 34 L 44 47 L 32 60 L 20 47 Z ; "
     "fill M 17 19 L 29 32 L 17 45 L 5 32 Z ; fill M 47 19 L 59 32 L 47 45 L 35 32 Z"},
    {"CardBacks", "line 5 R 15 7 34 50 5 ; fill M 32 19 L 42 32 L 32 45 L 22 32 Z"},
    {"Unowned", "line 5 M 5 32 C 18 12 46 12 59 32 C 46 52 18 52 5 32 Z ; fill O 32 32 9"},
    {"Premium",
     "fill M 27 12 L 33 30 L 50 36 L 33 42 L 27 60 L 21 42 L 4 36 L 21 30 Z ; "
     "fill M 49 4 L 52 13 L 61 16 L 52 19 L 49 28 L 46 19 L 37 16 L 46 13 Z"},
    {"Melt",
     "fill M 8 32 L 56 32 C 56 50 46 57 32 57 C 18 57 8 50 8 32 Z ; line 5 M 5 32 L 59 32 ; "
     "fill M 32 4 L 43 14 L 32 26 L 21 14 Z"},
    {"Copy", "line 5 M 22 9 L 52 9 L 52 44 ; fill R 11 18 32 39 4"},
    {"Export", "line 6 M 20 28 L 11 28 L 11 55 L 53 55 L 53 28 L 44 28 M 32 40 L 32 9 M 22 18 L 32 8 L 42 18"},
};

// Without the first set, which has the sign of the game (see MenuPictures.cpp).
constexpr Emblem Sets[] = {
    {{"bell_tower",
      "fill M 32 8 C 46 10 45 25 46 34 C 47 42 54 44 54 50 L 10 50 C 10 44 17 42 18 34 C 19 25 18 10 32 8 Z ; "
      "fill O 32 54 5.5"},
     0x8B6B43},
    {{"clockwork_fair",
      "fill O 32 32 17 ; line 10 M 32 11 L 32 53 M 11 32 L 53 32 M 17 17 L 47 47 M 47 17 L 17 47 ; cut O 32 32 7.5"},
     0xB98020},
    {{"drowned_library",
      "fill M 9 10 C 18 7 28 9 30.5 13 L 30.5 38 C 26 34 17 33 9 36 Z ; "
      "fill M 55 10 C 46 7 36 9 33.5 13 L 33.5 38 C 38 34 47 33 55 36 Z ; "
      "line 5 M 7 51 C 13 44 19 44 25 50 C 31 56 37 56 43 50 C 48 45 53 45 57 49"},
     0x2A7DB8},
    {{"reed_and_lantern",
      "line 4 M 32 58 L 32 30 ; fill R 28 7 8 25 4 ; line 4 M 19 58 C 19 48 18 44 16 36 ; fill R 12 17 8 21 4 ; "
      "line 4 M 45 58 C 45 48 46 44 48 38 ; fill R 44 20 8 20 4"},
     0x3D8248},
    {{"long_supper",
      "line 4.5 O 32 32 14 ; fill O 32 32 7 ; fill M 53 8 C 60 14 60 28 56 34 L 56 56 L 52 56 L 52 8 Z ; "
      "line 3.5 M 5 9 L 5 23 L 13 23 L 13 9 M 9 9 L 9 56"},
     0xA9502A},
    {{"moth_season",
      "fill M 32 23 C 24 7 4 9 6 25 C 7 35 18 38 28 36 C 20 40 16 50 24 55 C 30 57 32 46 32 40 C 32 46 34 57 40 55 "
      "C 48 50 44 40 36 36 C 46 38 57 35 58 25 C 60 9 40 7 32 23 Z ; "
      "line 3 M 32 24 C 30 14 27 10 23 7 M 32 24 C 34 14 37 10 41 7"},
     0x5C3F7E},
    {{"salt_and_thunder", "fill M 37 5 L 13 36 L 29 36 L 26 59 L 51 26 L 34 26 Z"}, 0x1F7A78},
    {{"cold_door",
      "fill M 11 55 L 11 29 C 11 2 53 2 53 29 L 53 55 Z ; cut M 20 56 L 20 31 C 20 13 44 13 44 31 L 44 56 Z ; "
      "fill O 32 38 7"},
     0x33506E},
};

// 2.3 times as wide as the card in it, as its widget wants the light.
Picture PaintCardGlow() {
    // The card takes 106 by 148 in the middle, with 62 units free on each side (62 + 106 + 62 =
    // 230), so that the light can fade out before the picture ends.
    Relief relief(230, 272);
    for (float radius : {6.f, 3.f})
        relief.Blur(Box(62, 62, 106, 148, 7), Colour::White, radius);
    return relief.Finish();
}

Picture PaintPlate() {
    Relief relief(48, 40);
    // The inner box is inset by 2.5 on each side and its corners are rounder by 2 less, so the
    // brass between the two keeps about the same width all round. The 3 units left below, against
    // 2 above, give the shadow room.
    Relief::Shape outer = Box(2, 2, 44, 35, 12), inner = Box(4.5f, 4.5f, 39, 30, 10);
    relief.Blur(outer, Shadow, 1.2f, 1.2f);
    relief.Lay(inner, Flat(Hex(0x24140C)));
    relief.Lay(Between(outer, inner), Brass(), {1.2f, 1.2f});
    return relief.Finish();
}

Picture PaintNewFlag() {
    Relief relief(104, 42);
    Relief::Shape flag = ShapeOf({"", "fill M 4 4 L 101 4 L 101 37 L 4 37 L 14 20.5 Z"});
    relief.Blur(flag, Shadow, 1.5f, 2);
    relief.Lay(flag, Velvet(Hex(0xC8321E)), {1.5f, 1.5f});
    return relief.Finish();
}

// A bar of the chart of costs, of brass in the light. Of a lower one only the lower part is shown.
Picture PaintBar() {
    constexpr float Width = 24, Height = 96;
    Relief relief(Width, Height);
    // The box reaches 4 units past the picture on each side, so that its edges are not seen.
    relief.Lay(Box(-4, -4, Width + 8, Height + 8, 0), {[](float x, float y) {
                   const float across = 2 * x / Width - 1, up = 1 - y / Height;
                   // Shades the bar like a round rod: 1 in the middle, about 0.32 at the sides.
                   // Beyond the sides across passes 1, and at x = -4 the term would be 1 - 0.9 *
                   // 1.78 = -0.6; without the max its root would be no number.
                   const float round = std::sqrt(std::max(0.f, 1 - 0.9f * across * across));
                   // The gleam is strongest at across = -0.45, which is x = 6.6 of 24, left of the
                   // middle.
                   const float gleam = 0.45f * std::exp(-24 * (across + 0.45f) * (across + 0.45f));
                   const Colour brass = Lerp(Hex(0x8A4A0E), Hex(0xF4AE34), round * (0.75f + 0.25f * up));
                   return Grain{Lerp(brass, Hex(0xFFE9A6), gleam)};
               }});
    return relief.Finish();
}

// They hang from the beam above the cards, so that their upper edge is never seen.
constexpr std::pair<const char*, uint32_t> Bookmarks[] = {
    {"Strength", 0xB23A28},  {"Intelligence", 0x2A7DB8}, {"Willpower", 0xD0911C}, {"Agility", 0x3D8248},
    {"Endurance", 0x6A4A92}, {"Several", 0x1C8A86},      {"Neutral", 0x8B6B43},
};

Picture PaintBookmark(uint32_t cloth) {
    Relief relief(80, 128);
    // The ribbon starts 8 units above the picture, which hides its upper edge and bevel. The
    // thread below follows it 6 units further in and is left open at the top for the same reason.
    Relief::Shape ribbon = ShapeOf({"", "fill M 6 -8 L 74 -8 L 74 118 L 40 100 L 6 118 Z"});
    relief.Blur(ribbon, Shadow, 3, 3);
    relief.Lay(ribbon, Velvet(Hex(cloth)), {1.5f, 1.5f});
    relief.Lay(ShapeOf({"", "line 1.8 M 12 -8 L 12 106 L 40 91 L 68 106 L 68 -8"}), Flat(Hex(0xFFD98A)));
    return relief.Finish();
}

Picture PaintCase() {
    Relief relief(96, 96);
    Relief::Shape leather = Box(8, 8, 80, 80, 16);
    relief.Blur(leather, Shadow, 6, 2);
    relief.Lay(leather, Velvet(Hex(0x96281B)), {4, 3});
    return relief.Finish();
}

// The front of a shelf, in the light of its lanterns; it repeats itself to the side.
Picture PaintBoard() {
    constexpr float Width = 256, Height = 66;
    Relief relief(Width, Height);
    relief.Lay(Box(-6, -6, Width + 12, Height + 12, 0), Wood(Hex(0x5E3A20), Hex(0x9A683C), Width));
    // Three edges of this box lie 20 units outside the picture, farther than the shade's 9, while
    // the lower one lies just 2 below it. So the board darkens towards its foot, and no dark seam
    // shows where two pieces meet at the side.
    relief.Shade(Box(-20, -20, Width + 40, Height + 22, 0), Shadow, 9);
    relief.Lay(Box(-6, 0, Width + 12, 3.4f, 0), Flat(Hex(0xD9A24C)));
    return relief.Finish();
}

Picture PaintCaseFelt() {
    Relief relief(64, 64);
    Relief::Shape hollow = Box(2, 2, 60, 60, 9);
    relief.Lay(hollow, Flat(Hex(0x262248)));
    relief.Shade(hollow, Shadow, 5, 3);
    // Laid after the shade, so that the rim of 1.6 units is not darkened with the felt.
    relief.Lay(Between(hollow, Box(3.6f, 3.6f, 56.8f, 56.8f, 8)), Flat(Hex(0x2A1A16)));
    return relief.Finish();
}

Picture PaintStitch() {
    Relief relief(16, 4);
    relief.Lay(Box(2, 1, 10, 2, 1), Flat(Hex(0xE0A24A)));
    return relief.Finish();
}

// The lower left one.
Picture PaintCaseCorner() {
    Relief relief(66, 66);
    Relief::Shape corner =
        ShapeOf({"", "fill M 3 63 L 63 63 C 48 51 44 49 43 43 C 33 37 27 34 23 23 C 17 21 15 18 3 3 Z"});
    relief.Blur(corner, Shadow, 2.5f, 1.5f);
    relief.Lay(corner, Brass(), {2, 2});
    // The stone sits on the diagonal of the corner, 17 units from the left edge and 66 - 49 = 17
    // from the lower one.
    relief.Lay(Disc(17, 49, 6), Enamel(Hex(0xB3261C)), {2, 2});
    return relief.Finish();
}

Picture PaintUndoButton() {
    Relief relief(200, 84);
    Relief::Shape outer = Plaque(5, 5, 190, 74, 11), inner = Plaque(9.5f, 9.5f, 181, 65, 11);
    relief.Blur(outer, Shadow, 3, 2.5f);
    relief.Lay(inner, Velvet(Hex(0x24507A)));
    relief.Lay(Between(outer, inner), Brass(), {2.2f, 2.4f});
    return relief.Finish();
}

}  // namespace

std::vector<PaintedFile> PaintCollectionPictures() {
    std::vector<PaintedFile> files;
    auto add = [&](const char* name, Picture picture) {
        files.push_back({Format("{0}{1}.png", Folder, name), std::move(picture)});
    };
    for (const Icon& icon : Icons)
        add(icon.Name, PaintIcon(icon));
    add("CardGlow", PaintCardGlow());
    add("Plate", PaintPlate());
    add("NewFlag", PaintNewFlag());
    add("Chosen", PaintMedal({FindIcon("Check"), 0x3E8A32}));
    add("Several", PaintMedal({{"", "line 5 O 32 22 12 ; line 5 O 22 40 12 ; line 5 O 42 40 12"}, 0x1F7A78}));
    add("Bar", PaintBar());
    add("Undo", PaintUndoButton());
    // The joined string is a temporary that lives until add has returned, so add must not keep the
    // pointer.
    for (auto [name, cloth] : Bookmarks)
        add((std::string("Bookmark") + name).c_str(), PaintBookmark(cloth));
    add("Case", PaintCase());
    add("Board", PaintBoard());
    add("CaseFelt", PaintCaseFelt());
    add("Stitch", PaintStitch());
    add("CaseCorner", PaintCaseCorner());
    for (const Emblem& set : Sets)
        files.push_back({Format("pictures/Common000/Sets/{0}.png", set.Sign.Name), PaintMedal(set)});
    files.push_back({"pictures/Common000/Sets/gifts.png", PaintMedal({FindIcon("Gift"), 0x7F4A9B})});
    files.push_back({"pictures/Common000/Sets/seasons.png", PaintMedal({FindIcon("Calendar"), 0x2F7A4A})});

    // Paints all emblems again and keeps six of them. The slash and the lower case match the paths
    // that PaintEmblems builds, such as "/strength_small.png" for "Strength"; a change there would
    // leave these icons out without an error. A path fits one name at most, so no picture is moved
    // twice.
    for (PaintedFile& emblem : PaintEmblems()) {
        for (const char* name : {"Strength", "Intelligence", "Willpower", "Agility", "Endurance", "Neutral"}) {
            if (emblem.Path.ends_with("/" + Text::ToLower(name) + "_small.png"))
                files.push_back({Format("pictures/text/icon{0}.png", name), std::move(emblem.Picture)});
        }
    }
    return files;
}

std::vector<std::pair<std::string, std::string>> CollectionPictureSettings() {
    // Borders are in the units of the paint functions and become pixels below. Each must take in
    // the rounded corners and leave something to stretch: the plate's corners end at 2 + 12 = 14,
    // within 18, and 40 - 2 * 18 leaves 4 units of its height.
    constexpr std::pair<const char*, int> Borders[] = {{"Plate", 18}, {"Undo", 28}, {"Case", 32}, {"CaseFelt", 18}};
    std::vector<std::pair<std::string, std::string>> files;
    for (auto [name, border] : Borders) {
        files.emplace_back(Format("{0}{1}.yaml", Folder, name),
                           Format("border: [{0}, {0}, {0}, {0}]\npixelsPerUnit: {1}\n", border * Relief::PixelsPerUnit,
                                  100 * Relief::PixelsPerUnit));
    }
    return files;
}
