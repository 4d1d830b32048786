/*
 * Checks how a card on the server works out its numbers, subtypes, sort order and links after
 * something has changed it. In the tests of enchantments a TestMatch puts a card in a zone, an
 * enchantment is added, and the result is read from the card or from the text of the board.
 * Enchantments added or removed by hand need a call of RecalculateEnchantments before anything is
 * read, while match.Enchant is followed by the reading at once. The expected numbers start from
 * the cards of the test match: Bear has 4/5 and Wolf costs 2.
 */
#include "rules/state/ServerCard.h"

#include <gtest/gtest.h>

#include "tests/support/rules/TestMatch.h"

using enum EnchantmentAttributeModificationType;
using enum AttributeType;

TEST(ServerCard, NumbersFollowEnchantments) {
    // Each row gives its enchantments in the order in which they arrive. The bounds hold after
    // every step: 4 - 9 stops at 0 and + 2 makes 2, where one sum cut at the end would make 0. A
    // limit waits for the rest instead: 4 + 3 = 7 is cut to 5, although the limit came first.
    struct {
        const char* What;
        std::vector<std::vector<EnchantmentAttributeModification>> Enchantments;
        const char* Board;
    } cases[] = {
        {"buffs add up", {{{Add, Attack, 2}}, {{Add, Attack, 1}, {Add, MaxHealth, 1}}}, "Bear 7/6 | -"},
        {"nothing falls below 0", {{{Add, Attack, -9}}, {{Add, Attack, 2}}}, "Bear 2/5 | -"},
        {"or rises above 999", {{{Add, Attack, 1200}}}, "Bear 999/5 | -"},
        {"limits count last", {{{Min, Attack, 5}}, {{Add, Attack, 3}}}, "Bear 5/5 | -"},
        {"a factor starts from the value that it found",
         {{{Multiply, Attack, 2}}, {{Multiply, Attack, 2}}},
         "Bear 16/5 | -"},
        {"a new value", {{{Add, Attack, 3}}, {{Set, Attack, 1}}}, "Bear 1/5 | -"},
        {"health follows", {{{Add, MaxHealth, -2}}}, "Bear 4/3 | -"},
        {"up to a ceiling", {{{Set, MaxHealthCeiling, 6}}, {{Add, MaxHealth, 5}}}, "Bear 4/6 | -"},
    };
    for (auto& [what, enchantments, board] : cases) {
        // A fresh match for each row, so that one row's enchantments do not reach the next bear.
        TestMatch match;
        ServerCard& bear = match.Put("Bear");
        for (auto& enchantment : enchantments)
            match.Enchant(bear, enchantment);
        EXPECT_EQ(match.Board(), board) << what;
    }
}

// The buff lifts the maximum from 5 to 7 and the current health by the same 2, from 2 to 4. Since
// 4 is still below 7, the bear stays wounded.
TEST(ServerCard, WoundedCardsKeepTheHealthThatABuffBrought) {
    TestMatch match;
    ServerCard& bear = match.Put("Bear");
    bear.CurrentHealth = 2;
    match.Enchant(bear, {{Add, MaxHealth, 2}});
    EXPECT_EQ(match.Board(), "Bear 4/4 | -");
    EXPECT_EQ(bear.QueryAttribute(Wounded).Value, 1);

    // Without the buff the maximum is 5 again. The current 4 fits below it and stays, rather than
    // going back to 2.
    bear.Enchantments.clear();
    bear.RecalculateEnchantments();
    EXPECT_EQ(match.Board(), "Bear 4/4 | -");
}

// A shared one would fix the difference for every later card of the process.
TEST(ServerCard, DifferenceIsLockedForEachCard) {
    TestMatch match;
    // Both cards get this same enchantment, so the difference between their attack and 4 has to be
    // kept apart for each of them.
    auto toFour = EnchantmentUtilities::CreateEnchantment({ModifySet, Attack, 4});
    for (const char* name : {"Rat", "Mammoth"}) {
        ServerCard& card = match.Put(name);
        card.AddEnchantmentWithSorting(OneStack(toFour, card));
        card.RecalculateEnchantments();
    }
    EXPECT_EQ(match.Board(), "Rat 4/1, Mammoth 4/6 | -");
    ServerCard& rat = *match.Cards.GatherCardsInZone(match.Me.NetId, GameZoneName::CreatureBoard)[0];
    // If the rat started with attack b, its locked difference is 4 - b. The permanent enchantment
    // lifts the start to b + 2, which makes 6; a difference worked out anew would lead to 4 again.
    rat.PermanentEnchantments.push_back(OneStack(EnchantmentUtilities::CreateEnchantment({Add, Attack, 2}), rat));
    rat.RecalculateEnchantments();
    EXPECT_EQ(match.Board(), "Rat 6/1, Mammoth 4/6 | -");
}

TEST(ServerCard, OnlyPassingCostsCountAsDebuff) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf", GameZoneName::Hand);
    // A permanent enchantment moves the base cost itself, from 2 to 4. The wolf is then too dear
    // for 3 mana, yet nothing counts as a debuff.
    wolf.PermanentEnchantments = {OneStack(EnchantmentUtilities::CreateEnchantment({Add, ManaCost, 2}), wolf)};
    wolf.RecalculateEnchantments();
    EXPECT_FALSE(wolf.HasCostDebuff);
    EXPECT_EQ(*wolf.BaseOverrideAttributes.Find(ManaCost), 4);
    EXPECT_FALSE(wolf.CanAffordCard(3));

    wolf.PermanentEnchantments.clear();
    match.Enchant(wolf, {{Add, ManaCost, 2}});
    EXPECT_TRUE(wolf.HasCostDebuff);
}

TEST(ServerCard, OnlyLimitsChangeAnImmuneCost) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf", GameZoneName::Hand);
    wolf.SetRareAttribute(RareAttributeType::ImmuneToCostModifications, 1);
    match.Enchant(wolf, {{Add, ManaCost, 2}});
    EXPECT_EQ(wolf.QueryAttribute(ManaCost).Value, 2);
    // The + 2 still lies on the wolf and still has no effect, so the limit brings the cost from 2
    // to 1.
    match.Enchant(wolf, {{Min, ManaCost, 1}});
    EXPECT_EQ(wolf.QueryAttribute(ManaCost).Value, 1);
}

TEST(ServerCard, ImmuneCreaturesThawAtOnce) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    constexpr bool IsPermanent = true;
    wolf.Freeze(IsPermanent, match.State(), nullptr, FreezeType::Ice);
    EXPECT_EQ(wolf.QueryAttribute(IceFreeze).Value, 1);
    match.Enchant(wolf, {{Set, ImmuneToFreeze, 1}});
    EXPECT_EQ(wolf.QueryAttribute(Freeze).Value, 0);
    EXPECT_EQ(wolf.QueryAttribute(IceFreeze).Value, 0);
    // The immunity has to be the one enchantment left: a freeze must not wait in the list for the
    // immunity to end.
    EXPECT_EQ(wolf.Enchantments.size(), 1);
}

TEST(ServerCard, SubtypesComeFromTheCardItsKindAndItsEnchantments) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    EXPECT_TRUE(wolf.HasSubtype(CardSubtype::Creature) && wolf.HasSubtype(CardSubtype::Wolf));

    // The two lists work differently: a new colour takes the place of Strength, while an added
    // creature subtype joins the Wolf that was there.
    auto change = Make<Enchantment>();
    change->NewColorSubtypes = {CardSubtype::Agility};
    change->AddedCreatureSubtypes = {CardSubtype::Dragon};
    wolf.AddEnchantmentWithSorting(OneStack(change, wolf));
    wolf.RecalculateEnchantments();
    EXPECT_FALSE(wolf.HasSubtype(CardSubtype::Strength));
    EXPECT_EQ(wolf.GatherAttributeSubtypes(), (std::vector{CardSubtype::Agility}));
    EXPECT_EQ(wolf.GatherCreatureSubtypes(), (std::vector{CardSubtype::Dragon, CardSubtype::Wolf}));

    match.Define({"Shapeshifter", "Creature", 1, 1, 1, "", R"({"Subtypes": ["All_Creature_Types"]})"});
    ServerCard& shapeshifter = match.Put("Shapeshifter");
    EXPECT_TRUE(shapeshifter.HasSubtype(CardSubtype::Troll));
    shapeshifter.Silence(match.State(), nullptr);
    EXPECT_FALSE(shapeshifter.HasSubtype(CardSubtype::Troll));
}

TEST(ServerCard, SortsByColourCostNameAndArrival) {
    TestMatch match;
    CardList hand;
    for (const char* name : {"Rat", "Mammoth", "Troll", "Bear", "Lancer", "Wolf", "Wolf"})
        hand.push_back(&match.Put(name, GameZoneName::Hand));
    // This sort does not keep equal elements in order, so the comparison itself must tell the two
    // wolves apart by their arrival.
    std::ranges::sort(hand, [](auto* a, auto* b) { return a->DetermineSortOrder(*b) < 0; });
    std::string names;
    for (const ServerCard* card : hand)
        names += card->GetCardName() + " ";
    // Strength and endurance together count as endurance.
    EXPECT_EQ(names, "Wolf Wolf Lancer Bear Troll Mammoth Rat ");
    EXPECT_LT(hand[0]->OrderOfPlayIndex, hand[1]->OrderOfPlayIndex);
}

TEST(ServerCard, LosesALinkToItself) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    // The wolf is both ends of this link, so undoing it must leave no entry behind in the wolf's
    // own list.
    wolf.CreateLink(&wolf, LinkType::SharedDoubleCard);
    wolf.Silence(match.State(), nullptr);
    EXPECT_TRUE(wolf.LinkedCards.empty());
}
