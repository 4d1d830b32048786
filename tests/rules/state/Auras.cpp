/*
 * Checks which cards an aura reaches and what is left once its source or its reason is gone. A
 * test defines a card with one aura, puts cards on the board and calls Update, which recalculates
 * the auras and returns the own side of the board as text, the left lane before the bar and the
 * right one after it. Auras are changed through the reference that Define returns, and such a
 * change shows after the next Update. The selectors are plain functions, so that the tests do not
 * depend on the game's own conditions.
 */
#include <gtest/gtest.h>

#include "config/match/Lanes.h"
#include "rules/effects/NamedRequirements.h"
#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

using enum EnchantmentAttributeModificationType;
using enum AttributeType;

namespace {

// Selects by a rule that a test writes itself.
struct TestSelector final : ICardConditionalExpression {
    // Has to be set before the first recalculation, because calling an empty std::function throws.
    std::function<bool(const ServerCard& card, const CardConditionalArguments& arguments)> Selects;

    bool Evaluate(ServerCard* card, const CardConditionalArguments& arguments, const PlayerConditionalArguments&,
                  const TriggerConditionalArguments&) const override {
        return Selects(*card, arguments);
    }
};

class Auras : public testing::Test {
protected:
    // For the other creatures of its owner.
    static AuraEnchantment ForFriends(std::vector<EnchantmentAttributeModification> changes) {
        auto selector = Make<TestSelector>();
        // Works without a SelfCard too: then no card is left out and the owner does not matter.
        // The lane of a card is not checked here.
        selector->Selects = [](const ServerCard& card, const CardConditionalArguments& arguments) {
            return card.CurrentGameZoneName == GameZoneName::CreatureBoard && &card != arguments.SelfCard &&
                   (!arguments.SelfCard || card.OwnerNetId == arguments.SelfCard->OwnerNetId);
        };
        AuraEnchantment enchantment;
        enchantment.Selectors = {selector};
        enchantment.Enchantment->AttributeModifications = std::move(changes);
        return enchantment;
    }
    // Registers a 1/1 creature that costs 1. The reference points into the card's definition, so
    // it affects cards that were put down earlier as well.
    Aura& Define(const char* name, std::vector<EnchantmentAttributeModification> changes) {
        Card& card = Match.Define({name, "Creature", 1, 1, 1});
        card.Auras = {Make<Aura>()};
        card.Auras[0]->EnchantmentsToApply = {ForFriends(std::move(changes))};
        return *card.Auras[0];
    }
    std::string Update() {
        EnchantmentUtilities::RecalculateAuras(Match.State(), &Match.Me);
        return Match.Board();
    }

    TestMatch Match;
};

TEST_F(Auras, LastAsLongAsTheirSource) {
    Define("Lord", {{Add, Attack, 1}, {Add, MaxHealth, 1}}).EnchantmentsToApply[0].UseBuffFx = true;
    ServerCard& lord = Match.Put("Lord");
    ServerCard& wolf = Match.Put("Wolf");
    Match.Put("Wolf", Match.Opponent);
    EXPECT_EQ(Update(), "Lord 1/1, Wolf 4/3 | -");
    EXPECT_EQ(Match.Board(Match.Opponent), "Wolf 3/2 | -");
    // Reading the history also empties it, which is why the second check below sees only what the
    // second Update added.
    EXPECT_EQ(Match.History(), "AURA_RECALCULATE( BUFF:Wolf )");

    // Nothing changes, nothing is shown.
    EXPECT_EQ(Update(), "Lord 1/1, Wolf 4/3 | -");
    EXPECT_EQ(Match.History(), "");

    ServerCard& second = Match.Put("Lord", GameZoneName::None, 1);
    // The lords strengthen one another but not themselves, so both are 2/2, while the wolf gets
    // both bonuses: 3/2 becomes 5/4. The second lord works across lanes.
    EXPECT_EQ(Update(), "Lord 2/2, Wolf 5/4 | Lord 2/2");
    Match.Move(second, GameZoneType::Hand);
    Match.Move(lord, GameZoneType::Hand);
    EXPECT_EQ(Update(), "Wolf 3/2 | -");
    EXPECT_TRUE(wolf.AuraEnchantments.empty());
}

TEST_F(Auras, StacksFollowTheirCount) {
    Aura& curse = Define("Curse", {{Add, MaxHealth, -1}});
    // The count is read anew at each Update, so one curse can grow and shrink on the same bear.
    ActionValueData& count = curse.EnchantmentsToApply[0].StackCount;
    Match.Put("Curse");
    ServerCard& bear = Match.Put("Bear");
    // One wound on a bear with 5 health. The wound stays while the stacks change: 4 health less 3
    // stacks shows 1, and with no stacks the bear is back at 4, not at 5.
    bear.CurrentHealth = 4;
    for (auto [stacks, board] : {std::pair(1, "Curse 1/1, Bear 4/3 | -"),
                                 {3, "Curse 1/1, Bear 4/1 | -"},
                                 {2, "Curse 1/1, Bear 4/2 | -"},
                                 {0, "Curse 1/1, Bear 4/4 | -"}}) {
        count.ConstantValue = stacks;
        EXPECT_EQ(Update(), board) << stacks;
    }
    // Four stacks take the 4 health that the wounded bear has left, so it dies although its
    // maximum would still be 1.
    count.ConstantValue = 4;
    Update();
    EXPECT_TRUE(bear.IsDying());
}

TEST_F(Auras, ExclusiveOnesComeFromOneSource) {
    Define("Captain", {{Add, Attack, 2}}).ExclusiveAura = true;
    ServerCard& first = Match.Put("Captain");
    Match.Put("Captain");
    Match.Put("Wolf");
    // The wolf gets 2 attack once, not twice: 3 + 2 = 5. The captains still enchant each other, as
    // neither reaches itself.
    EXPECT_EQ(Update(), "Captain 3/1, Captain 3/1, Wolf 5/2 | -");
    Match.Move(first, GameZoneType::Hand);
    // The captain that stays takes over for the wolf at once, and loses the bonus it had from the
    // other one.
    EXPECT_EQ(Update(), "Captain 1/1, Wolf 5/2 | -");
}

TEST_F(Auras, LanesEnchantTheirCreatures) {
    auto lane = Make<LaneTrigger>();
    lane->AuraEnchantments = {ForFriends({{Add, Attack, 3}})};
    // The list is indexed by lane type, so it needs an entry for every type before one can be set.
    Match.Configuration->LaneTriggers.resize(static_cast<size_t>(CardLaneType::Count));
    Match.Configuration->LaneTriggers[static_cast<size_t>(CardLaneType::Stealth)] = lane;
    ServerCard& wolf = Match.Put("Wolf");
    Match.Put("Bear", GameZoneName::None, 1);
    // The right lane is the stealth lane of this match. Only the bear gains, although the selector
    // does not ask for a lane, so the lane itself sets that limit.
    EXPECT_EQ(Update(), "Wolf 3/2 | Bear 7/5");
    Match.Move(wolf, GameZoneType::Board, 1);
    EXPECT_EQ(Update(), "- | Bear 7/5, Wolf 6/2");
}

TEST_F(Auras, WorkInAHandWhenTheySaySo) {
    Aura& thrift = Define("Thrift", {{Add, ManaCost, -1}});
    auto isMe = Make<TestSelector>();
    isMe->Selects = [](const ServerCard& card, const CardConditionalArguments& arguments) {
        return &card == arguments.SelfCard;
    };
    // The selector from ForFriends wants other creatures on the board and could never pick a card
    // in hand, so this one picks the card itself.
    thrift.EnchantmentsToApply[0].Selectors = {isMe};
    ServerCard& card = Match.Put("Thrift", GameZoneName::Hand);
    Update();
    // Without a requirement that names the hand, the aura rests there and the cost stays 1.
    EXPECT_EQ(card.QueryAttribute(ManaCost).Value, 1);

    auto isInHand = Make<CardRequirements::ZoneRequirement>();
    isInHand->Conditional.ZoneTypeMask.Bits = GameZoneType::Hand;
    thrift.CardRequirements = {isInHand};
    Update();
    EXPECT_EQ(card.QueryAttribute(ManaCost).Value, 0);
    Match.Move(card, GameZoneType::Board);
    Update();
    // The requirement replaces the usual place instead of adding to it: on the board the aura now
    // rests, and the cost is 1 again.
    EXPECT_EQ(card.QueryAttribute(ManaCost).Value, 1);
}

// It makes the wolf too strong for itself, which makes the wolf weak enough for it again.
TEST_F(Auras, ThatSwitchEachOtherEndAllTheSame) {
    Aura& paradox = Define("Paradox", {{Add, Attack, 2}});
    auto selector = Make<TestSelector>();
    selector->Selects = [](const ServerCard& card, const CardConditionalArguments&) {
        // A wolf with 3 attack is picked and gets 5, which is no longer below 5, so it loses the
        // bonus and has 3 again. Neither state lasts.
        return card.GetCardName() == "Wolf" && card.QueryAttribute(Attack).Value < 5;
    };
    paradox.EnchantmentsToApply[0].Selectors = {selector};
    Match.Put("Paradox");
    Match.Put("Wolf");
    // No board is expected, since both answers would be as good. What counts is that the
    // recalculation comes to an end.
    EXPECT_NO_THROW(Update());
}

}  // namespace
