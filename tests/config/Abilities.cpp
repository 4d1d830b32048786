/*
 * Checks when an activated ability counts as valid and in which order it hands out the effects of
 * its groups.
 */
#include "config/effects/Abilities.h"

#include <gtest/gtest.h>

static AbilityGroup GroupOf(std::vector<Ptr<Effect>> effects) {
    AbilityGroup group;
    group.EffectGroup.Effects = std::move(effects);
    return group;
}

TEST(ActivatedAbility, FirstGroupMakesItValid) {
    ActivatedAbility ability;
    EXPECT_FALSE(ability.IsValidAbility());
    // The effect in the second group does not help while the first is empty; a custom UI type on
    // the first does.
    ability.AbilityGroups = {GroupOf({}), GroupOf({Make<Effect>()})};
    EXPECT_FALSE(ability.IsValidAbility());
    ability.AbilityGroups[0].CustomUiType = CustomCardUiType::DrawOne;
    EXPECT_TRUE(ability.IsValidAbility());
}

TEST(ActivatedAbility, GathersTheEffectsOfAllGroupsInOrder) {
    auto a = Make<Effect>(), b = Make<Effect>(), c = Make<Effect>();
    ActivatedAbility ability;
    ability.AbilityGroups = {GroupOf({a, b}), GroupOf({c})};
    EXPECT_EQ(ability.GatherAllEffects(), (std::vector{a, b, c}));
}
