/*
 * Checks the phase in which players may exchange their opening hands: what a mark and a commit do,
 * what happens when time runs out, and what a player sees who comes back. The fixture begins a
 * match on a clock that stands still, so time passes when a test advances it. Tests remember a
 * hand, send answers and then count how many of the same cards are still held. Cards change hands
 * once both players have committed or the time is over.
 */
#include <gtest/gtest.h>

#include "match/protocol/HistoryUtilities.h"
#include "tests/support/rules/TestHost.h"

using namespace std::chrono_literals;

namespace {

class Mulligans : public testing::Test {
protected:
    Mulligans() {
        // The clock has to stop before the match begins, or real time would run into the 45
        // seconds of the mulligan.
        MonotonicClock::StandStillForTest();
        Host.Begin();
    }
    CardList HandOf(const TestHost::Player& player) {
        return Host.Match.CardCatalog->GatherCardsInZone(player.State->NetId, GameZoneName::Hand);
    }
    // The cards to send back travel as discards of the decision. MULLIGAN marks them,
    // MULLIGAN_COMMIT closes the choice.
    void Answer(TestHost::Player& player, CcgRpc::DecisionType type, const CardList& cards) {
        CcgRpc::Decision decision = MakeDecision(type);
        for (const ServerCard* card : cards)
            decision.add_discard_card_net_uids(card->NetUid.Id);
        Host.Send(player, decision);
    }
    void ComeBack() {
        Host.Ann.Connection = std::make_shared<LocalConnection>();
        Host.Match.Connect(Host.Ann.Key, Host.Ann.Connection, "Ann");
        Host.Step();
    }
    // How many of these the player still holds.
    int64_t CountKept(const TestHost::Player& player, const CardList& hand) {
        const CardList now = HandOf(player);
        return std::ranges::count_if(hand, [&](const ServerCard* card) { return std::ranges::count(now, card) > 0; });
    }

    TestHost Host{{.Properties = "'MulliganTimeInSeconds': 45, 'MainPhaseTimeInSeconds': 75"}};
};

}  // namespace

TEST_F(Mulligans, PlayersChangeTheirHands) {
    const CardList mine = HandOf(Host.Ann), others = HandOf(Host.Ben);
    ASSERT_EQ(mine.size(), 3);
    EXPECT_TRUE(Host.Ann.List.is_mulligan_phase() && Host.Ben.List.is_mulligan_phase());
    // Nobody can send back what the other player holds.
    Answer(Host.Ann, CcgRpc::MULLIGAN_COMMIT, {mine[0], mine[1], others[0]});
    // A commit is final.
    Answer(Host.Ann, CcgRpc::MULLIGAN, {mine[2]});
    // Ann's commit changes nothing yet, because Ben has not answered.
    EXPECT_EQ(CountKept(Host.Ann, mine), 3);
    Answer(Host.Ben, CcgRpc::MULLIGAN_COMMIT, {});
    Host.Step();
    EXPECT_FALSE(Host.Ann.List.is_mulligan_phase());
    // Ann has drawn a card for her first turn.
    EXPECT_EQ(HandOf(Host.Ann).size(), 4);
    // The third card was named after the commit, so it must still be there.
    EXPECT_EQ(CountKept(Host.Ann, {mine[2]}), 1);
    EXPECT_EQ(CountKept(Host.Ben, others), 3);
    // Ben is told that Ann has exchanged cards.
    EXPECT_EQ(Host.Ben.Find(CcgRpc::ACTION_DISCARD_FOR_MULLIGAN)->acting_player_instance_id(),
              Host.Ann.State->NetId.Id);
}

TEST_F(Mulligans, TimeTakesWhatWasMarked) {
    const CardList mine = HandOf(Host.Ann);
    Answer(Host.Ann, CcgRpc::MULLIGAN, {mine[0]});
    Answer(Host.Ann, CcgRpc::MULLIGAN, mine);
    // Slow connections have two seconds more.
    MonotonicClock::AdvanceForTest(46s);
    Host.Step();
    EXPECT_EQ(Host.Ann.State->MulliganState, PlayerMulliganState::Mulligan_Draw);
    MonotonicClock::AdvanceForTest(1s);
    Host.Step(2);
    EXPECT_TRUE(Host.Ann.IsAsked());
    EXPECT_FALSE(Host.Ann.List.is_mulligan_phase());
    // At least one card has gone although Ann never committed, so marks alone are enough when time
    // runs out.
    EXPECT_LT(CountKept(Host.Ann, mine), 3);
}

TEST_F(Mulligans, ShowsTheAvatarsToWhoComesBack) {
    ComeBack();
    // The start event tells the two cases apart by its asset hash: the returning player gets the
    // value without intro, the other keeps -1.
    EXPECT_EQ(Host.Ann.Find(CcgRpc::EVENT_GAME_START)->asset_hash(), HistoryUtilities::StartWithoutIntro);
    EXPECT_EQ(Host.Ben.Find(CcgRpc::EVENT_GAME_START)->asset_hash(), -1);
}

TEST(MulliganOfTheComputer, LeavesTheAnswerToAPersonWhenSwitchedOff) {
    TestHost host({.Types = {PlayerType::AiOpponent, PlayerType::AiOpponent}, .Properties = "", .Deck = "Mammoth"});
    // This comes before the match begins, so that the computer cannot answer first. Both commits
    // below name no card, so a discard could come from the computer alone.
    host.Match.SetDisableAi(true);
    host.Begin();
    for (TestHost::Player* player : {&host.Ann, &host.Ben})
        host.Send(*player, MakeDecision(CcgRpc::MULLIGAN_COMMIT));
    EXPECT_EQ(host.Ann.State->MulliganState, PlayerMulliganState::Mulligan_Complete);
    EXPECT_FALSE(host.Ann.Find(CcgRpc::ACTION_DISCARD_FOR_MULLIGAN));
}

TEST_F(Mulligans, WhoComesBackChoosesAnew) {
    const CardList mine = HandOf(Host.Ann);
    Answer(Host.Ann, CcgRpc::MULLIGAN_COMMIT, {});
    ComeBack();
    // Coming back reopens the choice, so this second commit counts although the first one was
    // already sent.
    Answer(Host.Ann, CcgRpc::MULLIGAN_COMMIT, mine);
    Answer(Host.Ben, CcgRpc::MULLIGAN_COMMIT, {});
    EXPECT_LT(CountKept(Host.Ann, mine), 3);
}

TEST_F(Mulligans, WhoComesBackAndAnswersNothingGetsWhatWasCommitted) {
    const CardList mine = HandOf(Host.Ann);
    Answer(Host.Ann, CcgRpc::MULLIGAN_COMMIT, mine);
    // Returning twice shows that the commit is still remembered after a second new connection.
    ComeBack();
    ComeBack();
    Answer(Host.Ben, CcgRpc::MULLIGAN_COMMIT, {});
    EXPECT_EQ(CountKept(Host.Ann, mine), 3) << "the choice is open as long as there is time";
    MonotonicClock::AdvanceForTest(47s);
    Host.Step(2);
    EXPECT_LT(CountKept(Host.Ann, mine), 3);
}

TEST_F(Mulligans, IsNotToldAgainToWhoComesBackRightAfterIt) {
    Answer(Host.Ann, CcgRpc::MULLIGAN_COMMIT, HandOf(Host.Ann));
    Answer(Host.Ben, CcgRpc::MULLIGAN_COMMIT, {});
    Host.Ann.NewTypes();
    ComeBack();
    const std::string types = Host.Ann.NewTypes();
    // The space after the name makes sure that more follows the game state. The search for
    // "MULLIGAN" covers any type with that word in it.
    EXPECT_TRUE(types.starts_with("FULL_GAME_STATE ")) << types;
    EXPECT_EQ(types.find("MULLIGAN"), std::string::npos) << types;
    EXPECT_NE(types.find("EVENT_TURN_START"), std::string::npos) << types;
}

TEST_F(Mulligans, PlayersGetOnlyTheirOwnLists) {
    for (const TestHost::Player* player : {&Host.Ann, &Host.Ben}) {
        // An item without a command list may be about either player. One with a list has to belong
        // to the player who received it.
        for (const CcgRpc::HistoryItem& item : player->History.queue())
            EXPECT_TRUE(!item.has_card_command_item() || item.acting_player_instance_id() == player->State->NetId.Id);
    }
}
