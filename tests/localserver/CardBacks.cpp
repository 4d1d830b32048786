/*
 * Plays arena runs and seasons for Mia and checks which card backs she owns after claiming her
 * rewards. A back arrives in steps: a match is recorded, the run or season ends, a reward waits in
 * the list, and ClaimAll accepts it. Skipping the claim would leave HasBack false even where a
 * back was earned.
 */
#include <gtest/gtest.h>

#include "base/DateTime.h"
#include "config/modes/VersusArenaRules.h"
#include "localserver/collection/Possessions.h"
#include "localserver/matches/ArenaRuns.h"
#include "localserver/matches/RankStandings.h"
#include "tests/localserver/LocalTown.h"
#include "tests/support/localserver/Outcome.h"

using LocalServer::Possessions;

namespace {

// A reward can hold several passes, and each is accepted by the reward's id and its own index, so
// the list is flattened into one such pair per pass and sent in a single call.
void ClaimAll(LocalTown& town) {
    const JsonValue waiting = town.Call(town.Mia, EndpointType::Rewards, "list", {})["rewards"];
    JsonValue parts{JsonValue::List()};
    for (const JsonValue& reward : waiting.Items()) {
        for (const JsonValue& part : reward["rewardPasses"].Items())
            parts.Append(JsonValue().Set("rewardId", reward["rewardId"]).Set("passIndex", part["rewardPassIndex"]));
    }
    town.Call(town.Mia, EndpointType::Rewards, "acceptReward", JsonValue().Set("rewards", parts));
}

void EndSeason(LocalTown& town) {
    // The clock has to move before the rollover is asked for, as the season must be over by then.
    DateTime::AdvanceForTest(TimeSpan::FromDays(40));
    town.Call(town.Mia, EndpointType::Profile, "doSeasonRollover", {});
}

bool HasBack(LocalTown& town, const char* back) {
    return Possessions(town.Backend, town.Mia).HasItem("cardback", back);
}

}  // namespace

TEST(CardBacks, AnArenaRunWithAllWinsBringsOne) {
    LocalTown town;
    town.DraftForVersus(town.Mia);
    for (int win = 0; win < MaxVersusArenaWins_; win++) {
        // Asked before each win, the last included, and after the earlier rewards were claimed, so
        // the back can come from the final win only.
        EXPECT_FALSE(HasBack(town, "cardback_clockwork"));
        LocalServer::ArenaRuns::AddMatch(town.Backend, town.Mia, "versus", 0, LocalServer::Outcome::Won);
        ClaimAll(town);
    }
    EXPECT_TRUE(HasBack(town, "cardback_clockwork"));
}

TEST(CardBacks, ASeasonInTheArenaBringsNone) {
    LocalTown town;
    // The same steps as in the ranked test below, except for the mode.
    LocalServer::RankStandings(town.Backend, town.Mia).AddMatch("versusArenaV2", LocalServer::Outcome::Won);
    EndSeason(town);
    ClaimAll(town);
    EXPECT_FALSE(HasBack(town, "cardback_fair"));
}

TEST(CardBacks, TheFirstRankedSeasonBringsOne) {
    LocalTown town;
    LocalServer::RankStandings(town.Backend, town.Mia).AddMatch("rankedPvP", LocalServer::Outcome::Won);
    EndSeason(town);
    ClaimAll(town);
    EXPECT_TRUE(HasBack(town, "cardback_fair"));

    LocalServer::RankStandings(town.Backend, town.Mia).AddMatch("rankedPvP", LocalServer::Outcome::Won);
    EndSeason(town);
    // Read without claiming, because she owns the back already and a second one wouldn't show in
    // HasBack. The gold proves that the season did bring rewards.
    const std::string rewards = town.Call(town.Mia, EndpointType::Rewards, "list", {}).Write();
    EXPECT_NE(rewards.find("gold"), std::string::npos);
    EXPECT_EQ(rewards.find("cardback_fair"), std::string::npos) << "is already hers";
}
