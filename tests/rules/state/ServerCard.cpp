#include "rules/state/ServerCard.h"

#include <gtest/gtest.h>

#include "tests/support/rules/TestMatch.h"

using enum EnchantmentAttributeModificationType;

// Puts enchantments on a card as if they came from nowhere.
static void Enchant(ServerCard& card, std::vector<EnchantmentAttributeModification> modifications) {
    auto enchantment = Make<Enchantment>();
    enchantment->AttributeModifications = std::move(modifications);
    card.AddEnchantmentWithSorting(Make<EnchantmentInstance>(enchantment, 1, 0, &card));
    card.RecalculateEnchantments();
}

TEST(ServerCard, NumbersFollowEnchantments) {
    TestMatch match;
    ServerCard& bear = match.Put("Bear");
    Enchant(bear, {{Add, AttributeType::Attack, 2}, {Add, AttributeType::MaxHealth, 2}});
    EXPECT_EQ(match.Board(), "Bear 6/7 | -");

    bear.CurrentHealth = 4;
    bear.Enchantments.clear();
    bear.RecalculateEnchantments();
    EXPECT_EQ(match.Board(), "Bear 4/4 | -");
}
