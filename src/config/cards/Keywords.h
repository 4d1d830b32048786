#pragma once

#include <array>

#include "config/cards/AttributeType.h"

// What a card shows of its attributes: an icon, a status on the board, and a word with its explanation. The numbers are
// stored in content and sent in matches, so a new member goes to the end, or before `CountOf`.

ENUM(UIGameMechanicTypes, int32_t, Generic, LastGasp, Pilfer, Slay, TreasureHunt, Reanimated, Veteran, Expertise,
     BeastForm, Summon, Assemble, Battle, Activate, Exalt, Plot, Prophecy, Unsummon, Wounded, Silence, Keywords,
     KeywordsItems, Betray, Breakthrough, Charge, Drain, Guard, Rally, Regenerate, Lethal, Ward, Cover, Shackle, Shout,
     Banish, Legend, Animal, Undead, Unique, Indestructible, Change, Double, Mobilize, Empower, Consume, WaxWane,
     Invade, Additional, Invalid);

ENUM(CardVisualStatusType, int32_t, Lethal, Cover, Deprecated, Guard, Charge, Immortal, ImmuneToLethal, ImmuneToFreeze,
     ImmuneToSilence, ImmuneToCover, Breakthrough, Ward, Regenerate, Wounded, Drain, Shackle, Silence, CannotBeAttacked,
     Attacking, HealthBuff, HealthDebuff, PowerBuff, PowerDebuff, MarkedExecution, GearGatherer, Prophecy, Shackle_Ice,
     Shackle_Web, Shackle_Arrest, Shackle_Bone, Immune, BloodMagic, Link, Aura, Exalt, Music, CostBuff, CostDebuff,
     RogueSummonerBuff, ManaRestrictionValue, PreventOpponentManaPlay, BurrowerEgg, Dromel, ForkOfChills,
     BurrowerEggGold, Expertise, Empower, Crowned, WaxWaneOverride, BlindPriest, ImmortalClockworkCore, UnicornCharge,
     UmbrathGateLevelRare, UmbrathGateLevelEpic, UmbrathGateLevelLegendary, CountOf);

enum class KeywordKind : uint8_t {
    // Chance may give it, and effects copy and count it.
    Standard,
    // Effects may give it by name.
    Extended,
    // No keyword for the rules.
    State,
};

// What a keyword adds to a creature in the eyes of the computer player.
struct KeywordWorth {
    float Own = 0;
    float OfEachPower = 0;
    float OfEachHealth = 0;
};

// How cards name a keyword, and what explains it.
struct KeywordWords {
    // Its place in a line of keywords, from 1 on. One with 0 is not listed.
    size_t Place = 0;
    const char* TitleLocKey = "";
    const char* TextLocKey = "";
};

struct Keyword {
    AttributeType Attr;
    KeywordKind Kind;
    // `Invalid` and `CountOf` for none.
    UIGameMechanicTypes Icon;
    CardVisualStatusType Status;
    KeywordWorth Worth = {};
    KeywordWords Words = {};
    // The name is followed by the attribute's value.
    bool HasAmount = false;
};

// In the order in which chance draws from them and their icons stand on a card.
inline constexpr auto Keywords = [] {
    using Has = AttributeType;
    using Icon = UIGameMechanicTypes;
    using Status = CardVisualStatusType;
    using enum KeywordKind;
    constexpr Icon NoIcon = Icon::Invalid;
    constexpr Status NoStatus = Status::CountOf;
    // clang-format off
    return std::to_array<Keyword>({
        {Has::Ward,           Standard,  Icon::Ward,          Status::Ward,         {3, 0.3f},
            {13, "enum.brisel.enums.Keywords.Ward", "enum.brisel.enums.Keywords.Ward.Description"}},
        {Has::Taunt,          Standard,  Icon::Guard,         Status::Guard,        {0, 0, 0.25f},
            {11, "enum.brisel.enums.Keywords.Guard", "enum.brisel.enums.Keywords.Guard.Description"}},
        {Has::Breakthrough,   Standard,  Icon::Breakthrough,  Status::Breakthrough, {0, 0.25f},
            {4, "enum.brisel.enums.Keywords.Breakthrough", "enum.brisel.enums.Keywords.Breakthrough.Description"}},
        {Has::Regenerate,     Standard,  Icon::Regenerate,    Status::Regenerate,   {1},
            {10, "enum.brisel.enums.Keywords.Regenerate", "enum.brisel.enums.Keywords.Regenerate.Description"}},
        {Has::Charge,         Standard,  Icon::Charge,        Status::Charge,       {0, 0.25f},
            {5, "enum.brisel.enums.Keywords.Charge", "enum.brisel.enums.Keywords.Charge.Description"}},
        {Has::Deathtouch,     Standard,  Icon::Lethal,        Status::Lethal,       {2},
            {12, "gameterm.Lethal", "gameterm.Lethal.Description"}},
        {Has::Drain,          Standard,  Icon::Drain,         Status::Drain,        {0, 0.5f},
            {7, "enum.brisel.enums.Keywords.Drain", "enum.brisel.enums.Keywords.Drain.Description"}},
        {Has::Rally,          Standard,  Icon::Rally,         NoStatus,             {},
            {9, "gameterm.Rally", "gameterm.Rally.description"}, true},
        {Has::Cover,          State,     Icon::Cover,         NoStatus,            {},
            {6, "enum.brisel.enums.Statuses.Cover", "enum.brisel.enums.Statuses.Cover.Description"}},
        {Has::Freeze,         State,     Icon::Shackle,       NoStatus,            {},
            {8, "enum.brisel.enums.Statuses.Shackle", "enum.brisel.enums.Statuses.Shackle.Description"}},
        {Has::Exalted,        State,     Icon::Exalt,         Status::Exalt},
        {Has::Prophecy,       Extended,  Icon::Prophecy,      NoStatus,             {},
            {1, "enum.brisel.enums.Keywords.Prophecy", "enum.brisel.enums.Keywords.Prophecy.Description"}},
        {Has::Wounded,        State,     Icon::Wounded,       Status::Wounded},
        {Has::Betray,         Extended,  Icon::Betray,        NoStatus,             {},
            {2, "Betray.title", "Betray.description"}},
        {Has::Reanimated,     Extended,  NoIcon,              NoStatus,             {},
            {14, "gameterm.Reanimated", "gameterm.Reanimated.description"}},
        {Has::Mobilize,       Extended,  NoIcon,              NoStatus,             {},
            {3, "Mobilize.title", "Mobilize.description"}},
        {Has::Indestructible, Extended,  NoIcon,              NoStatus,             {},
            {15, "gameterm.Indestructible", "gameterm.Indestructible.Description"}},
    });
    // clang-format on
}();
