/*
 * Checks the helpers that interpret history items: sorting types into kinds, comparing and sharing
 * items, following which events are open, and printing a queue. Most tests write their items as
 * protobuf text and turn them into messages with Item. A header item opens an event and a footer
 * closes the innermost one, a rule that both HeaderStack and PrintAsTree follow. The last tests
 * cover attribute pairs and the lookup of card commands.
 */
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "match/protocol/CardCommand.h"
#include "match/protocol/DeprecatedHistoryItem.h"
#include "match/protocol/HeaderStack.h"
#include "match/protocol/HistoryTree.h"
#include "match/protocol/HistoryUtilities.h"
#include "match/protocol/PlayerService.pb.h"

namespace {

using namespace HistoryUtilities;
using CcgRpc::HistoryItem;

std::shared_ptr<HistoryItem> Item(const std::string& words) {
    auto item = std::make_shared<HistoryItem>();
    // A misspelt field fails the test here and prints the text, but the item is still returned and
    // the test goes on.
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(words, item.get())) << words;
    return item;
}

TEST(History, TellsKindsApartByTheirRange) {
    struct Case {
        int Type;
        std::string Kinds;
    };
    // The numbers stand on both sides of each border. Headers, for example, run from 10001 to
    // 19998, with 10000 and 19999 outside, while 20000 alone is a footer.
    const Case cases[] = {
        {0, ""},           {10, ""},          {14, ""},          {10000, ""},          {10001, "header"},
        {19998, "header"}, {19999, ""},       {20000, "footer"}, {20001, ""},          {30000, ""},
        {30001, "action"}, {39998, "action"}, {39999, ""},       {40000, ""},          {40001, "input"},
        {49998, "input"},  {49999, ""},       {50000, ""},       {50001, "condition"}, {59998, "condition"},
        {59999, ""},       {-20000, ""}};
    for (auto [number, kinds] : cases) {
        auto type = static_cast<CcgRpc::HistoryType>(number);
        // The names are joined, so a type that two checks claim would show up as something like
        // "headerfooter" and match no case.
        std::string found = std::string(IsHeader(type) ? "header" : "") + (IsFooter(type) ? "footer" : "") +
                            (IsAction(type) ? "action" : "") + (IsInputInstant(type) ? "input" : "") +
                            (IsConditional(type) ? "condition" : "");
        EXPECT_EQ(found, kinds) << number;
    }
}

TEST(History, DescribesWhatAnItemIs) {
    using Kind = DeprecatedHistoryItem::Type;
    // The defaults describe an item with neither event nor action, so a call names only what
    // differs.
    auto is = [](int number, Kind kind, HistoryEventType event = HistoryEventType::Invalid, int action = 0) {
        return DeprecatedHistoryItem::DetermineDescription(static_cast<CcgRpc::HistoryType>(number)) ==
               DeprecatedHistoryItem::Description{kind, event, static_cast<CcgRpc::HistoryType>(action)};
    };
    EXPECT_TRUE(is(10009, Kind::Header) && is(10013, Kind::Header));
    // Among these headers 10010 carries an event as well, whereas 10009 and 10013 are headers
    // without one. An action below carries its own number.
    EXPECT_TRUE(is(10010, Kind::Header, HistoryEventType::Attack));
    EXPECT_TRUE(is(30077, Kind::Action, HistoryEventType::Invalid, 30077));
    EXPECT_TRUE(is(11, Kind::FullGameState) && is(20000, Kind::Footer));
    EXPECT_TRUE(is(19999, Kind::Invalid) && is(20001, Kind::Invalid));
}

TEST(History, ComparesItemsWithTheirCardsSetAside) {
    const int cards = HistoryItem::kAffectedCardsArrayFieldNumber;
    const int players = HistoryItem::kAffectedPlayersArrayFieldNumber;
    auto one = Item("type: ACTION_DAMAGE asset_hash: 5 affected_cards_array { card_net_uid: 1 }");
    auto other = Item("type: ACTION_DAMAGE asset_hash: 5 affected_cards_array { card_net_uid: 2 }");
    // Compares with a copy made by way of text, so equality is shown to rest on content and not on
    // the same object.
    EXPECT_TRUE(AreEqual(*one, *Item(one->ShortDebugString())));
    EXPECT_FALSE(AreEqual(*one, *other));
    EXPECT_TRUE(AreEqual(*one, *other, {cards}));

    // Adds a second difference, in another field. Leaving out the cards alone no longer hides it;
    // both field numbers must be named.
    other->add_affected_players_array()->set_player_uid(1);
    EXPECT_FALSE(AreEqual(*one, *other, {cards}));
    EXPECT_TRUE(AreEqual(*one, *other, {cards, players}));

    other->set_asset_hash(6);
    EXPECT_FALSE(AreEqual(*one, *other, {cards, players}));

    // Only the item's own cards are set aside, not those of the events inside it.
    std::string state =
        "type: FULL_GAME_STATE full_game_state { history_queue { queue { affected_cards_array { card_net_uid: ";
    EXPECT_FALSE(AreEqual(*Item(state + "1 } } } }"), *Item(state + "2 } } } }"), {cards}));
}

TEST(History, SharesTheItemsOfAQueue) {
    auto queue = std::make_shared<CcgRpc::HistoryQueue>();
    queue->add_queue()->set_type(CcgRpc::ACTION_HEAL);
    auto forBoard = ShareItems(queue);
    auto forLog = ShareItems(queue);
    // Lets go of the test's own hold on the queue. The shared items must keep it alive, or the
    // reads below would touch freed memory.
    queue.reset();
    ASSERT_EQ(forBoard.size(), 1u);
    // Compares pointers: both lists refer to the same item, so a change through one is seen
    // through the other.
    EXPECT_EQ(forBoard[0], forLog[0]);
    forBoard[0]->set_asset_hash(3);
    EXPECT_EQ(forLog[0]->asset_hash(), 3);
}

TEST(History, KeepsEventsOpenUntilTheirFooter) {
    HeaderStack open;
    // Closing with nothing open returns false and is no error. A history can begin with a footer
    // whose header came earlier.
    EXPECT_FALSE(open.Close());
    auto turn = Item("type: EVENT_TURN_START");
    auto trigger = Item("type: EVENT_TRIGGER");
    open.Open(turn);
    open.Open(trigger);
    EXPECT_EQ(open.Current(), trigger);
    EXPECT_TRUE(open.Close());
    EXPECT_EQ(open.Current(), turn);

    // A state without a history queue says nothing about open events, so the turn stays open.
    open.Restore(Item("type: FULL_GAME_STATE full_game_state {}"));
    EXPECT_EQ(open.Current(), turn);

    // The first footer has nothing to close. The turn and the trigger then open, and the last
    // footer closes the trigger, which leaves one event open.
    auto state = Item(
        "type: FULL_GAME_STATE full_game_state { history_queue { queue { type: EVENT_FOOTER } "
        "queue { type: EVENT_TURN_START } queue { type: EVENT_TRIGGER } queue { type: EVENT_FOOTER } } }");
    open.Restore(state);
    // The state item itself stands for the event that is still open. What was open before is gone,
    // so a single Close empties the stack.
    EXPECT_EQ(open.Current(), state);
    EXPECT_TRUE(open.Close());
    EXPECT_EQ(open.Current(), nullptr);
}

TEST(History, PrintsItemsBelowTheirEvents) {
    CcgRpc::HistoryQueue queue;
    // The first footer closes nothing and is printed at the outermost level. The second closes the
    // trigger, so the death is printed beside it, still below the attack.
    for (const char* words :
         {"type: EVENT_FOOTER", "type: EVENT_ATTACK", "type: EVENT_TRIGGER",
          "type: ACTION_HEAL affected_cards_array { card_net_uid: 7 hunt_states { hunt_progress: [1, 2] } }",
          "type: EVENT_FOOTER", "type: ACTION_DEATH"})
        *queue.add_queue() = *Item(words);
    EXPECT_EQ(PrintAsTree(queue),
              "HistoryQueue\n"
              "  - type=EVENT_FOOTER\n"
              "  - type=EVENT_ATTACK\n"
              "    - type=EVENT_TRIGGER\n"
              "      - type=ACTION_HEAL\n"
              "        affected_cards_array card_net_uid=7\n"
              "          hunt_states hunt_progress=1,2\n"
              "    - type=ACTION_DEATH\n");
}

TEST(History, LeavesOutPairsThatFitNoTable) {
    CcgRpc::HistoryCard card;
    // Names and values are paired by position. 114 and -1 lie outside the table, and the 5 at the
    // end has no value, so 3 with 30 and 113 with 60 remain.
    for (int name : {3, 114, -1, 113, 5})
        card.add_affected_attribute_name(name);
    // The last name has none.
    for (int value : {30, 40, 50, 60})
        card.add_affected_attribute_value(value);
    std::map<int, int> taken;
    // CountOf is the number of entries and no name itself, so 113 is the largest that fits.
    enum class Table { CountOf = 114 };
    ForEachAttribute<Table>(card.affected_attribute_name(), card.affected_attribute_value(),
                            [&](Table name, int value) { taken[static_cast<int>(name)] = value; });
    EXPECT_EQ(taken, (std::map<int, int>{{3, 30}, {113, 60}}));
}

TEST(CardCommands, AreFoundByCardAndByWhatStandsForIt) {
    CcgRpc::CardCommandList list;
    auto& hidden = *list.add_valid_commands();
    hidden.set_card_net_uid(5);
    hidden.set_source_override_net_uid(8);
    hidden.set_valid_card_command_mask(static_cast<int>(CardCommand::Attack | CardCommand::StrongHint));
    // The reference to the first command stays valid here, because a repeated message field keeps
    // its elements in place when it grows.
    list.add_valid_commands()->set_card_net_uid(8);

    using namespace CardCommandStateUtilities;
    // Both commands answer to 8, the first through its override and the second through its own
    // card. The first in the list is found.
    EXPECT_EQ(FindCardCommandState(list.valid_commands(), 8), &hidden);
    // Zero is also what an unset override reads as, as in the second command, and must not count
    // as a match.
    EXPECT_EQ(FindCardCommandState(list.valid_commands(), 0), nullptr);
    EXPECT_EQ(FindCardCommandState(list.valid_commands(), 9), nullptr);
    // Attack is the one flag that is in both masks: the hint was not asked for, and the command
    // lacks EndTurn. Without a command the result is 0.
    EXPECT_EQ(LogicalAnd(&hidden, CardCommand::Attack | CardCommand::EndTurn),
              static_cast<int32_t>(CardCommand::Attack));
    EXPECT_EQ(LogicalAnd(nullptr, CardCommand::Attack), 0);
    EXPECT_EQ(static_cast<int>(CardCommand::AiMainPhasePlay), 131087);
}

}  // namespace
