/*
 * Checks how much time a player has left and when clients are told of it. Turn states lie on a
 * stack, and the time asked for is that of the topmost one, so the tests push and pop states and
 * move a standing clock by hand. Since no real time passes, the expected values are exact to the
 * millisecond. Other tests go through whole host steps, where time running out ends the turn and
 * messages go out to the players.
 */
#include <gtest/gtest.h>

#include "tests/support/rules/TestHost.h"

using namespace std::chrono_literals;

namespace {

// The expected values build on these: 60000 for a turn, 20000 for an interrupt and 15000 under
// penalty. Without a mulligan the first turn starts right away.
constexpr const char* Times =
    "'MulliganDisabled': true, 'MainPhaseTimeInSeconds': 60, 'InterruptTimeInSeconds': 20, "
    "'UnderPenaltyTimeInSeconds': 15";

class TurnTimers : public testing::Test {
protected:
    // The clock is stopped before the match begins, so the first turn starts at a moment that the
    // tests can count from.
    TurnTimers() {
        MonotonicClock::StandStillForTest();
        Host.Begin();
    }
    TurnState& Top() { return *Host.Match.GetTopTurnState(); }
    // Ask for Top() again after each push or pop, because a reference taken earlier may no longer
    // belong to the topmost state.
    TurnState& Push(int32_t seat) {
        TurnState state;
        state.ActivePlayerIndex = seat;
        state.Phase = TurnPhase::Interrupt;
        Host.Match.PushTurnState(std::move(state));
        return Top();
    }
    int32_t Remaining(bool includeLatencySlop = false) {
        return Host.Match.GetTimeRemainingMilliseconds(Top(), includeLatencySlop);
    }
    // In the next step.
    bool IsTimeTold() {
        // Only what is new since the last look counts, so a second call without a further message
        // gives false.
        Host.Step();
        return Host.Ann.NewTypes().find("TURN_TIMER_UPDATE") != std::string::npos;
    }

    TestHost Host{{.Properties = Times}};
};

}  // namespace

TEST_F(TurnTimers, OnePlayerHasOneClock) {
    MonotonicClock::AdvanceForTest(4s);
    EXPECT_EQ(Remaining(), 56000);
    // Seat 0 interrupts its own turn and gets no fresh 20 seconds: 60 - 4 - 10 leaves 46, and the
    // same clock still runs after the pop.
    Push(0);
    MonotonicClock::AdvanceForTest(10s);
    EXPECT_EQ(Remaining(), 46000);
    Host.Match.PopTurnState();
    EXPECT_EQ(Remaining(), 46000);
}

TEST_F(TurnTimers, BonusGoesToTheOtherPlayerAndBack) {
    Top().BonusMillisecondsLeft = 4000;
    Top().NextPlayerBonusMilliseconds = 2000;
    // The other player gets both amounts, 4000 + 2000, on top of the 20000 for an interrupt, which
    // makes 26000. The state below keeps its own numbers for when it is on top again.
    Push(1);
    EXPECT_EQ(Top().BonusMillisecondsLeft, 6000);
    EXPECT_EQ(Remaining(), 26000);
    Host.Match.PopTurnState();
    EXPECT_EQ(Top().BonusMillisecondsLeft, 4000);
    EXPECT_EQ(Top().NextPlayerBonusMilliseconds, 2000);
    // What is left at the end of the turn is the other one's.
    Host.Match.PopTurnState();
    Push(1);
    EXPECT_EQ(Top().BonusMillisecondsLeft, 6000);
}

TEST_F(TurnTimers, WhoeverSleptHasLessTime) {
    // The extra 5000 count under penalty as well, so 15000 + 5000 remain, and the allowance for
    // latency adds another 2000.
    Top().TotalTurnMillisecondsAllowed += 5000;
    Host.Ann.State->TimerPenalty = true;
    EXPECT_EQ(Remaining(), 20000);
    constexpr bool IncludesLatencySlop = true;
    EXPECT_EQ(Remaining(IncludesLatencySlop), 22000);
}

TEST_F(TurnTimers, WhoeverStaysAwayMayComeBackIntoEachTurn) {
    Host.Ben.Connection->IsConnected = false;
    Host.Pass(Host.Ann);
    // The full 60 seconds and 2 for latency, after which the turn of the absent player ends.
    MonotonicClock::AdvanceForTest(62s);
    Host.Step();
    EXPECT_EQ(Host.Match.CurrentPlayer, Host.Ann.State);

    Host.Pass(Host.Ann);
    Host.Step();
    // Having let one turn run out, Ben has 15 seconds in this one. He returns after 14 and plays
    // on with the last one.
    EXPECT_EQ(Host.Ann.Find(CcgRpc::TURN_TIMER_UPDATE)->time_remaining_milliseconds_update(), 15000);
    MonotonicClock::AdvanceForTest(14s);
    Host.Step();
    Host.Ben.Connection = std::make_shared<LocalConnection>();
    Host.Match.Connect(Host.Ben.Key, Host.Ben.Connection, "Ben");
    Host.Step();
    EXPECT_EQ(Host.Match.CurrentPlayer, Host.Ben.State);
    EXPECT_EQ(Host.Ben.Find(CcgRpc::CARD_COMMAND_LIST)->time_remaining_milliseconds_update(), 1000);
}

TEST_F(TurnTimers, ClientsHearWhenTimeRunsOut) {
    // Clears what came with the start of the match, so that the checks below see new messages
    // only.
    Host.Ann.NewTypes();
    MonotonicClock::AdvanceForTest(30s);
    EXPECT_FALSE(IsTimeTold());
    // At 30 seconds left nothing is said, at 25 the clients hear of it, and the next step does not
    // repeat it.
    MonotonicClock::AdvanceForTest(5s);
    EXPECT_TRUE(IsTimeTold());
    const CcgRpc::HistoryItem& update = *Host.Ann.Find(CcgRpc::TURN_TIMER_UPDATE);
    EXPECT_EQ(update.time_remaining_milliseconds_update(), 25000);
    EXPECT_EQ(update.initial_allowed_milliseconds_update(), 60000);
    EXPECT_FALSE(IsTimeTold());

    // Then the turn is over, after a moment for the slow.
    MonotonicClock::AdvanceForTest(26s);
    Host.Step();
    EXPECT_EQ(Host.Match.CurrentPlayer, Host.Ann.State);
    // Makes 62 seconds in all. At 61 the turn was still Ann's, because 2 seconds are granted for
    // latency.
    MonotonicClock::AdvanceForTest(1s);
    Host.Step();
    EXPECT_EQ(Host.Match.CurrentPlayer, Host.Ben.State);
}

TEST_F(TurnTimers, BonusEndsWhenThePlayerTakesOver) {
    const int32_t list = Host.Ann.List.list_uid();
    Top().BonusMillisecondsLeft = 5000;
    Top().TotalTurnMillisecondsAllowed += 5000;
    auto takeOver = [&](const TestHost::Player& player, int32_t commandUid) {
        CcgRpc::Interrupt interrupt;
        interrupt.set_type(CcgRpc::CONTROL_STARTED);
        interrupt.set_command_uid(commandUid);
        Host.Match.OnInterrupt(interrupt, player.State->NetId);
    };
    // Neither the wrong player nor the wrong list uid ends the bonus, so 60000 + 5000 remain until
    // Ann answers with the uid of her own list.
    takeOver(Host.Ben, list);
    takeOver(Host.Ann, list + 1);
    EXPECT_EQ(Remaining(), 65000);
    takeOver(Host.Ann, list);
    EXPECT_EQ(Remaining(), 60000);
    EXPECT_TRUE(IsTimeTold());
}

TEST(TurnTimer, StandsStillAmongFriendsAndAgainstTheComputer) {
    for (MatchType type : {MatchType::Challenge, MatchType::Solo}) {
        const bool isSolo = type == MatchType::Solo;
        TestHost host({.Types = {PlayerType::Normal, isSolo ? PlayerType::AiOpponent : PlayerType::Normal},
                       .Properties = Times,
                       .MatchType = type});
        host.Begin();
        const CcgRpc::HistoryItem* list = host.Ann.Find(CcgRpc::CARD_COMMAND_LIST);
        // Stops here if there is no list, since the next line follows the pointer.
        ASSERT_TRUE(list);
        EXPECT_FALSE(list->time_remaining_milliseconds_update());
    }
}
