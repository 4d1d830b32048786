/*
 * Pictures come from tables that pair a name with a drawing and a colour, or with a colour alone.
 * PaintMenuPictures walks through them, sends small signs to PaintMedal and large ones to
 * PaintIconOnVelvet, and uses the two painters defined here for banners and gradients. The results
 * are gathered in memory together with their paths and returned to the caller. A new entry in a
 * table is enough to get a new picture, and renaming an entry changes the path of its file.
 */
#include "MenuPictures.h"

#include <cmath>

#include "Emblems.h"
#include "Icons.h"
#include "Materials.h"
#include "Shapes.h"

namespace {

// Colours are 0xRRGGBB, the order in which Hex takes them apart. The first four belong to the
// rarities, but other tables borrow them: arena ranks 1 to 3 use Legendary and 4 to 6 use Common.
constexpr uint32_t Common = 0x7E8288, Rare = 0x2A6BB5, Epic = 0x7A3FA8, Legendary = 0xC07C12;
constexpr uint32_t Red = 0x9A2A1E, Green = 0x2F6B3C, Blue = 0x235A86, Violet = 0x54306E, Brown = 0x6A4526,
                   Amber = 0xA8640C;

// One gem serves the four rarities and the bag of gems, so colour alone tells the rarities apart.
// The cuts are a band 3 units high and a slanting slit below it, both of which let the ground show
// through.
constexpr const char* Gem =
    "fill M 18 10 L 46 10 L 58 25 L 32 57 L 6 25 Z ; cut M 9 24 L 55 24 L 55 27 L 9 27 Z ; "
    "cut M 23 27 L 26 27 L 33 52 L 31 52 Z";
// The pages mirror each other about x = 32 and leave a gap of 3 units, from 30.5 to 33.5, as the
// spine.
constexpr const char* Book =
    "fill M 8 15 C 18 11 28 13 30.5 18 L 30.5 51 C 26 46 16 45 8 48 Z ; "
    "fill M 56 15 C 46 11 36 13 33.5 18 L 33.5 51 C 38 46 48 45 56 48 Z";
constexpr const char* Crown = "fill M 12 44 L 9 17 L 21 29 L 32 11 L 43 29 L 55 17 L 52 44 Z ; fill R 12 47 40 7 1";
constexpr const char* Card = "fill R 15 6 34 52 5 ; cut R 19 11 26 21 2 ; cut R 21 38 22 3.5 0 ; cut R 21 45 15 3.5 0";
// The disc has to follow the cut, or the diamond would erase it.
constexpr const char* CardBack = "fill R 15 6 34 52 5 ; cut M 32 14 L 43 32 L 32 50 L 21 32 Z ; fill O 32 32 5";
// Two narrow cuts mark off the ends of the pack. The round hole has a radius of 11 and the diamond
// filled after it reaches 8 from the centre, so a gap of 3 remains even at its tips.
constexpr const char* Pack =
    "fill M 14 6 L 50 6 L 50 58 L 14 58 Z ; cut R 14 13 36 2.5 0 ; cut R 14 48.5 36 2.5 0 ; cut O 32 32 11 ; "
    "fill M 32 24 L 40 32 L 32 40 L 24 32 Z";
// The same points as the icon Star in Icons.cpp, but a separate string: a change to one doesn't
// reach the other.
constexpr const char* Star =
    "fill M 32 6 L 39.5 23 L 58 25 L 44 37.5 L 48 56 L 32 46.5 L 16 56 L 20 37.5 L 6 25 L 24.5 23 Z";

// Small signs, as medals.
constexpr Emblem Rarities[] = {
    {{"Common", Gem}, Common}, {{"Rare", Gem}, Rare}, {{"Epic", Gem}, Epic}, {{"Legendary", Gem}, Legendary}};

// Ranked and Solo repeat the drawings of Trophy and Player in Icons.cpp, so those too have to be
// changed in both places if they are to stay alike.
constexpr Emblem Matches[] = {
    {{"Arena",
      "fill M 32 7 L 57 22 L 7 22 Z ; fill R 11 25 8 23 0 ; fill R 28 25 8 23 0 ; fill R 45 25 8 23 0 ; "
      "fill R 7 50 50 7 1"},
     Brown},
    {{"Battle", "line 6.5 M 13 11 L 48 46 M 51 11 L 16 46 ; line 5.5 M 37 52 L 53 36 M 27 52 L 11 36"}, Red},
    {{"Chaos", "line 6.5 A 32 32 23 -60 150 ; line 6.5 A 32 32 12 120 330 ; fill O 32 32 4.5"}, Violet},
    {{"Friend",
      "fill O 22 21 9.5 ; fill M 5 54 C 5 29 39 29 39 54 Z ; fill O 45 24 8 ; "
      "fill M 42 54 C 43 44 41 40 38 36 C 49 30 60 38 60 54 Z"},
     Green},
    {{"Gauntlet",
      "fill R 17 9 7 20 3.5 ; fill R 25 6 7 22 3.5 ; fill R 33 7 7 21 3.5 ; fill R 41 10 7 19 3.5 ; "
      "fill R 17 25 31 16 4 ; fill M 16 44 L 48 44 L 53 57 L 11 57 Z"},
     Common},
    {{"Ranked",
      "fill M 17 8 L 47 8 C 47 30 42 37 35 39 L 35 47 L 45 50 L 45 56 L 19 56 L 19 50 L 29 47 L 29 39 C 22 37 "
      "17 30 17 8 Z ; line 5 M 16 14 L 8 14 C 8 24 13 29 21 30 M 48 14 L 56 14 C 56 24 51 29 43 30"},
     Legendary},
    {{"Solo", "fill O 32 20 12.5 ; fill M 8 56 C 8 30 56 30 56 56 Z"}, Blue},
    {{"Story", Book}, Brown},
    {{"Versus", "fill M 7 12 L 29 32 L 7 52 Z ; fill M 57 12 L 35 32 L 57 52 Z"}, Red},
    {{"EventBattle", Star}, Epic},
};

// 1 is the highest.
constexpr Emblem ArenaRanks[] = {
    {{"1", "line 7 M 32 13 L 32 51"}, Legendary},
    {{"2", "line 7 M 24 13 L 24 51 M 40 13 L 40 51"}, Legendary},
    {{"3", "line 7 M 18 13 L 18 51 M 32 13 L 32 51 M 46 13 L 46 51"}, Legendary},
    {{"4", "line 7 M 13 13 L 13 51 M 25 13 L 38 49 L 51 13"}, Common},
    {{"5", "line 7 M 17 13 L 32 49 L 47 13"}, Common},
    {{"6", "line 7 M 13 13 L 26 49 L 39 13 M 51 13 L 51 51"}, Common},
    {{"7", "line 6 M 6 13 L 18 49 L 30 13 M 41 13 L 41 51 M 54 13 L 54 51"}, Brown},
    {{"8", "line 5 M 4 13 L 14 49 L 24 13 M 34 13 L 34 51 M 45 13 L 45 51 M 56 13 L 56 51"}, Brown},
    {{"9", "line 7 M 13 13 L 13 51 M 25 13 L 51 51 M 51 13 L 25 51"}, Brown},
};

constexpr Emblem Sets[] = {
    {{"core", Lantern}, Red},
    {{"avatars", Crown}, Violet},
    {{"created", Star}, Brown},
};

// Large signs, on velvet.
constexpr Emblem Rewards[] = {
    {{"GoldBag",
      "fill M 23 10 L 41 10 L 36 20 L 28 20 Z ; fill M 27 23 L 37 23 C 55 34 57 56 32 56 C 7 56 9 34 27 23 Z ; "
      "cut O 32 40 8 ; fill O 32 40 4"},
     Amber},
    {{"GemBag", Gem}, Blue},
    {{"Tickets",
      "fill R 6 17 52 30 3 ; cut O 6 32 6 ; cut O 58 32 6 ; cut R 17 21 2 22 0 ; cut R 45 21 2 22 0 ; "
      "cut M 32 23 L 40 32 L 32 41 L 24 32 Z"},
     Green},
    {{"CoreCardPack", Pack}, Red},
    {{"VardenCardPack", Pack}, Green},
    {{"TolmereCardPack", Pack}, Blue},
    {{"SorvaneCardPack", Pack}, Brown},
    {{"KarsithCardPack", Pack}, Violet},
    {{"UmbrathCardPack", Pack}, 0x2A2A38},
    {{"SingleCardCommon", Card}, 0x55585E},
    {{"SingleCardRare", Card}, Blue},
    {{"SingleCardEpic", Card}, Violet},
    {{"SingleCardLegendary", Card}, 0x8A5A12},
    {{"CardBack2", CardBack}, Blue},
    {{"TitleCommon", Crown}, 0x55585E},
    {{"TitleRare", Crown}, Blue},
    {{"TitleEpic", Crown}, Violet},
    {{"StoryZVQ", Book}, Red},
    {{"StoryBrennach", Book}, Green},
    {{"StoryQuellin", Book}, Blue},
    {{"Puzzle", "fill R 10 20 36 36 2 ; fill O 28 17 7.5 ; fill O 49 38 7.5 ; cut O 12 38 7 ; cut O 28 54 7"}, Green},
    {{"Mystery", "line 8 M 20 23 C 20 6 45 6 45 22 C 45 33 32 31 32 42 ; fill O 32 54 5"}, Violet},
    {{"MysteryCard", "line 5 R 13 5 38 54 5 ; line 6 M 24 25 C 24 13 41 13 41 25 C 41 33 32 32 32 39 ; fill O 32 48 4"},
     Violet},
};

// The card backs that quests pay.
constexpr Emblem InventoryIcons[] = {
    {{"cardback-karsith-sm", CardBack}, Violet},
    {{"cardback-umbrath-sm", CardBack}, 0x2A2A38},
};

// For pictures that have no sign. The name becomes part of the file's name.
struct Tint {
    const char* Name;
    uint32_t Colour;
};
constexpr Tint TitleBanners[] = {{"Common", 0x55585E}, {"Rare", Blue}, {"Epic", Violet}, {"Legendary", 0x8A5A12}};
constexpr Tint Attributes[] = {{"strength", 0xC43A22}, {"intelligence", 0x2A7DB8}, {"willpower", 0xD99A1E},
                               {"agility", 0x3F9450},  {"endurance", 0x8450A8},    {"neutral", 0x8B6B43}};

Picture PaintBanner(const Tint& tint) {
    constexpr float Width = 256, Height = 48;
    Relief relief(Width, Height);
    // The outer plaque spans 3 to 43 in height and the inner one 6 to 40, so the rim is 3 wide all
    // round. Five units stay free below and three above, which leaves more room on the lower side
    // for the shadow.
    auto outer = Plaque(3, 3, Width - 6, Height - 8, 8), inner = Plaque(6, 6, Width - 12, Height - 14, 8);
    relief.Blur(outer, Shadow, 2, 2);
    relief.Lay(inner, Velvet(Hex(tint.Colour)));
    relief.Shade(inner, Hex(0, 0.6f), 8, 3);
    // The rim comes last, over the edge of the velvet and its shading.
    relief.Lay(Between(outer, inner), Brass(), {1.6f, 1.8f});
    return relief.Finish();
}

// Fades out to the right.
Picture PaintGradient(const Tint& tint) {
    Picture picture(128, 8);
    Colour colour = Hex(tint.Colour);
    for (int y = 0; y < picture.Height; y++) {
        for (int x = 0; x < picture.Width; x++) {
            // Dividing by 127, the index of the last column, takes alpha all the way down: 255 at
            // x = 0, 126 at x = 64 and 0 at x = 127. The width of 128 and this number must change
            // together.
            float channels[] = {colour.r, colour.g, colour.b, 1 - static_cast<float>(x) / 127};
            for (int c = 0; c < 4; c++)
                picture.At(x, y)[c] = static_cast<uint8_t>(std::lround(255 * channels[c]));
        }
    }
    // The loops wrote the colour at full strength, so alpha is multiplied in here, once, after all
    // four channels are set.
    picture.Premultiply();
    return picture;
}

}  // namespace

std::vector<PaintedFile> PaintMenuPictures() {
    std::vector<PaintedFile> files;
    // The picture is taken by value and moved on, which spares a copy of its pixels. Rare in
    // Rarities ends up as pictures/Common000/Rarities/Rare.png.
    auto add = [&](const char* folder, std::string name, Picture picture) {
        files.push_back({std::string("pictures/Common000/") + folder + "/" + name + ".png", std::move(picture)});
    };
    for (const Emblem& rarity : Rarities)
        add("Rarities", rarity.Sign.Name, PaintMedal(rarity));
    for (const Emblem& match : Matches)
        add("Matches", match.Sign.Name, PaintMedal(match));
    for (const Emblem& set : Sets)
        add("Sets", set.Sign.Name, PaintMedal(set));
    // Ranks are Roman numerals made of plain lines. The longest ones are drawn thinner to fit into
    // 64 units: width 6 for rank 7 and 5 for rank 8, where the others have 7.
    for (const Emblem& rank : ArenaRanks) {
        add("ArenaRanks", rank.Sign.Name, PaintMedal(rank));
        // The same numeral again for larger places. What was the colour of the medal's enamel is
        // now that of the velvet.
        add("ArenaRanks", std::string(rank.Sign.Name) + "_large", PaintIconOnVelvet(rank.Sign, rank.Enamel).Halved());
    }
    for (const Emblem& reward : Rewards)
        add("Rewards", reward.Sign.Name, PaintIconOnVelvet(reward.Sign, reward.Enamel).Halved());
    // These go to a different folder tree from the one that add builds, so the path is put
    // together here.
    for (const Emblem& icon : InventoryIcons)
        files.push_back({std::string("pictures/AppBase/UI/Sprites/Core/InventoryIcons/") + icon.Sign.Name + ".png",
                         PaintMedal(icon)});
    for (const Tint& banner : TitleBanners)
        add("TitleBanners", banner.Name, PaintBanner(banner));
    // The suffix belongs to the name, as in strength_gradient.png.
    for (const Tint& attribute : Attributes)
        add("Attributes", std::string(attribute.Name) + "_gradient", PaintGradient(attribute));
    return files;
}
