/*
 * Pins the numbers of the card enumerations and checks the helpers that sort subtypes into groups
 * and turn them into sprite tags or localization keys. The helpers are plain functions of the
 * subtype and need no loaded content.
 */
#include "config/cards/CardSubtype.h"

#include <gtest/gtest.h>

#include <array>

#include "config/cards/AttributeType.h"
#include "config/cards/Keywords.h"
#include "config/effects/EffectTriggerType.h"
#include "config/effects/TriggerSortOrder.h"
#include "config/match/CardLaneType.h"

// Content and matches store these numbers.
TEST(CardEnumerations, KeepTheirNumbers) {
    // An enumerator without a value of its own counts on from the one before it, so an entry
    // inserted ahead of a checked one would shift it and fail here.
    EXPECT_EQ(static_cast<int>(AttributeType::Mobilize), 97);
    EXPECT_EQ(static_cast<int>(AttributeType::UmbrathGateLevel), 108);
    EXPECT_EQ(static_cast<int>(AttributeType::DamageAvatarOfAttackedCreature), 113);
    EXPECT_EQ(static_cast<int>(RareAttributeType::CustomFabricantChoice), 87);
    EXPECT_EQ(static_cast<int>(RareAttributeType::CountOf), 135);
    EXPECT_EQ(static_cast<int>(CardSubtype::Wraith), 83);
    EXPECT_EQ(static_cast<int>(CardSubtype::UmbrathGate), 142);
    EXPECT_EQ(static_cast<int>(CardSubtype::CountOf), 145);
    EXPECT_EQ(static_cast<int>(CardLaneType::Count), 55);
    EXPECT_EQ(static_cast<int>(UIGameMechanicTypes::Invalid), 47);
    EXPECT_EQ(static_cast<int>(EffectTriggerType::AbilityEffect), 74);
    EXPECT_EQ(static_cast<int>(TriggerSortOrder::StateChanges_CardAttributes_IncreaseAttack), 433'100'000);
    EXPECT_EQ(ToString(TriggerSortOrder(362'500'000)), "NonDestroyMove_Play_FromMyHand_Other");
}

TEST(SubtypeUtils, KnowsRangesByTheirEnds) {
    EXPECT_TRUE(SubtypeUtils::IsColorSubtype(CardSubtype::Neutral));
    // Abomination lies just outside the colours and inside the creatures, while All_Creature_Types
    // is outside both creature checks.
    EXPECT_FALSE(SubtypeUtils::IsColorSubtype(CardSubtype::Abomination));
    EXPECT_TRUE(SubtypeUtils::IsCreatureSubtype(CardSubtype::Abomination));
    EXPECT_FALSE(SubtypeUtils::IsCreatureSubtype(CardSubtype::All_Creature_Types));
    EXPECT_FALSE(SubtypeUtils::IsCreatureCategorySubtype(CardSubtype::All_Creature_Types));
    EXPECT_TRUE(SubtypeUtils::IsCreatureCategorySubtype(CardSubtype::Undead));
}

TEST(SubtypeUtils, JoinsTagsWithEmptyOnesBetween) {
    std::array subtypes{CardSubtype::Strength, CardSubtype::Creature, CardSubtype::Agility};
    // Creature has no icon but still takes its place in the join as an empty string, hence two
    // spaces between the tags and not one.
    EXPECT_EQ(SubtypeUtils::GetSubtypeTextTags(subtypes), "<sprite name=iconStrength>  <sprite name=iconAgility>");
}

TEST(SubtypeUtils, NamesTheTextOfASubtype) {
    // The key does not simply repeat the subtype's name: Spell sits under CardTypes, Support reads
    // Asset, and Wood_Elf loses its underscore. A number without a name, such as 200, is written
    // in digits.
    struct {
        CardSubtype Subtype;
        const char* Key;
    } cases[] = {
        {CardSubtype::Item, "enum.brisel.enums.Subtypes.Item"},
        {CardSubtype::Spell, "enum.brisel.enums.CardTypes.Spell"},
        {CardSubtype::Support, "enum.brisel.enums.Subtypes.Asset"},
        {CardSubtype::All_Creature_Types, "enum.brisel.enums.Subtypes.OmniType"},
        {CardSubtype::Wood_Elf, "enum.brisel.enums.Subtypes.WoodElf"},
        {static_cast<CardSubtype>(200), "enum.brisel.enums.Subtypes.200"},
    };
    for (auto& [subtype, key] : cases)
        EXPECT_EQ(SubtypeUtils::GetSubtypeLocalizationKey(subtype), key);
}
