/*
 * Checks how cards lose health, die, attack and leave the board. Damage and healing go through
 * ModifyCurrentHealth, which returns the change it really made, while Kill skips the numbers and
 * returns whether the card was killed by this very call. Both mark a card as dying, and no later
 * gain in health takes that mark away. ShouldBeDiscarded only answers whether a card has to go;
 * moving it is left to others. The tables build a new match per row, so no row sees the wounds or
 * history of another.
 */
#include <gtest/gtest.h>

#include "rules/effects/cards/DamageActions.h"
#include "rules/triggers/ServerEffectUtilities.h"
#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

using enum EnchantmentAttributeModificationType;
using enum AttributeType;

TEST(CardCombat, HealthStaysWithinItsLimits) {
    // Change is what is asked for and Expected what is applied. A bear has at most 5 health, so 5
    // points of healing at 4 health give only 1.
    struct {
        const char* Card;
        int32_t Health;
        int32_t Change;
        int32_t Expected;
        const char* History;
    } cases[] = {
        {"Wolf", 2, -3, -2, "LOG_CARD_DEATH:Wolf"},
        // Only heroes fall below 0.
        {"Hero", 2, -3, -3, ""},
        {"Bear", 4, 5, 1, ""},
        {"Bear", 5, 1, 0, ""},
        {"Bear", 5, -2, -2, ""},
        // The dead stay dead.
        {"Bear", 0, 3, 0, ""},
    };
    for (const auto& [name, health, change, expected, history] : cases) {
        TestMatch match;
        ServerCard& card = match.Put(name);
        // Set directly, so that this step logs no death and the history holds only what the call
        // below did.
        card.CurrentHealth = health;
        EXPECT_EQ(card.ModifyCurrentHealth(change, nullptr, match.State()), expected) << name;
        EXPECT_EQ(card.CurrentHealth, health + expected) << name;
        EXPECT_EQ(match.History(), history) << name;
    }
}

TEST(CardCombat, NoGainBringsTheDyingBack) {
    TestMatch match;
    ServerCard& bear = match.Put("Bear");
    bear.ModifyCurrentHealth(-5, nullptr, match.State());
    // Counted as plain numbers, 0 + 2 would leave the bear with 2 health. It must stay dying all
    // the same.
    match.Enchant(bear, {{Add, MaxHealth, 2}});
    EXPECT_TRUE(bear.IsDying());

    ServerCard& wolf = match.Put("Wolf");
    // A lowered maximum kills like damage does: 2 - 2 = 0, and giving the 2 back changes nothing.
    match.Enchant(wolf, {{Add, MaxHealth, -2}});
    match.Enchant(wolf, {{Add, MaxHealth, 2}});
    EXPECT_TRUE(wolf.IsDying());

    // With 0 attack and 3 health, the swap leaves the egg with no health, which is a third way to
    // die.
    match.Define({"Egg", "Creature", 1, 0, 3});
    ServerCard& egg = match.Put("Egg");
    match.Run(&bear, {&egg}, "SwapCombatStats");
    match.Enchant(egg, {{Add, MaxHealth, 2}});
    EXPECT_TRUE(egg.IsDying());
}

TEST(CardCombat, AFirstGainGivesLife) {
    TestMatch match;
    // Printed with no health, the ooze has not lost any, so it is not dying and the first gain
    // brings it to 3. A card that fell to 0 is treated differently, as the test above shows.
    match.Define({"Ooze", "Creature", 1, 0, 0});
    match.Enchant(match.Put("Ooze"), {{Add, MaxHealth, 3}});
    EXPECT_EQ(match.Board(), "Ooze 0/3 | -");

    ServerCard& support = match.Put("Banner");
    // A support that turns into a creature starts with the full health of its new card.
    support.ChangeCard(match.IdOf("Bear"));
    EXPECT_EQ(support.CurrentHealth, 5);
}

TEST(CardCombat, WoundsShowUntilTheyHeal) {
    TestMatch match;
    ServerCard& bear = match.Put("Bear");
    // A bear goes from 5 to 3, then 4, then 5. The first point of healing is not enough; the mark
    // goes only at full health.
    for (auto [change, wounded] : {std::pair(-2, 1), {1, 1}, {1, 0}}) {
        bear.ModifyCurrentHealth(change, nullptr, match.State());
        EXPECT_EQ(bear.QueryAttribute(Wounded).Value, wounded);
    }
}

TEST(CardCombat, KillingTakesAMortal) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    ServerCard& bear = match.Put("Bear", match.Opponent);
    match.Enchant(bear, {{Set, Indestructible, 1}});
    EXPECT_FALSE(bear.Kill(match.State(), &wolf));
    EXPECT_FALSE(bear.IsDying());
    EXPECT_TRUE(wolf.Kill(match.State(), &bear));
    // A second kill fails and must not overwrite the first killer, nor log another death.
    EXPECT_FALSE(wolf.Kill(match.State(), nullptr));
    EXPECT_EQ(wolf.KilledByCard, &bear);
    EXPECT_TRUE(wolf.ShouldBeDiscarded(match.Cards));
    EXPECT_EQ(match.History(), "LOG_CARD_DEATH:Wolf");
}

TEST(CardCombat, CardsMayAttackWhenTheyAreReady) {
    struct {
        const char* Why;
        bool MayAttack;
        const char* Card;
        int32_t Turns;
        std::vector<EnchantmentAttributeModification> Enchantment;
    } cases[] = {
        {"has slept", true, "Wolf", 1, {}},
        {"came this turn", false, "Wolf", 0, {}},
        {"charges", true, "Lancer", 0, {}},
        {"is shackled", false, "Wolf", 1, {{Set, Freeze, 1}}},
        {"cannot", false, "Wolf", 1, {{Set, CannotAttack, 1}}},
        {"is too weak", false, "Wolf", 1, {{Set, Attack, 0}}},
        {"is a support", false, "Banner", 1, {{Set, Attack, 1}, {Set, NumAttacksPerTurn, 1}}},
    };
    for (const auto& [why, mayAttack, name, turns, enchantment] : cases) {
        TestMatch match;
        ServerCard& card = match.Put(name);
        card.NumTurns = turns;
        match.Enchant(card, enchantment);
        EXPECT_EQ(card.CanCardAttack(), mayAttack) << why;
        // The argument lifts only the wait of a card that came this turn. A shackled, weak or
        // forbidden card still may not attack.
        EXPECT_EQ(card.CanCardAttack(true), mayAttack || turns == 0) << why;
        // One action uses up the single attack of the turn, so even the cards that were ready are
        // done.
        card.IncrementActionCount();
        EXPECT_FALSE(card.CanCardAttack()) << why;
    }
}

// Whom a card may attack, aim its text at, and hurt.
TEST(CardCombat, ImmunitiesProtect) {
    using Changes = std::vector<EnchantmentAttributeModification>;
    // The three digits are independent answers. An immune bear reads 100: it may be attacked, but
    // not aimed at or hurt.
    struct {
        const char* Why;
        const char* Target;
        Changes OnTarget;
        const char* Attacker;
        Changes OnAttacker;
        // Attack, aim, damage
        std::string Allowed;
    } cases[] = {
        {"nothing protects", "Bear", {}, "Wolf", {}, "111"},
        {"cover", "Bear", {{Set, Cover, 1}}, "Wolf", {}, "011"},
        {"cover of a guard", "Sentry", {{Set, Cover, 1}}, "Wolf", {}, "111"},
        {"untouchable", "Bear", {{Set, Untouchable, 1}}, "Wolf", {}, "011"},
        {"immune", "Bear", {{Set, Immune, 1}}, "Wolf", {}, "100"},
        {"no target for actions", "Bear", {{Set, ImmuneToEnemyActionTargeting, 1}}, "Spark", {}, "101"},
        {"no damage from actions", "Bear", {{Set, ImmuneToActionDamage, 1}}, "Spark", {}, "100"},
        {"no damage from supports", "Bear", {{Set, ImmuneToSupportDamage, 1}}, "Banner", {}, "100"},
        {"safe from dragons", "Bear", {{Set, ImmuneToEnemyDragons, 1}}, "Wyrm", {}, "000"},
        // An enchantment that lowers the health counts as a wound.
        {"safe from the wounded", "Bear", {{Set, ImmuneToWounded, 1}}, "Troll", {{Add, MaxHealth, -1}}, "000"},
        {"creatures only", "Rival", {}, "Wolf", {{Set, CanOnlyAttackCreatures, 1}}, "011"},
    };
    auto damage = Make<Effect>();
    // Aiming depends on what the text would do, so the check is given an effect that deals damage.
    damage->CardActions.push_back({.Action = Make<CardActions::Damage>()});
    const std::vector<Ptr<Effect>> effects = {damage};
    constexpr bool IsDamageOnlySpell = false;
    for (const auto& [why, targetName, onTarget, attackerName, onAttacker, allowed] : cases) {
        TestMatch match;
        // Defined here because the row about dragons needs a card of that subtype.
        match.Define({"Wyrm", "Creature", 5, 5, 5, "", R"({"Subtypes": ["Dragon"]})"});
        ServerCard& target = match.Put(targetName, match.Opponent);
        ServerCard& attacker = match.Put(attackerName);
        match.Enchant(target, onTarget);
        match.Enchant(attacker, onAttacker);
        // Must be read after the enchantments, because the troll becomes wounded only by the one
        // that lowers its health.
        bool isWounded = attacker.QueryAttribute(Wounded).Value > 0;
        std::string found;
        // The order has to match the digits of Allowed. Braces evaluate from left to right.
        for (bool isAllowed : {target.CanBeExplicitlyTargetedByOpponentAttack(&attacker),
                               target.CanBeExplicitlyTargetedByCard(attacker, &effects, IsDamageOnlySpell),
                               target.CanTakeDamageFromCard(&attacker, isWounded)})
            found += isAllowed ? "1" : "0";
        EXPECT_EQ(found, allowed) << why;
    }
}

TEST(CardCombat, WornOutCardsGo) {
    TestMatch match;
    ServerCard& shrine = match.Put("Shrine");
    // Worn out means that the uses reach the limit: 1 of 2 keeps the shrine, 2 of 2 does not.
    match.Enchant(shrine, {{Set, TotalUsesAllowed, 2}});
    shrine.IncrementAbilityUseCount();
    EXPECT_FALSE(shrine.ShouldBeDiscarded(match.Cards));
    shrine.IncrementAbilityUseCount();
    EXPECT_TRUE(shrine.ShouldBeDiscarded(match.Cards));
}

TEST(CardCombat, ItemsGoWithTheirBearer) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    ServerCard& sword = match.Put("Sword");
    // An item without a bearer has no reason to stay, so it must be given one before the board is
    // tidied.
    EXPECT_TRUE(sword.ShouldBeDiscarded(match.Cards));
    sword.SetItemTarget(wolf, match.Cards);
    EXPECT_FALSE(sword.ShouldBeDiscarded(match.Cards));
    // The sword itself is not touched here. It has to notice that its bearer has left the board.
    match.Move(wolf, GameZoneType::Hand);
    EXPECT_TRUE(sword.ShouldBeDiscarded(match.Cards));
}
