/*
 * Runs actions that change attack, health and other attributes, and checks the numbers, the
 * history and sometimes events or quests. Many tests are tables whose rows each get a fresh match,
 * so no change carries over. An action's fields are given as JSON text in single quotes, and
 * Board() shows each creature as attack/health, with the player's own side before the bar. The
 * creatures start as Wolf 3/2, Sentry 1/4, Bear 4/5 and Rat 1/1.
 */
#include "rules/effects/cards/StatActions.h"

#include <gtest/gtest.h>

#include "match/protocol/PlayerService.pb.h"
#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

using enum EffectTriggerType;
using enum EnchantmentAttributeModificationType;

namespace {

// Builds the Enchantment field with one modification: Change("Attack", 2) gives 'Enchantment':
// {'AttributeModifications': [{'AttributeName': 'Attack', 'ModificationType': 'Add', 'Value':
// 2}]}. There are no braces around the whole, so further fields can follow after a comma. The
// attribute and type go in as they are, without escaping.
std::string Change(const char* attribute, int32_t value, const char* type = "Add") {
    return std::string("'Enchantment': {'AttributeModifications': [{'AttributeName': '") + attribute +
           "', 'ModificationType': '" + type + "', 'Value': " + std::to_string(value) + "}]}";
}

TEST(StatActions, ChangeAndShowTheirTargets) {
    const struct {
        const char* Action;
        std::string Fields;
        // BuffAttributeByAttack adds each card's own attack to its health: Wolf 2 + 3 and Sentry 4
        // + 1 both reach 5. With Max and 2, Wolf keeps its attack of 3 while Sentry rises from 1
        // to 2. BuffStatsToEqual takes the lower of the two stats unless told Highest. Three
        // stacks of -1 health leave Sentry 4 - 3 = 1, while Wolf stops at 0 and still stands on
        // the board when it is read. Without a StackCount the stacking actions change nothing.
        const char* Board;
        // One item naming both cards means a single change for all targets; an item for each means
        // that the amount was found card by card. A death is logged ahead of the buff, and
        // SkipLogging drops the buff but not the death.
        const char* History;
    } rows[] = {
        {"Buff", Change("Attack", 2), "Wolf 5/2, Sentry 3/4 | -", "BUFF:Wolf,Sentry"},
        {"Buff", Change("MaxHealth", 2) + ", 'SimultaneousFx': true", "Wolf 3/4, Sentry 1/6 | -",
         "BUFF_SIMULTANEOUS:Wolf,Sentry"},
        {"SetOnBoardStats", Change("Attack", 5, "Set"), "Wolf 5/2, Sentry 5/4 | -", "BUFF:Wolf,Sentry"},

        {"BuffAttributeToValue", "'AttributeName': 'Attack', 'Value': {'ConstantValue': 2}", "Wolf 5/2, Sentry 3/4 | -",
         "BUFF:Wolf,Sentry"},
        {"BuffAttributeToValue",
         "'AttributeName': 'Attack', 'ModificationType': 'Max', 'Value': {'ConstantValue': 2}, 'EvalPerTarget': true",
         "Wolf 3/2, Sentry 2/4 | -", "BUFF:Wolf BUFF:Sentry"},
        {"BuffAttributeByAttack", "'ToAttributeName': 'MaxHealth', 'FromAttributeName': 'ManaCost'",
         "Wolf 3/5, Sentry 1/5 | -", "BUFF:Wolf BUFF:Sentry"},
        {"BuffAttributeByHealth", "'ToAttributeName': 'Attack', 'ModificationType': 'Set'", "Wolf 2/2, Sentry 4/4 | -",
         "BUFF:Wolf BUFF:Sentry"},
        {"BuffStatsToEqual", "", "Wolf 2/2, Sentry 1/1 | -", "BUFF:Wolf BUFF:Sentry"},
        {"BuffStatsToEqual", "'Direction': 'Highest'", "Wolf 3/3, Sentry 4/4 | -", "BUFF:Wolf BUFF:Sentry"},
        {"SwapCombatStats", "", "Wolf 2/3, Sentry 4/1 | -", "BUFF:Wolf BUFF:Sentry"},

        {"Debuff", Change("Attack", -1), "Wolf 2/2, Sentry 0/4 | -", "BUFF:Wolf,Sentry"},
        {"Debuff", Change("MaxHealth", -2) + ", 'SkipLogging': true", "Wolf 3/0, Sentry 1/2 | -",
         "LOG_CARD_DEATH:Wolf"},
        {"StackingBuff", Change("Attack", 1) + ", 'StackCount': {'ConstantValue': 3}", "Wolf 6/2, Sentry 4/4 | -",
         "BUFF:Wolf,Sentry"},
        {"StackingBuff", Change("Attack", 1), "Wolf 3/2, Sentry 1/4 | -", ""},
        {"StackingDebuff", Change("MaxHealth", -1) + ", 'StackCount': {'ConstantValue': 3}", "Wolf 3/0, Sentry 1/1 | -",
         "LOG_CARD_DEATH:Wolf BUFF:Wolf,Sentry"},
        {"StackingDebuff", Change("MaxHealth", -1), "Wolf 3/2, Sentry 1/4 | -", ""},
        // Only the Sentry has a keyword.
        {"DrustaneBuff", Change("Attack", 2), "Wolf 3/2, Sentry 3/4 | -", "BUFF:Sentry"},
    };
    for (const auto& [action, fields, board, history] : rows) {
        TestMatch match;
        // Items in braces are evaluated from left to right, so Wolf is put on the board before
        // Sentry.
        match.Run(&match.Hero(match.Me), {&match.Put("Wolf"), &match.Put("Sentry")}, action, fields);
        EXPECT_EQ(match.Board(), board) << action << " " << fields;
        EXPECT_EQ(match.History(), history) << action << " " << fields;
    }
}

TEST(StatActions, PermanentOnesStayOffTheBoard) {
    // Both rounds give Wolf 2 + 1 = 3 health on the board. The permanent change raises no event
    // and lasts when the card goes to the hand; the other is heard and is lost with the move.
    for (bool permanent : {false, true}) {
        TestMatch match;
        // It has to exist before the action runs in order to hear its events.
        EventListener listener(match, {WhenCardAttributesHaveChanged});
        ServerCard& wolf = match.Put("Wolf");
        match.Run(&wolf, {&wolf}, "BuffAttributeToValue",
                  std::string("'AttributeName': 'MaxHealth', 'Value': {'ConstantValue': 1}, 'Permanent': ") +
                      (permanent ? "true" : "false"));
        EXPECT_EQ(match.Board(), "Wolf 3/3 | -");
        EXPECT_EQ(listener.Heard(), permanent ? "" : "AttributesHaveChanged:Wolf,Wolf");
        match.Move(wolf, GameZoneType::Hand);
        EXPECT_EQ(wolf.QueryAttribute(AttributeType::MaxHealth).Value, permanent ? 3 : 2);
    }
}

TEST(StatActions, SwapWhatIsLeftOfAWoundedCreature) {
    TestMatch match;
    match.Define({"Brute", "Creature", 1, 4, 6});
    ServerCard& brute = match.Put("Brute");
    // Brute is 4/6 with 2 health left. The swap takes those 2 as attack, not the 6, and the old
    // attack of 4 becomes health. It also ends the wound, so 4 must be the new maximum as well.
    brute.CurrentHealth = 2;
    match.Run(&brute, {&brute}, "SwapCombatStats");
    EXPECT_EQ(match.Board(), "Brute 2/4 | -");
    EXPECT_EQ(brute.QueryAttribute(AttributeType::Wounded).Value, 0);
}

TEST(StatActions, AmountsAreFoundOnceOrForEachTarget) {
    // The amount is the attack of the first Rat, which is both source and first target. Found once
    // it is 1, and each Rat gets 1 + 1 = 2. Found for each target, the first Rat becomes 2, and
    // the others then get 1 + 2 = 3.
    for (bool perTarget : {false, true}) {
        TestMatch match;
        CardList targets;
        for (int i = 0; i < 4; i++)
            targets.push_back(&match.Put("Rat"));
        // Each sees the attack that the Rats have by then.
        match.Run(targets.front(), targets, "BuffAttributeToValue",
                  std::string("'AttributeName': 'Attack', 'Value': {'ValueMethod': 'ValueOfCardAttribute', "
                              "'AttributeName': 'Attack'}, 'EvalPerTarget': ") +
                      (perTarget ? "true" : "false"));
        EXPECT_EQ(match.Board(),
                  perTarget ? "Rat 2/1, Rat 3/1, Rat 3/1, Rat 3/1 | -" : "Rat 2/1, Rat 2/1, Rat 2/1, Rat 2/1 | -");
    }
}

TEST(StatActions, AnItemMayCountWithItsBearersNumbers) {
    TestMatch match;
    ServerCard& sword = match.Put("Sword");
    sword.SetItemTarget(match.Put("Bear"), match.Cards);
    ServerCard& wolf = match.Put("Wolf");
    // Sword alone has no health to count and gives 0; Bear, who bears it, gives 5. Set replaces
    // the value, so the first round does not disturb the second.
    for (auto [useBearer, attack] : {std::pair("false", 0), {"true", 5}}) {
        match.Run(&sword, {&wolf}, "BuffAttributeToValue",
                  std::string("'AttributeName': 'Attack', 'ModificationType': 'Set', 'Value': {'ValueMethod': "
                              "'ValueOfCardHealth'}, 'UseItemWielderAsSelf': ") +
                      useBearer);
        EXPECT_EQ(wolf.QueryAttribute(AttributeType::Attack).Value, attack);
    }
}

TEST(StatActions, TriggerAttributesAreShownAsWhatTheyAre) {
    // The attribute to change comes from the trigger and not from the fields. Attack is shown as a
    // buff and Drain as a keyword gained, each with a simultaneous form for MergeFx. With None
    // nothing is changed or shown.
    const struct {
        AttributeType Attribute;
        const char* Fields;
        const char* History;
    } rows[] = {
        {AttributeType::Attack, "", "BUFF:Wolf"},
        {AttributeType::Attack, ", 'MergeFx': true", "BUFF_SIMULTANEOUS:Wolf"},
        {AttributeType::Drain, "", "GAIN_KEYWORDS:Wolf"},
        {AttributeType::Drain, ", 'MergeFx': true", "GAIN_KEYWORDS_SIMULTANEOUS:Wolf"},
        {AttributeType::None, "", ""},
    };
    for (const auto& [attribute, fields, history] : rows) {
        TestMatch match;
        ServerCard& wolf = match.Put("Wolf");
        CardActionArguments arguments = match.Arguments(nullptr, {&wolf});
        arguments.TriggerArguments.TriggerAttribute = attribute;
        match.Run(arguments, "BuffTriggerAttributeToValue",
                  std::string("'ModificationType': 'Set', 'Value': {'ConstantValue': 7}") + fields);
        EXPECT_EQ(match.History(), history);
        // An empty history starts with the closing zero character, which marks the row where no
        // change is expected.
        EXPECT_EQ(wolf.QueryAttribute(attribute).Value, history[0] ? 7 : 0);
    }
}

TEST(StatActions, AvatarsMakeBuffsAndCursesStronger) {
    const struct {
        AttributeType Tracker;
        const char* Action;
        std::string Fields;
        // The tracker adds 1 to the strength of the change. Attack +2 becomes +3, so Bear goes
        // from 4 to 7, but a Buff of -2 stays as it is. Two stacks of +1 health give 5 + 2 + 1 =
        // 8, so the extra comes once and not for each stack. Setting attack to 3 weakens Bear, and
        // the curse takes it down to 2. StackingDebuff gets no extra: 4 - 1 = 3.
        const char* Board;
    } rows[] = {
        {AttributeType::BuffAmplificationTracker, "Buff", Change("Attack", 2), "Bear 7/5 | -"},
        {AttributeType::BuffAmplificationTracker, "Buff", Change("Attack", -2), "Bear 2/5 | -"},
        {AttributeType::BuffAmplificationTracker, "StackingBuff",
         Change("MaxHealth", 1) + ", 'StackCount': {'ConstantValue': 2}", "Bear 4/8 | -"},
        {AttributeType::CurseAmplificationTracker, "Debuff", Change("Attack", -1), "Bear 2/5 | -"},
        {AttributeType::CurseAmplificationTracker, "Debuff", Change("MaxHealth", -1), "Bear 4/3 | -"},
        {AttributeType::CurseAmplificationTracker, "Debuff", Change("Attack", 3, "Set"), "Bear 2/5 | -"},
        // A debuff that strengthens is no curse.
        {AttributeType::CurseAmplificationTracker, "Debuff", Change("Attack", 6, "Set"), "Bear 6/5 | -"},
        {AttributeType::CurseAmplificationTracker, "StackingDebuff",
         Change("Attack", -1) + ", 'StackCount': {'ConstantValue': 1}", "Bear 3/5 | -"},
    };
    for (const auto& [tracker, action, fields, board] : rows) {
        TestMatch match;
        // The tracker sits on the hero, who is also the source of the action; the target carries
        // none.
        match.Enchant(match.Hero(match.Me), {{Set, tracker, 1}});
        match.Run(&match.Hero(match.Me), {&match.Put("Bear")}, action, fields);
        EXPECT_EQ(match.Board(), board) << action << " " << fields;
    }
}

TEST(Buff, BringsCardsOutOfSightUpToDateFirst) {
    TestMatch match;
    ServerCard& bear = match.Put("Bear");
    ServerCard& sword = match.Put("Sword");
    sword.SetItemTarget(bear, match.Cards);
    CardActionArguments arguments = match.Arguments(&bear, {&match.Put("Wolf"), &match.Put("Rat", GameZoneName::Deck),
                                                            &sword, &match.Put("Troll", GameZoneName::Hand)});
    match.Run(arguments, "Buff", Change("Attack", 1));
    EXPECT_EQ(match.History(), "BUFF:Wolf,Rat,Sword,Troll");
    // With default effects, Rat in the deck and Sword on its bearer are refreshed ahead of the
    // buff and left out of it. Bear is refreshed along with Sword although it is no target. Troll
    // in the hand stays in the buff item.
    arguments.UsingDefaultFx = true;
    match.Run(arguments, "Buff", Change("Attack", 1));
    EXPECT_EQ(match.History(), "FULL_CARD_REFRESH:Rat,Sword,Bear BUFF:Wolf,Troll");
}

TEST(Buff, HidesNothingThatIsKnown) {
    // Wolf is both source and target. Once it is revealed, the item drops the rule it was given
    // and goes out with the default one, although Rat beside it was never revealed by the test.
    for (bool revealed : {false, true}) {
        TestMatch match;
        ServerCard& wolf = match.Put("Wolf", GameZoneName::Hand);
        wolf.IsRevealed = revealed;
        match.Run(&wolf, {&match.Put("Rat", GameZoneName::Hand), &wolf}, "Buff",
                  Change("Attack", 1) + ", 'SanitizeRule': 'RemoveOpponent', 'IgnoreInClientLog': true");
        const CcgRpc::HistoryItem item = match.NewItems().queue(0);
        EXPECT_EQ(item.sanitize_rule(), revealed ? CcgRpc::DEFAULT : CcgRpc::REMOVE_OPPONENT);
        EXPECT_EQ(item.acting_player_instance_id(), match.Me.NetId.Id);
        EXPECT_TRUE(item.ignored_by_client_log());
    }
}

TEST(Buff, CountsForQuests) {
    TestMatch match;
    ServerCard& hero = match.Hero(match.Me);
    match.BeginQuest(QuestGoalType::ReduceMagicaCostCount);
    // Bear and the hero are both targets, yet progress is 1, so counting once for each target
    // would fail here. The second quest starts from nothing again.
    match.Run(&hero, {&match.Put("Bear"), &hero}, "Buff", Change("ManaCost", -1));
    EXPECT_EQ(match.QuestProgress(), 1);
    match.BeginQuest(QuestGoalType::MaxMagicaBuffCount);
    match.Run(&hero, {&match.Put("Bear"), &hero}, "Buff", Change("MaxMana", 1));
    EXPECT_EQ(match.QuestProgress(), 1);
}

TEST(ModifyRareAttribute, CombinesWithWhatIsThere) {
    // Each row starts from 5: Add gives 5 + 3, Multiply 5 * 2, Max keeps the larger 5 and Min
    // takes the smaller 3. Set and ModifySet both put the new value in place of the old.
    const struct {
        const char* Type;
        int32_t Value;
        int32_t Result;
    } rows[] = {{"Add", 3, 8}, {"Multiply", 2, 10}, {"Set", 3, 3}, {"Max", 3, 5}, {"Min", 3, 3}, {"ModifySet", 4, 4}};
    for (const auto& [type, value, result] : rows) {
        TestMatch match;
        ServerCard& wolf = match.Put("Wolf");
        wolf.SetRareAttribute(RareAttributeType::Crowned, 5);
        match.Run(nullptr, {&wolf}, "ModifyRareAttribute",
                  std::string("'AttributeName': 'Crowned', 'ModificationType': '") + type +
                      "', 'Value': {'ConstantValue': " + std::to_string(value) + "}");
        EXPECT_EQ(wolf.QueryAttribute(RareAttributeType::Crowned).Value, result) << type;
        // The refresh is sent for Max as well, where the value stays at 5.
        EXPECT_EQ(match.History(), "FULL_CARD_REFRESH:Wolf");
    }
}

}  // namespace
