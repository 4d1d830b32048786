/*
 * Plays through the search for an opponent with two players, Mia and Ben, on a backend whose clock
 * the tests move. A test asks for a match in some mode, lets seconds pass and then looks at who
 * sits opposite: Ben, the computer or nobody yet. The fixture decides who counts as connected, and
 * that decides how long a search lasts. Denying to rejoin ends Mia's match, so tests with several
 * matches do it before they ask again. Results are read from her account, and her status through
 * Ben's eyes.
 */
#include <gtest/gtest.h>

#include <set>

#include "base/DateTime.h"
#include "config/modes/RankLadders.h"
#include "config/modes/VersusArenaRules.h"
#include "localserver/matches/EventRuns.h"
#include "localserver/social/Presence.h"
#include "services/core/social/Presence.h"
#include "tests/localserver/LocalTown.h"

using enum MatchMode;
using enum MatchType;

namespace {

// Mia asks for matches against others.
class Rivals : public LocalTown, public testing::Test {
protected:
    // Asked anew at each call, so a test can connect or disconnect Ben in the middle by setting
    // IsBenHere. Mia is connected throughout.
    Rivals() {
        Backend.IsConnected = [this](const std::string& ouid) { return ouid == Mia || IsBenHere; };
    }
    // Both players buy their entry and take the event's first deck. It has to come before an event
    // match is asked for, and it moves the clock, so tests call it first.
    void EnterEventAgainstPeople() {
        // Matches are played from Friday on.
        DateTime::AdvanceForTest(DateTime::FromDate(2027, 1, 8) - DateTime::UtcNow());
        LocalServer::EventRuns::ChooseKind(Backend, "weekend");
        for (const std::string& ouid : {Mia, Ben}) {
            const JsonValue event = Call(ouid, EndpointType::Events, "fetch", {})["eventDescription"];
            const JsonValue entry = JsonValue()
                                        .Set("eventId", event["eventId"])
                                        .Set("purchaseType", "gold")
                                        .Set("deckTypeHash", event["explicitDecks"][size_t{0}]);
            Call(ouid, EndpointType::Events, "purchaseEvent", entry);
            Call(ouid, EndpointType::Events, "selectExplicitDeck", entry);
        }
    }
    // The answer to a rejoin names the match in which the player has a seat. HaveMet relies on the
    // match id being empty while there is none.
    JsonValue SeatOf(const std::string& ouid) {
        return Call(ouid, EndpointType::Matching, "rejoin", {})["gameReadyPlayerClient"];
    }
    bool HaveMet() {
        const std::string match = SeatOf(Mia)["matchId"].AsText();
        // Two players without a match have equal, empty ids, hence the first condition.
        return !match.empty() && SeatOf(Ben)["matchId"].AsText() == match;
    }
    // What Ben reads about Mia, whose client tells that she is in a match on the ladder.
    Presence::UserPresence StatusForBen() {
        using enum Presence::UserPresence;
        // The status travels as JSON text inside JSON: it is written to a string here and parsed
        // again from what Ben is told.
        Call(Mia, EndpointType::Beam, "presence/v1/presence",
             JsonValue().Set("custom_data", JsonValue().Set("Status", static_cast<int>(vsmatch)).Write()));
        const JsonValue told = LocalServer::Presence::Describe(Backend, Mia, Ben)["status_info"][size_t{0}];
        return static_cast<Presence::UserPresence>(JsonValue::Parse(told["custom_data"].AsText())["Status"].AsInt());
    }

    bool IsBenHere = false;
};

}  // namespace

TEST_F(Rivals, WhoeverIsAloneSoonPlaysTheComputer) {
    EnterEventAgainstPeople();
    DraftForVersus(Mia);
    for (MatchMode mode : {PracticeBattle, VersusBattle, VersusArena, EventBattle}) {
        ASSERT_EQ(Ask(Mia, Multi, mode), ResultCode::Ok) << ToString(mode);
        // Four seconds are too few and six are enough for a player who is alone.
        Wait(4);
        EXPECT_FALSE(Backend.HasFoundNobody(Mia));
        Wait(2);
        ASSERT_TRUE(Backend.HasFoundNobody(Mia));
        Visitor mia(SeatOf(Mia));
        // The comma lets the backend work before each look at whether the match has begun; without
        // Update it would not get on.
        ASSERT_TRUE(Client.RunUntil([&] { return Backend.Update(), mia.HasBegun(); }));
        const auto& players = mia.Intro.match_intro_players();
        const auto computer = std::ranges::find(players, false, &CcgRpc::HistoryPlayerDescription::is_human);
        ASSERT_NE(computer, players.end());
        EXPECT_NE(computer->ai_opponent_id(), 0);
        // On the ladder and in the versus arena the computer shows rank 12, in practice and in the
        // event 0.
        EXPECT_EQ(computer->rank(), mode == VersusBattle || mode == VersusArena ? 12 : 0);
        EXPECT_EQ(computer->legendrank(), RankLadders::NoPosition);
        // Gives the match up, which counts as a loss below, and frees Mia for the next mode.
        Call(Mia, EndpointType::Matching, "rejoindeny", {});
        Wait(1);
    }
    const LocalServer::Account& account = Backend.AccountOf(Mia);
    EXPECT_EQ(account.ranks.at("rankedPvP").losses, 1);
    EXPECT_EQ(account.ranks.at("versusArenaV2").losses, 1);
    EXPECT_EQ(account.arenas.at("versus").matches.front().losses, 1);
    EXPECT_EQ(account.event.runs.back().losses, 1);
}

TEST_F(Rivals, TheComputerIsSomebodyElseInEachMatchOfAVersusRun) {
    DraftForVersus(Mia);
    // A set, so an opponent met twice would leave it smaller than the number of matches.
    std::set<int32_t> met;
    for (int match = 0; match < MaxVersusArenaWins_; match++) {
        ASSERT_EQ(Ask(Mia, Multi, VersusArena), ResultCode::Ok);
        Wait(6);
        Visitor mia(SeatOf(Mia));
        ASSERT_TRUE(Client.RunUntil([&] { return Backend.Update(), mia.HasBegun(); }));
        for (const CcgRpc::HistoryPlayerDescription& player : mia.Intro.match_intro_players()) {
            if (!player.is_human())
                met.insert(player.ai_opponent_id());
        }
        Call(Mia, EndpointType::Matching, "rejoindeny", {});
        Wait(1);
        // Losses would soon end the run.
        LocalServer::ArenaMatch& results = Backend.ChangeAccount(Mia).arenas["versus"].matches.front();
        // Turns the loss just suffered into a win: 0 wins and 1 loss become 1 and 0. The run thus
        // goes on, and each match is played at one more win than the last.
        results.wins += std::exchange(results.losses, 0);
    }
    EXPECT_EQ(met.size(), MaxVersusArenaWins_);
}

TEST_F(Rivals, PeopleComeFirst) {
    IsBenHere = true;
    EnterEventAgainstPeople();
    for (const std::string& ouid : {Mia, Ben})
        DraftForVersus(ouid);
    for (MatchMode mode : {PracticeBattle, VersusArena, EventBattle, VersusBattle}) {
        // In the last second the computer would sit down.
        for (int second : {3, 10, 29, 30}) {
            EXPECT_EQ(Ask(Mia, Multi, mode), ResultCode::Ok);
            // With Ben connected the computer holds back much longer than the six seconds of a
            // lone player: in the last round nobody has been found after 29 s.
            Wait(second - 1);
            EXPECT_FALSE(Backend.HasFoundNobody(Mia));
            // Ben asks at the full number of seconds, 30 in the last round, and must still come
            // before the computer.
            Client.SetClocksForward(1);
            EXPECT_EQ(Ask(Ben, Multi, mode), ResultCode::Ok);
            Backend.Update();
            EXPECT_TRUE(HaveMet()) << ToString(mode) << " after " << second << " s";
            EXPECT_EQ(StatusForBen(), Presence::UserPresence::vsmatch);
            Call(Mia, EndpointType::Matching, "rejoindeny", {});
        }
    }
}

TEST_F(Rivals, WhoeverHasLostTheLineIsWaitedFor) {
    IsBenHere = true;
    // Made by hand because the reservation is needed again: Ben refreshes the same one after his
    // return.
    JsonValue ben = Call(Ben, EndpointType::Matching, "reserve", {});
    ben.Set("deckId", 1).Set("matchType", static_cast<int>(Multi)).Set("matchMode", static_cast<int>(VersusBattle));
    Call(Ben, EndpointType::Matching, "add", ben);
    IsBenHere = false;
    Wait(1);
    EXPECT_EQ(Ask(Mia, Multi, VersusBattle), ResultCode::Ok);
    // Eleven seconds without Ben in all. Had the computer taken the seat meanwhile, HaveMet would
    // fail at the end.
    Wait(10);
    IsBenHere = true;
    Call(Ben, EndpointType::Matching, "refresh", ben);
    Wait(1);
    EXPECT_TRUE(HaveMet());
}

TEST_F(Rivals, AMatchThatThePlayerNeverJoinsHasNoResult) {
    EXPECT_EQ(Ask(Mia, Multi, VersusBattle), ResultCode::Ok);
    Wait(6);
    EXPECT_TRUE(Backend.HasFoundNobody(Mia));
    // No Visitor takes Mia's seat, so after two minutes the match has to be gone without a trace.
    Wait(120);
    EXPECT_FALSE(Backend.HasMatches());
    const LocalServer::Account& account = Backend.AccountOf(Mia);
    // The sum is 0 just when all three are empty.
    EXPECT_EQ(account.ranks.size() + account.stats.size() + account.rewards.size(), 0u);
}

TEST_F(Rivals, NobodyBringsAnOpponentFromElsewhereToTheLadder) {
    DraftForVersus(Mia);
    // A copy of the drafted run serves as a solo run, whose first match is then given an easy
    // scenario.
    Backend.ChangeAccount(Mia).arenas["solo"] = Backend.AccountOf(Mia).arenas.at("versus");
    const int32_t easy = UniqueResourceId::FromName("first_lesson").Id;
    Backend.ChangeAccount(Mia).arenas["solo"].matches = {{.scenarioTypeHash = easy}, {}};
    JsonValue request = Call(Mia, EndpointType::Matching, "reserve", {});
    request.Set("deckId", 1);
    // One reservation is added twice, first for the solo arena and then for the ladder. The match
    // must follow the second request and not keep the scenario of the first.
    for (const auto& [type, mode] : {std::pair(Solo, SoloArena), {Multi, VersusBattle}}) {
        request.Set("matchType", static_cast<int>(type)).Set("matchMode", static_cast<int>(mode));
        EXPECT_EQ(ResultOf(Mia, EndpointType::Matching, "add", request), ResultCode::Ok);
    }
    Wait(6);
    Visitor mia(SeatOf(Mia));
    ASSERT_TRUE(Client.RunUntil([&] { return Backend.Update(), mia.HasBegun(); }));
    EXPECT_NE(mia.Welcomes.at(0)->scenario_id(), easy);
}

TEST_F(Rivals, FriendsLookForNobodyBesideTheComputer) {
    EXPECT_EQ(Ask(Mia, Multi, VersusBattle), ResultCode::Ok);
    Wait(6);
    EXPECT_TRUE(Backend.HasMatches());
    // Her client says vsmatch, as in PeopleComeFirst, but against the computer Ben is told
    // inmatch.
    EXPECT_EQ(StatusForBen(), Presence::UserPresence::inmatch);
}
