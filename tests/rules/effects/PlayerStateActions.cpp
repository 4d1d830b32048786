/*
 * Checks actions that work on players instead of cards: mana and other attributes, counters, shout
 * levels, lane types, the ring, and the health and runes of avatars. RunForPlayers takes an acting
 * card, which may be null, and the list of players to change. The cases then compare the player's
 * state with the history items, since the two may differ where a value is held within its limits.
 * Tables use a new match for each row, and unset attributes are tried apart from those set to 0.
 */
#include "rules/effects/players/PlayerStateActions.h"

#include <gtest/gtest.h>

#include "match/protocol/PlayerService.pb.h"
#include "tests/support/rules/LogLines.h"
#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

using enum AttributeType;
using enum EffectTriggerType;

namespace {

TEST(PlayerStateActions, ChangeOneNumber) {
    // Before and After are the player's attribute, Shown is the value in the history item. Mana of
    // 3 less 5 stops at 0, and the item says 0 too. SetAttribute with -2 also leaves 0, but its
    // item keeps the -2.
    const struct {
        const char* Action;
        const char* Fields;
        AttributeType Name;
        int32_t Before, After;
        CcgRpc::HistoryType Type;
        int32_t Shown;
    } rows[] = {
        {"ModifyMana", "'Amount': {'ConstantValue': 4}", Mana, 3, 7, CcgRpc::ACTION_MODIFY_MANA, 7},
        {"ModifyMana", "'Amount': {'ConstantValue': -5, 'MinValue': -9}", Mana, 3, 0, CcgRpc::ACTION_MODIFY_MANA, 0},
        {"SetMana", "'Value': {'ConstantValue': 9}", Mana, 3, 9, CcgRpc::ACTION_SET_MANA, 9},
        {"SetAttribute", "'AttributeName': 'HandSize', 'Value': 5", HandSize, 10, 5,
         CcgRpc::ACTION_SET_PLAYER_ATTRIBUTE, 5},
        // Stays at 0, but the log tells what was asked for.
        {"SetAttribute", "'AttributeName': 'HandSize', 'Value': -2", HandSize, 10, 0,
         CcgRpc::ACTION_SET_PLAYER_ATTRIBUTE, -2},
    };
    for (const auto& [action, fields, name, before, after, type, shown] : rows) {
        SCOPED_TRACE(std::string(action) + " " + fields);
        TestMatch match;
        EventListener listener(match, {WhenManaChanges});
        // The opponent is the one changed, so the check of the acting player in the item shows
        // that it names the player whose number changed and not simply the first one.
        match.Opponent.SetAttribute(name, before);
        match.RunForPlayers(nullptr, {&match.Opponent}, action, fields);
        EXPECT_EQ(match.Opponent.QueryAttribute(name).Value, after);
        const CcgRpc::HistoryQueue history = match.NewItems();
        ASSERT_EQ(history.queue_size(), 1);
        const CcgRpc::HistoryItem& item = history.queue(0);
        EXPECT_EQ(item.type(), type);
        EXPECT_EQ(item.acting_player_instance_id(), match.Opponent.NetId.Id);
        EXPECT_EQ(item.player_attribute_name(), static_cast<int32_t>(name));
        EXPECT_EQ(item.player_attribute_value(), shown);
        // No card acts, which the listener writes as "-". A change of the hand size must not set
        // off the trigger for mana.
        EXPECT_EQ(listener.Heard(), name == Mana ? "WhenManaChanges:-" : "");
    }
}

TEST(PlayerStateActions, CombineCounters) {
    // An empty Before means that the attribute was never set, and it counts as 0: 0 * 3 = 0.
    // Counters may fall below 0, as 5 - 7 = -2 shows, unlike mana. Two times 2000000000 does not
    // fit into 32 bits, so the sum stays at the greatest value, 2147483647, instead of wrapping
    // round.
    const struct {
        const char* Type;
        std::optional<int32_t> Before;
        int32_t Value, After;
    } rows[] = {
        {"Add", 5, -7, -2},     {"Add", 2000000000, 2000000000, 2147483647},
        {"Multiply", 5, 3, 15}, {"Multiply", {}, 3, 0},
        {"Set", 5, 3, 3},       {"ModifySet", 5, 3, 3},
        {"Max", 5, 3, 5},       {"Min", 7, 4, 4},
    };
    for (const auto& [type, before, value, after] : rows) {
        SCOPED_TRACE(std::string(type) + " " + std::to_string(value));
        // One set of fields serves both actions, so a rare attribute and a match stat have to
        // combine their numbers in the same way. MinValue lies below the -7 of the first row, so
        // that it does not cut it off.
        const std::string fields = std::string("'ModificationType': '") + type +
                                   "', 'Value': {'MinValue': -9, 'ConstantValue': " + std::to_string(value) + "}";
        TestMatch match;
        if (before)
            match.Me.SetRareAttribute(RareAttributeType::EmpowerCounter, *before);
        match.Me.AddToMatchStat(PlayerMatchStatType::LionsTamed, before.value_or(0));
        match.RunForPlayers(nullptr, {&match.Me}, "ModifyRareAttribute",
                            "'AttributeName': 'EmpowerCounter', 'NoLogForClient': true, " + fields);
        // Does without NoLogForClient, unlike the run before it, and the history must be empty all
        // the same.
        match.RunForPlayers(nullptr, {&match.Me}, "ModifyMatchStat", "'StatType': 'LionsTamed', " + fields);
        EXPECT_EQ(match.Me.QueryAttribute(RareAttributeType::EmpowerCounter).Value, after);
        EXPECT_EQ(match.Me.MatchStatValues[static_cast<size_t>(PlayerMatchStatType::LionsTamed)], after);
        EXPECT_EQ(match.History(), "");
    }
}

TEST(PlayerStateActions, ShowCountersUnlessToldOtherwise) {
    TestMatch match;
    match.RunForPlayers(nullptr, {&match.Me}, "ModifyRareAttribute",
                        "'AttributeName': 'EmpowerCounter', 'Value': {'ConstantValue': 2}");
    EXPECT_EQ(match.NewItems().queue(0).player_attribute_value(), 2);
}

TEST(IncrementShoutLevel, StopsAtTheLastAbility) {
    TestMatch match;
    // Three entries of play information make the levels 0, 1 and 2. The player starts at 0, so the
    // third run finds the last level reached and stays at 2.
    const int32_t shout = match
                              .Define({"Roar", "Action", 1, 0, 0, "",
                                       R"({"Subtypes": ["Shout"], "ActionPlayInformation": [{}, {}, {}]})"})
                              .ResourceId.Id;
    const std::string fields = "'CardReference': {'CardIdReference': " + std::to_string(shout) + "}";
    for (int32_t level : {1, 2, 2}) {
        match.RunForPlayers(nullptr, {&match.Me}, "IncrementShoutLevel", fields);
        EXPECT_EQ(match.Me.GetActionLevel(shout), level);
        // Read in each round, the last one included: a run that no longer raises the level still
        // sends an item with the level as it stands.
        const CcgRpc::HistoryQueue history = match.NewItems();
        ASSERT_EQ(history.queue_size(), 1);
        EXPECT_EQ(history.queue(0).acting_player_instance_id(), match.Me.NetId.Id);
        EXPECT_EQ(history.queue(0).affected_players_array(0).action_level_card_ids(0), shout);
        EXPECT_EQ(history.queue(0).affected_players_array(0).action_level_values(0), level);
    }
    match.RunForPlayers(nullptr, {&match.Me}, "IncrementShoutLevel",
                        "'CardReference': {'CardIdReference': " + std::to_string(match.IdOf("Spark")) + "}");
    EXPECT_EQ(match.History(), "") << "Spark is no shout";
}

TEST(ChangeLaneType, ChangesBothHalvesOfALaneAtOnce) {
    TestMatch match;
    // The Wolf was on the board before the change and belongs to the second player in the list, so
    // it shows that cards already in a lane take on its new type.
    const ServerCard& wolf = match.Put("Wolf", match.Opponent);
    match.RunForPlayers(nullptr, {&match.Me, &match.Opponent}, "ChangeLaneType", "'NewLaneType': 'Mania'");
    EXPECT_EQ(wolf.CurrentLaneType, CardLaneType::Mania);
    const CcgRpc::HistoryQueue history = match.NewItems();
    // Two players change, but the client gets one item that holds both halves of the lane.
    ASSERT_EQ(history.queue_size(), 1);
    EXPECT_EQ(history.queue(0).affected_lanes_array_size(), 2);
}

TEST(UseRing, WorksOnceATurnWhileItLasts) {
    // A value of 0 in either attribute forbids the ring, but one that was never set does not, so
    // the last two rows work.
    const struct {
        std::optional<int32_t> CanUse, UsesLeft;
        bool Works;
    } rows[] = {{1, 3, true}, {0, 3, false}, {1, 0, false}, {{}, 1, true}, {{}, {}, true}};
    for (const auto& [canUse, usesLeft, works] : rows) {
        TestMatch match;
        if (canUse)
            match.Me.SetAttribute(CanUseRing, *canUse);
        if (usesLeft)
            match.Me.SetAttribute(RingUsesLeft, *usesLeft);
        EXPECT_EQ(PlayerActions::UseRing::StaticExecute(match.State(), match.Me), works);
        EXPECT_EQ(match.Me.QueryAttribute(Mana).Value, works ? 13 : 12);
        // The bool counts as 1 when the ring was used, so 3 uses become 2. Without a set number 0
        // - 1 would be -1, and the count is held at 0.
        EXPECT_EQ(match.Me.QueryAttribute(RingUsesLeft).Value, std::max(0, usesLeft.value_or(0) - works));
        EXPECT_EQ(match.History(), works ? "SET_PLAYER_ATTRIBUTE SET_PLAYER_ATTRIBUTE MODIFY_MANA" : "");
        // A second use fails in every row, even in the first, where 2 uses are left: having used
        // the ring bars it in itself.
        EXPECT_FALSE(PlayerActions::UseRing::StaticExecute(match.State(), match.Me));
    }
}

// The fifth rune breaks at 25 health, the first at 5.
TEST(Avatars, AreDamagedByAmountOrRune) {
    // Breaking runes is damage down to where the last of them breaks: from 28 one rune takes 3,
    // down to 25, and two take 8, down to 20. Asking for 9 with 3 runes left takes the health to 0
    // and no lower. Without an amount or a number of runes nothing happens, and nothing is logged.
    const struct {
        const char* Action;
        const char* Fields;
        int32_t Runes, Before, After;
    } rows[] = {
        {"DamageAvatarOfPlayer", "'Amount': {'ConstantValue': 4}", 5, 28, 24},
        {"DamageAvatarOfPlayer", "", 5, 28, 28},
        {"BreakRunesOfPlayer", "'NumRunes': {'ConstantValue': 1}", 5, 28, 25},
        {"BreakRunesOfPlayer", "'NumRunes': {'ConstantValue': 2}", 5, 28, 20},
        {"BreakRunesOfPlayer", "'NumRunes': {'ConstantValue': 9}", 3, 14, 0},
        {"BreakRunesOfPlayer", "", 5, 28, 28},
    };
    for (const auto& [action, fields, runes, before, after] : rows) {
        TestMatch match;
        ServerCard& hero = match.Hero(match.Opponent);
        hero.CurrentHealth = before;
        match.Opponent.SetAttribute(NumRunes, runes);
        ServerCard& leech = match.Put("Leech");
        // Starts the healed hero at 1, so that there is room for all the health drained. The 8
        // damage of two runes make it 9.
        match.Hero(match.Me).CurrentHealth = 1;
        match.RunForPlayers(&leech, {&match.Opponent}, action, fields);
        EXPECT_EQ(hero.CurrentHealth, after) << action << " " << fields;
        EXPECT_EQ(match.Hero(match.Me).CurrentHealth, 1 + before - after) << "drained by the acting card";
        EXPECT_EQ(match.History(), before == after ? "" : "DAMAGE:Rival DRAIN:Hero");
    }
}

TEST(Avatars, MayBeMissing) {
    TestMatch match;
    // Takes the avatar off its board, so that the actions find a player without one.
    match.Move(match.Hero(match.Opponent), GameZoneType::Deck);
    match.History();
    LogLines log;
    for (const char* action : {"DamageAvatarOfPlayer", "BreakRunesOfPlayer"}) {
        // Carries the fields of both actions, so that neither stops early for want of a number and
        // both get as far as looking for the avatar.
        match.RunForPlayers(nullptr, {&match.Opponent}, action,
                            "'Amount': {'ConstantValue': 4}, 'NumRunes': {'ConstantValue': 4}");
        // Take hands over the lines since the last call, so each action has to write its own line,
        // with its own name in it.
        EXPECT_EQ(log.Take(), std::string("Found no avatar on the avatar board in ") + action + "\n");
    }
    EXPECT_EQ(match.History(), "");
}

TEST(HealRunes, RestoresWhatWasLost) {
    // Runes held and runes lost add up to 5 before and after. A gain of 9 on 3 runes restores the
    // 2 that were lost and no more. With none lost nothing changes and the client hears nothing.
    // SetToAVDValue makes the number the new count instead of a gain, so it may also lower it: 3
    // becomes 2, and 3 count as lost.
    const struct {
        const char* Fields;
        int32_t Before, After;
        const char* History;
    } rows[] = {
        {"'HealthGain': {'ConstantValue': 1}", 3, 4, "SET_PLAYER_ATTRIBUTE"},
        {"'HealthGain': {'ConstantValue': 9}", 3, 5, "SET_PLAYER_ATTRIBUTE"},
        {"'HealthGain': {'ConstantValue': 9}", 5, 5, ""},
        {"'HealthGain': {'ConstantValue': 2}, 'SetToAVDValue': true", 3, 2, "SET_PLAYER_ATTRIBUTE"},
    };
    for (const auto& [fields, before, after, history] : rows) {
        TestMatch match;
        match.Me.SetAttribute(NumRunes, before);
        match.Me.SetAttribute(NumRunesLost, 5 - before);
        match.RunForPlayers(nullptr, {&match.Me}, "HealRunes", fields);
        EXPECT_EQ(match.Me.QueryAttribute(NumRunes).Value, after) << fields;
        EXPECT_EQ(match.Me.QueryAttribute(NumRunesLost).Value, 5 - after) << fields;
        EXPECT_EQ(match.History(), history) << fields;
    }
}

TEST(HealRunes, StopsAtWhoeverCannotBeHealed) {
    TestMatch match;
    for (PlayerState* player : {&match.Me, &match.Opponent})
        player->SetAttribute(NumRunes, 1);
    match.Enchant(match.Hero(match.Me), {{EnchantmentAttributeModificationType::Set, NoHealing, 1}});
    // The player who cannot be healed comes first in the list, as this case is about what becomes
    // of the one behind.
    match.RunForPlayers(nullptr, {&match.Me, &match.Opponent}, "HealRunes", "'HealthGain': {'ConstantValue': 1}");
    EXPECT_EQ(match.Me.QueryAttribute(NumRunes).Value, 1);
    EXPECT_EQ(match.Opponent.QueryAttribute(NumRunes).Value, 1);
}

}  // namespace
