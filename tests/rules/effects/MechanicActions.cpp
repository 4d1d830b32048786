/*
 * Runs card mechanics by name in small matches and checks what they leave behind: attributes,
 * board, quest progress, triggers and history items. A case puts cards into a TestMatch, hands an
 * acting card, a target list and sometimes extra fields to Run, and then reads the match. Heard,
 * History and NewItems give what came since the last read, so the order of runs and reads matters.
 * Targets are handled in list order, and a card that is listed twice is handled twice.
 */
#include "rules/effects/cards/MechanicActions.h"

#include <gtest/gtest.h>

#include "match/protocol/PlayerService.pb.h"
#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

using enum EffectTriggerType;
using Zone = GameZoneName;

namespace {

TEST(Rally, StrengthensAsOftenAsItSays) {
    TestMatch match;
    EventListener listener(match, {WhenCardPreparesRally, WhenCardRallies});
    match.BeginQuest(QuestGoalType::RallyCount);
    // Rally 1 and the bonus of 1 make 2, which is the number told by PreparesRally and the number
    // of enchantments put on the Wolf. Its attack goes from 3 to 5, and the Bear's health from 5
    // to 7.
    match.Define({"Captain", "Creature", 3, 3, 3, "Rally 1, BonusRallyAmount 1"});
    ServerCard& captain = match.Put("Captain");
    ServerCard& wolf = match.Put("Wolf", Zone::Hand);
    ServerCard& bear = match.Put("Bear", Zone::Hand);
    // Lies in the hand beside the targets but is not passed to Run, so it would be heard if the
    // action chose cards from the hand by itself.
    match.Put("Spark", Zone::Hand);

    match.Run(&captain, {&wolf, &bear}, "PrepareRally");
    EXPECT_EQ(listener.Heard(), "PreparesRally:Captain=2 PreparesRally:Captain=2");
    match.Run(&captain, {&wolf, &bear}, "Rally");
    EXPECT_EQ(listener.Heard(), "Rallies:Captain,Wolf Rallies:Captain,Bear");
    // One for each target, not one for each enchantment, which would make 4.
    EXPECT_EQ(match.QuestProgress(), 2);
    EXPECT_EQ(wolf.Enchantments.size(), 2u);
    EXPECT_EQ(wolf.QueryAttribute(AttributeType::Attack).Value, 5);
    EXPECT_EQ(bear.CurrentHealth, 7);
    CcgRpc::HistoryQueue history = match.NewItems();
    ASSERT_EQ(history.queue_size(), 2);
    EXPECT_EQ(history.queue(0).mechanic_type(), static_cast<int32_t>(UIGameMechanicTypes::Rally));
    EXPECT_EQ(history.queue(1).type(), CcgRpc::ACTION_BUFF);
    EXPECT_EQ(history.queue(1).sanitize_rule(), CcgRpc::REMOVE_OPPONENT);

    // The Bear stays hidden. One revealed target is enough to turn the rule of the whole buff item
    // from hiding it to showing it.
    wolf.IsRevealed = true;
    match.Run(&captain, {&wolf, &bear}, "Rally");
    EXPECT_EQ(match.NewItems().queue(1).sanitize_rule(), CcgRpc::SHOW_HIDDEN_INFO_TO_ALL);
    match.Run(&bear, {&wolf}, "Rally");
    EXPECT_EQ(match.History(), "") << "the Bear rallies nobody";
}

TEST(PayExaltCost, MayTakeTheRingToHelp) {
    // Mana starts at 12 and the Sage is a target twice, so without the ring a cost of 4 is paid
    // twice: 12 - 4 - 4 = 4. With UseRing the ring adds 1 before the first payment, 12 + 1 - 4 =
    // 9, and the second target finds the ring spent and pays nothing. If no use is left at the
    // start, neither is paid and 12 remain.
    const struct {
        const char* Fields;
        int32_t RingUses, Left;
    } rows[] = {
        {"", 1, 12 - 4 - 4},
        {"'UseRing': true", 1, 12 + 1 - 4},
        {"'UseRing': true", 0, 12},
    };
    for (const auto& [fields, ringUses, left] : rows) {
        TestMatch match;
        match.Me.SetAttribute(AttributeType::RingUsesLeft, ringUses);
        match.Define({"Sage", "Creature", 1, 1, 1, "ExaltCost 4"});
        ServerCard& sage = match.Put("Sage");
        match.Run(&sage, {&sage, &sage}, "PayExaltCost", fields);
        EXPECT_EQ(match.Me.QueryAttribute(AttributeType::Mana).Value, left) << fields;
    }
}

TEST(ManyKinChampionChoose, RemembersFourTypes) {
    using enum RareAttributeType;
    TestMatch match;
    // Has one subtype more than there are attributes to hold them. The first four are kept in
    // their listed order, and the Wolf, the fifth, is dropped.
    match.Define({"Medley", "Creature", 1, 1, 1, "", R"({"Subtypes": ["Orc", "Ogre", "Giant", "Troll", "Wolf"]})"});
    ServerCard& bear = match.Put("Bear");
    match.Run(&bear, {&match.Put("Medley")}, "ManyKinChampionChoose", "'HangerDisplayTitle': {'RawKey': 'title'}");
    for (auto [attribute, subtype] : {std::pair(ManyKinChampion1, CardSubtype::Orc),
                                      {ManyKinChampion2, CardSubtype::Ogre},
                                      {ManyKinChampion3, CardSubtype::Giant},
                                      {ManyKinChampion4, CardSubtype::Troll}})
        EXPECT_EQ(bear.QueryAttribute(attribute).Value, static_cast<int32_t>(subtype));
    // One hanger for each remembered type. The title comes from the fields as given, while the
    // text key is built from the name of the subtype.
    ASSERT_EQ(bear.Hangers.size(), 4u);
    EXPECT_EQ(bear.Hangers[0].HangerText.DisplayTitle.RawKey, "title");
    EXPECT_EQ(bear.Hangers[0].HangerText.DisplayText.RawKey, "enum.brisel.enums.Subtypes.Orc");
    EXPECT_EQ(match.History(), "MANY_KIN_CHAMPION_CHOOSE:Bear");
}

// From 0 to the hero's greatest magica.
TEST(BrumondPickValue, PicksAnotherValueIfItCan) {
    // The limits leave chance a single outcome. Up to 1, leaving out the present value turns 0
    // into 1 and 1 into 0. Up to 0 there is no other value, so 0 stays, and a 5 from beyond the
    // limit becomes 0 as well.
    for (auto [maxMana, before, after] : {std::tuple(1, 0, 1), {1, 1, 0}, {0, 0, 0}, {0, 5, 0}}) {
        TestMatch match;
        match.Enchant(match.Hero(match.Me),
                      {{EnchantmentAttributeModificationType::Set, AttributeType::MaxMana, maxMana}});
        ServerCard& wolf = match.Put("Wolf");
        wolf.SetRareAttribute(RareAttributeType::GearGathererGears, before);
        // Drops what the setup logged, so that the last check sees the action's own item alone.
        match.History();
        match.Run(&wolf, {&wolf}, "BrumondPickValue");
        EXPECT_EQ(wolf.QueryAttribute(RareAttributeType::GearGathererGears).Value, after);
        EXPECT_EQ(match.History(), "FULL_CARD_REFRESH:Wolf");
    }
}

TEST(PellwynOrthesaResolve, WaitsAsEachTargetsOwnEffect) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    ServerCard& bear = match.Put("Bear");
    // The action carries nothing out at once. It queues the TriggeredEffect for each target, which
    // becomes both owner and inciter in place of the acting Wolf. QueueAddCounter keeps the order
    // of the target list: 0 for the Bear, 1 for the Wolf.
    match.Run(&wolf, {&bear, &wolf}, "PellwynOrthesaResolve", "'TriggeredEffect': {'TriggerType': 'Summon'}");
    ASSERT_EQ(match.Queues.Pending.size(), 2u);
    for (int32_t i : {0, 1}) {
        const TriggerContext& waiting = match.Queues.Pending[static_cast<size_t>(i)];
        EXPECT_EQ(waiting.EffectOwner, i == 0 ? &bear : &wolf);
        EXPECT_EQ(waiting.TriggerEvent.Inciter, waiting.EffectOwner);
        EXPECT_EQ(waiting.TriggerEvent.Type, Summon);
        EXPECT_EQ(waiting.QueueAddCounter, i);
    }
}

TEST(KestrithSpymasterSummon, SummonsForAsMuchAsTheHeroMay) {
    // With a greatest magica of 1 a Rat or a Viper may come, and either board is accepted. A lane
    // holds four, so in the second row the Wolf and three Rats fill the left one and the newcomer
    // goes to the right.
    const struct {
        int32_t MaxMana;
        int32_t InLeft;
        // One for each creature that chance may summon.
        std::vector<std::string> Boards;
    } rows[] = {
        {1, 0, {"Wolf 3/2, Rat 1/1 | -", "Wolf 3/2, Viper 1/1 | -"}},
        {1, 3, {"Wolf 3/2, Rat 1/1, Rat 1/1, Rat 1/1 | Rat 1/1", "Wolf 3/2, Rat 1/1, Rat 1/1, Rat 1/1 | Viper 1/1"}},
    };
    for (const auto& [maxMana, inLeft, boards] : rows) {
        TestMatch match;
        match.Enchant(match.Hero(match.Me),
                      {{EnchantmentAttributeModificationType::Set, AttributeType::MaxMana, maxMana}});
        ServerCard& wolf = match.Put("Wolf");
        for (int32_t i = 0; i < inLeft; i++)
            match.Put("Rat");
        match.Run(&wolf, {&wolf}, "KestrithSpymasterSummon");
        EXPECT_TRUE(std::ranges::find(boards, match.Board()) != boards.end()) << match.Board();
    }
}

TEST(KestrithSpymasterSummon, HasOneCardForAllCostsAboveTheDearest) {
    constexpr int32_t StandInId = -1859921962;
    constexpr int32_t MoreThanAnyCardCosts = 13;
    TestMatch match;
    // The id is replaced after Define has returned, so the cards must be indexed again before the
    // action can find the Colossus by it.
    match.Define({"Colossus", "Creature", 1, 1, 1}).ResourceId.Id = StandInId;
    match.Configuration->IndexCards();
    match.Enchant(match.Hero(match.Me), {{EnchantmentAttributeModificationType::Set, AttributeType::MaxMana, 999}});
    ServerCard& wolf = match.Put("Wolf");
    match.Run(&wolf, {&wolf}, "KestrithSpymasterSummon");
    // The Wolf was there first, so the last creature is the summoned one. It is defined with 1 for
    // cost, attack and health, yet all three must agree here and reach at least 13, so the numbers
    // come from the action and not from the definition.
    const ServerCard& summoned = *match.Cards.GatherCardsInZone(match.Me.NetId, Zone::CreatureBoard).back();
    EXPECT_EQ(summoned.GetCardName(), "Colossus");
    EXPECT_GE(summoned.CurrentHealth, MoreThanAnyCardCosts);
    EXPECT_EQ(summoned.CurrentHealth, summoned.QueryAttribute(AttributeType::ManaCost).Value);
    EXPECT_EQ(summoned.CurrentHealth, summoned.QueryAttribute(AttributeType::Attack).Value);
}

}  // namespace
