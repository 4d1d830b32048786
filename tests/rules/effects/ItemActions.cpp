/*
 * Checks how items are equipped, moved, copied, created and stolen. Most tests start from a
 * fixture in which two creatures already bear an item, run one action by name, and then compare
 * both boards, the history and the events heard. The numbers on a board are the creature's own
 * plus those of its items, so they show who bears what. Reading the history or the events also
 * empties them, so each check covers only what happened since the last one.
 */
#include "rules/effects/cards/ItemActions.h"

#include <gtest/gtest.h>

#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/players/CreationActions.h"
#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

using enum EffectTriggerType;

namespace {

constexpr const char* AnyCreature = "[{'$type': 'CardConditionals.Subtype', 'SubtypeName': 'Creature'}]";

// My Bear has a Sword, the other player's Wolf a Shield.
class Items : public testing::Test {
protected:
    // Runs once the members below exist. The items are attached without an action and before the
    // quest begins, so this setup adds nothing to the history, events or progress that the tests
    // count.
    Items() {
        Equip(Sword, Bear);
        Equip(Shield, Wolf);
        Match.BeginQuest(QuestGoalType::EquipCount);
    }
    void Equip(ServerCard& item, ServerCard& creature) {
        // The target alone does not change the creature's numbers; recalculating brings the item's
        // bonus into them.
        item.SetItemTarget(creature, Match.Cards);
        creature.RecalculateEnchantments();
    }

    // Must stay the first member, since the listener and the cards are made from it in order of
    // declaration.
    TestMatch Match;
    EventListener Listener{Match, {WhenCardIsEquipped}};
    ServerCard& Bear = Match.Put("Bear");
    ServerCard& Wolf = Match.Put("Wolf", Match.Opponent);
    ServerCard& Sword = Match.Put("Sword");
    ServerCard& Shield = Match.Put("Shield", Match.Opponent);
};

TEST_F(Items, EquipTheFirstTarget) {
    ServerCard& axe = Match.Put("Sword");
    Match.Run(&axe, {&Bear, &Wolf}, "Equip");
    // A Bear of 4/5 with two Swords of +2/+0 is 8/5. The Wolf comes second in the list and gets
    // nothing: it keeps 3/2 plus the Shield's +0/+3.
    EXPECT_EQ(Match.Board(), "Bear 8/5 | -");
    EXPECT_EQ(Match.Board(Match.Opponent), "Wolf 3/5 | -");
    EXPECT_EQ(Match.History(), "EQUIP_CARD:Sword,Bear");
    EXPECT_EQ(Listener.Heard(), "IsEquipped:Sword,Bear");
    EXPECT_EQ(Match.QuestProgress(), 1);
}

TEST_F(Items, ChangeTheirBearer) {
    // The acting card is the new bearer and the targets are items, so the Wolf among them is
    // passed over. The Bear gets 4+2 and 5+3, and the Wolf falls back to its own 3/2.
    Match.Run(&Bear, {&Shield, &Wolf}, "EquipItem");
    EXPECT_EQ(Match.Board(), "Bear 6/8 | -");
    EXPECT_EQ(Match.Board(Match.Opponent), "Wolf 3/2 | -");
    EXPECT_EQ(Match.Names(GameZoneName::ItemBoard), "Sword, Shield");
    EXPECT_EQ(Match.History(), "FULL_CARD_REFRESH:Wolf EQUIP_CARD:Shield,Bear");

    Match.Run(&Sword, {&Shield}, "EquipItem");
    EXPECT_EQ(Match.Board(), "Bear 6/8 | -") << "an item carries nothing";
}

TEST_F(Items, LeaveASlayerWhenTheirBearerDiesOfTheLoss) {
    // With the Shield the Wolf has 2+3-3 = 2 health. Without it -1 remains, so the return to hand
    // kills it, and the acting Bear counts as the killer.
    Match.Enchant(Wolf, {{EnchantmentAttributeModificationType::Add, AttributeType::MaxHealth, -3}});
    Match.Run(&Bear, {&Shield}, "ReturnToHand");
    EXPECT_EQ(Wolf.KilledByCard, &Bear);
}

TEST_F(Items, MayBeCopiedForAnother) {
    Match.Run(&Shield, {&Shield}, "BuffAttributeToValue",
              "'AttributeName': 'MaxHealth', 'Value': {'ConstantValue': 1}, 'Permanent': true");
    // Drops the buff from the history, so that the check below sees only the copy.
    Match.History();
    Match.Run(&Bear, {&Shield}, "EquipItem", "'MakeCopy': true");
    // The copy keeps the Shield's permanent bonus: 5+3+1 = 9. The Wolf stays at 5 health, because
    // a bearer learns of a change to its item only through UpdateItemEnchants.
    EXPECT_EQ(Match.Board(), "Bear 6/9 | -");
    EXPECT_EQ(Match.Board(Match.Opponent), "Wolf 3/5 | -");
    EXPECT_EQ(Match.History(), "CREATE_TOKEN:Shield EQUIP_CARD:Shield,Bear");
}

TEST_F(Items, FindACreatureThatTheSelectorsAccept) {
    Match.Run(nullptr, {&Sword}, "EquipItemToSelectedCreature",
              "'EquipToCreatureSelectors': [{'$type': 'CardConditionals.Subtype', 'SubtypeName': 'Wolf'}]");
    // The selectors look at both sides, so my Sword goes to the other player's Wolf: 3+2 = 5. When
    // nothing matches, as with the Troll below, the item stays where it is.
    EXPECT_EQ(Match.Board(Match.Opponent), "Wolf 5/5 | -");
    Match.Run(nullptr, {&Sword}, "EquipItemToSelectedCreature",
              "'EquipToCreatureSelectors': [{'$type': 'CardConditionals.Subtype', 'SubtypeName': 'Troll'}]");
    EXPECT_EQ(Match.Board(Match.Opponent), "Wolf 5/5 | -");
}

TEST_F(Items, NewOnesHaveTheNumbersTheyAreGiven) {
    const std::string sword = "'ItemReference': {'CardIdReference': " + std::to_string(Match.IdOf("Sword")) + "}";
    Match.Run(&Bear, {&Bear, &Wolf}, "EquipNewItem", sword);
    EXPECT_EQ(Match.Board(), "Bear 8/5 | -");
    EXPECT_EQ(Match.Board(Match.Opponent), "Wolf 5/5 | -");
    EXPECT_EQ(Match.History(), "CREATE_TOKEN:Sword EQUIP_CARD:Sword,Bear CREATE_TOKEN:Sword EQUIP_CARD:Sword,Wolf");

    Match.Run(&Bear, {&Bear}, "EquipNewItem",
              sword +
                  ", 'OverrideItemStats': true, 'OverridePower': {'ConstantValue': 3}, 'OverrideHealth': "
                  "{'ConstantValue': 1}, 'RareAttributes': [{'Key': 'Crowned', 'Value': 1}]");
    // The overrides replace the Sword's printed +2/+0 with +3/+1, so 8/5 becomes 11/6.
    EXPECT_EQ(Match.Board(), "Bear 11/6 | -");
    // The card created last stands at the end of the list.
    const ServerCard& newest = *Match.Cards.GatherCardList().back();
    EXPECT_EQ(newest.CurrentGameZoneName, GameZoneName::ItemBoard);
    EXPECT_EQ(newest.QueryAttribute(RareAttributeType::Crowned).Value, 1);

    Match.History();
    // A Rat is no item, so no token is made at all.
    Match.Run(&Bear, {&Bear}, "EquipNewItem",
              "'ItemReference': {'CardIdReference': " + std::to_string(Match.IdOf("Rat")) + "}");
    EXPECT_EQ(Match.History(), "");
}

TEST_F(Items, NewOnesShareNothingWithTheirModel) {
    // Each card fixes the difference that brings it to 7 when it is first counted.
    Match.Run(&Sword, {&Sword}, "BuffAttributeToValue",
              "'AttributeName': 'Attack', 'ModificationType': 'ModifySet', 'Value': {'ConstantValue': 7}, "
              "'Permanent': true");
    Match.Run(&Sword, {&Wolf}, "EquipNewItem", "'ItemReference': {'ReferenceStyle': 'ByRoleType'}");
    const ServerCard& copy = *Match.Cards.GatherCardList().back();
    // Stops here if the list is empty, since front() below needs an element. The enchantments are
    // compared as pointers: equal in effect, but separate objects.
    ASSERT_EQ(copy.PermanentEnchantments.size(), 1);
    EXPECT_NE(copy.PermanentEnchantments.front(), Sword.PermanentEnchantments.front());
    EXPECT_EQ(copy.QueryAttribute(AttributeType::Attack).Value, 7);
}

TEST_F(Items, AreStolenOrCopiedFromCreatures) {
    ServerCard& troll = Match.Put("Troll");
    const std::string from = std::string("'CopyFromSelectors': ") + AnyCreature;
    Match.Run(&troll, {&troll}, "CopyItems", from);
    // The Troll's own 3/7 gains +2/+3 from the two copies, and the bearers keep their originals.
    EXPECT_EQ(Match.Board(), "Bear 6/5, Troll 5/10 | -");
    EXPECT_EQ(Match.History(),
              "CREATE_TOKEN:Sword CREATE_TOKEN:Shield COPY_ITEMS:Bear,Wolf GAIN_ITEMS:Sword,Shield,Troll");
    EXPECT_EQ(Listener.Heard(), "IsEquipped:Sword,Troll IsEquipped:Shield,Troll");

    // What it has already is not news.
    Match.Run(&troll, {&troll, &Wolf}, "CopyItems", from + ", 'RemoveOnCopy': true");
    // Only the first target gains: the Troll adds the two originals to its copies, 3+4 and 7+6,
    // while the Wolf ends up bare although it is a target too.
    EXPECT_EQ(Match.Board(), "Bear 4/5, Troll 7/13 | -");
    EXPECT_EQ(Match.Board(Match.Opponent), "Wolf 3/2 | -");
    EXPECT_EQ(Match.Names(GameZoneName::ItemBoard), "Sword, Sword, Shield, Shield");
    EXPECT_EQ(Match.History(),
              "FULL_CARD_REFRESH:Bear FULL_CARD_REFRESH:Wolf STEAL_ITEMS:Bear,Wolf GAIN_ITEMS:Sword,Shield,Troll");
    EXPECT_EQ(Listener.Heard(), "IsEquipped:Sword,Troll IsEquipped:Shield,Troll");
    // Two copies and two stolen items make four.
    EXPECT_EQ(Match.QuestProgress(), 4);
}

TEST_F(Items, PassOnWhatTheyGain) {
    // The Sword has gained nothing yet, so there is nothing to pass on and nothing to tell.
    Match.Run(&Sword, {&Sword}, "UpdateItemEnchants");
    EXPECT_EQ(Match.History(), "");
    Match.Enchant(Sword, {{EnchantmentAttributeModificationType::Add, AttributeType::Attack, 2}});
    Match.Run(&Sword, {&Sword}, "UpdateItemEnchants");
    EXPECT_EQ(Match.Board(), "Bear 8/5 | -");
    EXPECT_EQ(Match.History(), "BUFF:Bear");
}

TEST(EquipNewItem, LeavesTheDeckCountRight) {
    TestMatch match;
    CardActions::EquipNewItem::StaticExecute(
        match.State(), {.TokenCard = match.Configuration->FindCardByName("Sword").Get()}, match.Put("Wolf"));
    const CcgRpc::HistoryQueue items = match.NewItems();
    ASSERT_EQ(items.queue().rbegin()->affected_players_array_size(), 1);
    // The deck is empty, and the new token must not be counted as a card in it.
    EXPECT_EQ(items.queue().rbegin()->affected_players_array(0).deck_card_count(), 0);
}

}  // namespace
