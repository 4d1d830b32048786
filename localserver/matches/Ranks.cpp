/*
 * Keeps an account's ranks on two ladders in the backend's "accounts" state, and turns them into
 * season rewards and answers for clients. Ranks count down from 12 to 1. Reads go through
 * StandingOn, which fills in a standing for a ladder not played yet; writes go through Change,
 * which stores that standing first. The stored season stays at its old month until BeginSeason
 * adds the reward and moves the ranks back, so matches added before that call still count for the
 * old season.
 */
#include "localserver/matches/Ranks.h"

#include <algorithm>

#include "base/DateTime.h"
#include "localserver/progress/PendingRewards.h"

namespace LocalServer {

namespace {

constexpr std::string_view Ladders[] = {"rankedPvP", "versusArenaV2"};
constexpr int64_t LowestRank = 12;
constexpr int64_t HighestRank = 1;
constexpr int64_t StarsPerRank = 4;

// "2031-05"
std::string SeasonOf(DateTime time) {
    // The size of the literal includes its closing null, so 8 - 1 keeps the seven characters of
    // year and month.
    return time.ToIsoText().substr(0, sizeof("2031-05") - 1);
}

// The first day of the next month. In December the bool adds 1 to the year and the month becomes
// 1, so 2031-12 ends on 2032-01-01.
DateTime EndOfSeason(DateTime time) {
    bool isLastMonth = time.Month() == 12;
    return DateTime::FromDate(time.Year() + isLastMonth, isLastMonth ? 1 : time.Month() + 1, 1);
}

// Rank 12 gives 50, rank 5 gives 50 + 25 * 7 = 225, and rank 1 gives 325.
int64_t GoldFor(int64_t rank) {
    return 50 + 25 * (LowestRank - rank);
}

}  // namespace

std::string_view Ranks::LadderOf(MatchMode mode) {
    if (mode == MatchMode::VersusBattle)
        return Ladders[0];
    return mode == MatchMode::VersusArena ? Ladders[1] : "";
}

JsonValue Ranks::StandingOn(std::string_view ladder) const {
    JsonValue standing = _backend.State("accounts")[_ouid]["ranks"][ladder];
    if (standing.IsNull())
        standing.Set("rank", LowestRank).Set("rankSeen", LowestRank).Set("bestRank", LowestRank);
    return standing.Set("ratingMode", std::string(ladder));
}

// Stores the standing with its defaults filled in. The reference points into the state, so what
// callers set on it is kept.
JsonValue& Ranks::Change(std::string_view ladder) {
    JsonValue standing = StandingOn(ladder);
    JsonValue& stored = _backend.ChangeState("accounts").Member(_ouid).Member("ranks").Member(ladder);
    return stored = std::move(standing);
}

void Ranks::AddMatch(std::string_view ladder, bool isWon) {
    // Whoever has never played has no season to end.
    _backend.ChangeState("accounts").Member(_ouid).Set("season", Season());
    JsonValue& standing = Change(ladder);
    int64_t rank = standing["rank"].AsInt();
    int64_t stars = standing["rankStars"].AsInt() + (isWon ? 1 : -1);
    // The fourth star is spent on the next rank: rank 5 with 3 stars becomes rank 4 with 0. At
    // rank 1 there is nowhere to climb, and the clamp below holds the stars at 4. It also lifts
    // the -1 of a loss without stars to 0, so a loss never costs a rank.
    if (stars >= StarsPerRank && rank > HighestRank) {
        rank--;
        stars = 0;
    }
    const char* count = isWon ? "wins" : "losses";
    standing.Set(count, standing[count].AsInt() + 1);
    standing.Set("rank", rank).Set("rankStars", std::clamp<int64_t>(stars, 0, StarsPerRank));
    standing.Set("bestRank", std::min(rank, standing["bestRank"].AsInt()));
}

void Ranks::SetSeen() {
    for (std::string_view ladder : Ladders) {
        JsonValue& standing = Change(ladder);
        standing.Set("rankSeen", JsonValue(standing["rank"])).Set("rankStarsSeen", JsonValue(standing["rankStars"]));
    }
}

// --- Seasons ---

std::string Ranks::Season() const {
    // An account without a stored season reads as being in the current month, so BeginSeason finds
    // nothing to end.
    return _backend.State("accounts")[_ouid]["season"].AsText(SeasonOf(DateTime::UtcNow()));
}

void Ranks::BeginSeason() {
    std::string current = SeasonOf(DateTime::UtcNow());
    if (Season() != current) {
        // Read before the loop below moves the rank back. The gold depends on this ladder alone.
        int64_t rank = StandingOn("rankedPvP")["rank"].AsInt();
        PendingRewards::Add(_backend, _ouid, PendingRewards::Source::SeasonRollover,
                            JsonValue().Set("gold", GoldFor(rank)).Set("rewardContainerType", 1));
        for (std::string_view ladder : Ladders) {
            // Half the way back.
            JsonValue& standing = Change(ladder);
            // Rounded up, towards the lowest rank: 1 becomes 14 / 2 = 7, and 12 stays 25 / 2 = 12.
            // DescribeSeasons announces the same value as pendingRank, so both formulas must
            // change together.
            int64_t start = (standing["rank"].AsInt() + LowestRank + 1) / 2;
            standing.Set("rank", start).Set("rankSeen", start).Set("rankStars", 0).Set("rankStarsSeen", 0);
        }
    }
    _backend.ChangeState("accounts").Member(_ouid).Set("season", current);
}

// --- As clients get them ---

JsonValue Ranks::Describe() const {
    JsonValue ratings{JsonValue::List()};
    for (std::string_view ladder : Ladders)
        ratings.Append(StandingOn(ladder));
    return ratings;
}

JsonValue Ranks::DescribeBest() const {
    JsonValue ratings{JsonValue::List()};
    for (std::string_view ladder : Ladders)
        ratings.Append(JsonValue().Set("ratingMode", std::string(ladder)).Set("rank", StandingOn(ladder)["bestRank"]));
    return ratings;
}

JsonValue Ranks::DescribeSeasons() const {
    enum Status { None, Soon, Ready };
    constexpr int64_t SoonIsBefore = 3 * 86'400;
    DateTime now = DateTime::UtcNow();
    int64_t end = EndOfSeason(now).ToUnixSeconds();
    int64_t secondsLeft = end - now.ToUnixSeconds();
    // An old season that still waits for BeginSeason comes before the countdown, which is about
    // the current month's end.
    Status status = Season() != SeasonOf(now) ? Ready : secondsLeft < SoonIsBefore ? Soon : None;
    JsonValue seasons{JsonValue::List()};
    for (std::string_view ladder : Ladders) {
        int64_t rank = StandingOn(ladder)["rank"].AsInt();
        seasons.Append(JsonValue()
                           .Set("status", status)
                           .Set("ratingMode", std::string(ladder))
                           .Set("pendingGold", GoldFor(rank))
                           .Set("pendingRank", (rank + LowestRank + 1) / 2)
                           .Set("seasonEndUnixTimeUTC", end)
                           .Set("monthlyPreviewUnixTimeUTC", end)
                           .Set("secondsUntilPreview", secondsLeft)
                           .Set("secondsUntilEnd", secondsLeft));
    }
    return seasons;
}

}  // namespace LocalServer
