#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "base/Enum.h"

// What the backend grants or sells. Below 5 stand kinds, of which the entry tells more; all others are the hash of
// their own name in lower case. The first three names are those of sales, the old ones those of rewards.
ENUM(ContentEntryType, int32_t, EventTicket, SoulGem, Gold, Card, GenericInventory, EventTicket_OldMethod = 0,
     SoulGem_OldMethod = 1, Gold_OldMethod = 2, event_tickets = -932913302, gems = 2139828615, gold = 370048465,
     CardPack_Core = -780195762, cardpack_legendary_core = -833271125, cardpack_premium_legendary_core = -1725187377,
     Deck_preset_kettle_charge = 894015269, Deck_preset_bottled_weather = 701494754,
     Deck_preset_lamplight_parade = 1538671131, Deck_preset_night_market = -272046506,
     Deck_preset_patient_bones = 1631745559, Deck_preset_tin_and_brass = -1496747593, Deck_preset_the_hush = -261240085,
     Deck_preset_harvest_home = 95192464, CardPack_Varden = -272770149, cardpack_legendary_varden = -890451053,
     cardpack_premium_legendary_varden = 406638331, CardPack_Tolmere = 397574730,
     cardpack_legendary_tolmere = 1994825702, cardpack_premium_legendary_tolmere = -337484733,
     CardPack_Sorvane = -1988168569, cardpack_legendary_sorvane = 2022203240,
     cardpack_premium_legendary_sorvane = -1920113265, CardPack_Karsith = 86519079,
     cardpack_legendary_karsith = -840905833, cardpack_premium_legendary_karsith = -747774241,
     CardPack_Umbrath = -1386674811, cardpack_legendary_umbrath = -1681519670,
     cardpack_premium_legendary_umbrath = -218418683, Collection_hearth = -1579053245,
     Collection_hearth_premium = -1896388699, Collection_marsh = -296842020, Collection_workshop = -890906030,
     Puzzle_kitchen_act_1 = 1677310992, Puzzle_market_act_2 = -6781630, Story_corvell_act_1 = 1059918340,
     Story_corvell_act_2 = -1174762483, Story_corvell_act_3 = -683887894, Story_brennach_act_1 = -1127548455,
     Story_brennach_act_2 = 226622629, Story_brennach_act_3 = 932954673, Story_ostrevane_act_1 = -2041298401,
     Story_ostrevane_act_2 = 1146312364, Story_ostrevane_act_3 = -1400499456);
ENUM(ContentEntryModifier, int32_t, Regular, Premium, Legendary);

ENUM(IChannelCatalogItemState, int32_t, Hidden, Locked, Owned, Normal);

enum class PackTier : uint8_t { Regular, Legendary, Premium };
inline constexpr PackTier PackTiers[] = {PackTier::Regular, PackTier::Legendary, PackTier::Premium};

// What belongs to a card set outside its cards.
struct CardSetGoods {
    // Sets whose cards come from the acts of a story, and not from packs.
    struct StoryGoods {
        // As its `Campaign` has it.
        const char* Campaign = "";
        // Part of the keys of its acts, and of its own text keys.
        const char* Word = "";
        const char* ShortTitleKey = "";
    };

    // As its `CardSet` has it.
    std::string_view Name;
    // Part of the set's text keys.
    int Number;
    // Tag and tab of its goods in the shop. All names of its packs contain it.
    const char* Filter;
    StoryGoods Story = {};
    // Where the templates of the packs lie. Empty for a set without packs.
    const char* PackFolder = "";

    bool HasPacks() const { return *PackFolder != 0; }
    // Both are text keys.
    std::string NameKey() const;
    std::string PackNameKey(PackTier tier = PackTier::Regular) const;
    // By which the backend delivers it: "cardpack_legendary_core".
    std::string PackKey(PackTier tier = PackTier::Regular) const;
    // The name of the template: "CoreLegendaryPack".
    std::string PackName(PackTier tier = PackTier::Regular) const;
    // By its path, without an ending.
    std::string PackPicture(PackTier tier = PackTier::Regular) const;
    // By which the backend shows its packs or its story among rewards: "CoreCardPack", "StoryQuellin".
    std::string RewardIcon() const;

    // In the order in which players see them.
    static std::span<const CardSetGoods> All();
    // The story that an act belongs to. None for other keys.
    static const CardSetGoods* FindStory(std::string_view actKey);
};
