/*
 * Feeds hand-written history items to a running match and compares the steps they turn into,
 * written as short text. History builds the message, the table is told of it, and TakeQueue
 * empties the board's queue before anything in it is played. The last test sends damaged items
 * instead, then cuts the connection and checks that the match goes on without differences.
 */
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "tests/support/app/TestTable.h"

namespace {

// "EVENT_PLAY_CARD; ACTION_BUFF affected_cards_array {card_net_uid: 1}"
CcgRpc::HistoryQueue History(const std::string& items) {
    CcgRpc::HistoryQueue history;
    // Each piece follows "type: ", so its first word must be an enum name or number and the rest
    // fields in protobuf text format. Every semicolon splits, so none may stand inside an item.
    for (const std::string& item : Text::Split(items, ';'))
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString("asset_hash: -1 type: " + item, history.add_queue()));
    return history;
}

// Takes what waits to be played: "CardBuff 1 2 + SetHandAndDeckCounts, TurnEnd".
std::string TakeQueue() {
    std::vector<std::string> steps;
    // The exchange leaves the board's queue empty, which lets the rows of a test share one table
    // without seeing each other's steps.
    for (const auto& first : std::exchange(TestTable::Board().ActionSequenceQueue, {})) {
        std::vector<std::string> chain;
        // Follows the links from a queued sequence to those that hang on it; these are joined by a
        // plus, while separate queue entries are joined by commas.
        for (auto instance = first; instance; instance = instance->LinkedStateUpdateSequence) {
            // Cuts eight characters without comparing them, so SequenceCardBuff becomes CardBuff;
            // a class name shorter than that would make substr throw.
            chain.push_back(instance->SequenceTemplate->GetClass().Name().substr(std::strlen("Sequence")));
            if (const auto& item = instance->MatchLogData->ActionData) {
                for (const CcgRpc::HistoryCard& card : item->affected_cards_array())
                    chain.back() += Format(" {0}", card.card_net_uid());
            }
        }
        steps.push_back(Text::Join(chain, " + "));
    }
    return Text::Join(steps, ", ");
}

}  // namespace

TEST(Translation, MergesAndChainsItems) {
    const std::string one = " affected_cards_array {card_net_uid: 901}",
                      two = " affected_cards_array {card_net_uid: 902}";
    // Two buffs become one step naming both cards, but a differing actor keeps them apart, and
    // damage stays apart even without one. Moves merge too, until the second names 901 again. A
    // rare attribute before the heal gets its own step, while those after it are linked to the
    // heal.
    const struct {
        std::string Actions;
        const char* Steps;
    } cases[] = {
        {"ACTION_BUFF" + one + "; ACTION_BUFF" + two, "CardBuff 901 902"},
        {"ACTION_BUFF" + one + "; ACTION_BUFF actor_card_net_uid: 5" + two, "CardBuff 901, CardBuff 902"},
        {"ACTION_DAMAGE" + one + "; ACTION_DAMAGE" + two, "CardDamage 901, CardDamage 902"},
        {"ACTION_MOVE_CARDS" + one + "; ACTION_MOVE_CARDS" + two, "MoveCards 901 902"},
        {"ACTION_MOVE_CARDS" + one + "; ACTION_MOVE_CARDS" + two + one, "MoveCards 901, MoveCards 902 901"},
        {"ACTION_BUFF" + one + "; ACTION_BUFF affected_players_array {}" + two,
         "CardBuff 901 902 + SetHandAndDeckCounts"},
        {"ACTION_SET_CARD_RARE_ATTRIBUTE; ACTION_HEAL; ACTION_SET_CARD_RARE_ATTRIBUTE; "
         "ACTION_SET_PLAYER_RARE_ATTRIBUTE",
         "SetCardRareAttribute, CardHeal + SetCardRareAttribute + SetPlayerRareAttribute"},
        // Only the footer of a header with a sequence of its own hands over what was collected.
        {"ACTION_HEAL; EVENT_USE_RING; EVENT_FOOTER; ACTION_SET_CARD_RARE_ATTRIBUTE",
         "CardHeal + SetCardRareAttribute"},
        {"ACTION_HEAL; EVENT_SET_TURN_CONTROL; EVENT_FOOTER; ACTION_SET_CARD_RARE_ATTRIBUTE",
         "CardHeal, SetTurnControl, SetCardRareAttribute"},
        {"ACTION_DEATH; ACTION_LOG_CARD_DEATH", ""},
    };
    TestTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    for (const auto& row : cases) {
        // The enclosing EVENT_USE_RING adds no step of its own, so the expected text holds only
        // what the row's items produce.
        table.Tell(History("EVENT_USE_RING; " + row.Actions + "; EVENT_FOOTER"));
        EXPECT_EQ(TakeQueue(), row.Steps) << row.Actions;
    }
}

TEST(Translation, ReportsItemsOutsideOfEventsButNotFootersOfAFullState) {
    TestTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    // The attack inside the full state's own history must not become a step, and the footer after
    // it must not be reported although no event was opened.
    table.Tell(History("FULL_GAME_STATE full_game_state {history_queue {queue {type: EVENT_ATTACK}}}; EVENT_FOOTER"));
    EXPECT_EQ(TakeQueue(), "FullGameState");
    EXPECT_EQ(table.TakeErrors(), std::vector<std::string>());

    // With no header before them both items are dropped, and each is reported exactly once.
    table.Tell(History("ACTION_DAMAGE; EVENT_FOOTER"));
    EXPECT_EQ(TakeQueue(), "");
    const std::vector<std::string> errors = table.TakeErrors();
    EXPECT_EQ(std::ranges::count(errors, "Actions must always follow a valid header: ActionDamage"), 1);
    EXPECT_EQ(std::ranges::count(errors, "Footers must always follow a valid header: EventFooter"), 1);
}

// Every type, bare and with nonsense, and on a card that is there.
TEST(DamagedHistory, NeverStopsTheMatch) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Deck = "kettle_ram"}) && table.PlayToTurn(2));
    const std::string nonsense =
        " acting_player_instance_id: 77 actor_card_net_uid: -3 player_attribute_name: 9999 player_attribute_value: "
        "-2000000000"
        " mechanic_type: 9999 acting_lane_index: 9 use_acting_lane: true test_subtype: -1"
        " affected_players_array {player_uid: 5 action_level_card_ids: [1, 2] action_level_values: 1}"
        " affected_lanes_array {lane_index: 7 lane_type: 999} match_intro_lanes {lane_type: -1}"
        " input_visualization {emote_type: 99 drag_lane_index: 5} full_game_state {player_states {}}";
    // Doubled braces come out of Format as single ones; only {0} and {1} are filled in.
    auto card = [](int32_t uid, int32_t zone) {
        return Format(
            " affected_cards_array {{card_net_uid: {0} card_id: 12345 is_full_state: true affected_attribute_name: "
            "[-1, 9999, 24]"
            " affected_attribute_value: [1, 2] affected_rare_attribute_name: 9999 affected_rare_attribute_value: 1"
            " current_position {{owning_player_uid: 1 game_zone_name: {1} lane_index: 9 position_index: -7}}}}",
            uid, zone);
    };

    // Of the types that don't exist, one in each range.
    auto isUnknownExample = [](int type) { return type % 10000 == 777; };
    for (int type = 1; type < CcgRpc::CONDITION_LAST; type++) {
        // These two types would end the match that all later types still need.
        const bool endsMatch = type == CcgRpc::EVENT_GAME_END || type == CcgRpc::EVENT_KICKED_FROM_GAME;
        if (endsMatch || (!CcgRpc::HistoryType_IsValid(type) && !isUnknownExample(type)))
            continue;
        SCOPED_TRACE(type);
        // Asked anew for each type, because the items sent before may have changed which cards
        // exist.
        const int32_t held = TestTable::Board().GatherAllCards().back()->NetUid().Id;
        // Each type is sent three times: bare, with nonsense and two made-up cards, and with a
        // card that exists. For type 777 the made-up cards are -9 in zone 99 and 1677 in a zone
        // within the enum's count.
        for (const std::string& fields :
             {std::string(),
              nonsense + card(-9, 99) + card(900 + type, type % static_cast<int32_t>(GameZoneName::CountOf)),
              card(held, 1)})
            table.Tell(History(Format("EVENT_PLAY_CARD; {0}{1}; EVENT_FOOTER", type, fields)));
        ASSERT_TRUE(table.UntilShown());
    }

    // After the cut the match must ask the player again, and the turn that follows must be
    // playable.
    table.CutConnection();
    ASSERT_TRUE(table.UntilAsked());
    // Discards the errors gathered so far, since this test doesn't judge what damaged items
    // report.
    table.TakeErrors();
    ASSERT_TRUE(table.PlayToTurn(3));
    EXPECT_EQ(table.Differences(), std::vector<std::string>());
}
