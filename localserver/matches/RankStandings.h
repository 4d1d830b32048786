#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "config/match/MatchMode.h"
#include "localserver/LocalBackend.h"

namespace LocalServer {

// Where an account stands on the ladders. It climbs from rank 12 to the top tier, 0, star by star; a season is a month.
class RankStandings {
public:
    RankStandings(LocalBackend& backend, std::string ouid) : _backend(backend), _ouid(std::move(ouid)) {}

    // Empty for modes without ranks.
    static std::string_view LadderOf(MatchMode mode);

    int32_t RankOn(std::string_view ladder) const { return static_cast<int32_t>(StandingOn(ladder).rank); }
    // Among those of the top tier in the same season; 0 for all others.
    int32_t PositionOn(std::string_view ladder) const;
    void AddMatch(std::string_view ladder, bool isWon);
    // Notes that the account has played on the ladder in this season. A draw does nothing else.
    void NotePlayed(std::string_view ladder);
    // Ranked and casual ones, of all seasons. Clients add them up alike.
    int64_t VersusWins() const;
    // Counted, but without a rank.
    void AddCasualWin();
    // The player has been shown the newest ranks.
    void SetSeen();
    // The season in which the player has taken part has ended, and its reward is not given yet.
    bool IsSeasonOver() const;
    // Ends the old season, with its reward. Does nothing when that has been done.
    void BeginSeason();

    // As clients get them.
    JsonValue Describe() const;
    JsonValue DescribeBest() const;
    JsonValue DescribeSeasons() const;

private:
    static LadderStanding StandingOn(const Account& account, std::string_view ladder);
    LadderStanding StandingOn(std::string_view ladder) const { return StandingOn(_backend.AccountOf(_ouid), ladder); }
    bool HasPlayed(std::string_view ladder) const {
        return _backend.AccountOf(_ouid).ranks.contains(std::string(ladder));
    }
    // Only then the end of the season brings a reward for the ladder, and takes the rank back.
    bool HasPlayedThisSeason(std::string_view ladder) const {
        return HasPlayed(ladder) && !StandingOn(ladder).isResting;
    }
    // Begins at the lowest rank.
    LadderStanding& Change(std::string_view ladder);
    std::string Season() const;
    std::vector<RewardPart> RewardsOfSeason() const;

    LocalBackend& _backend;
    const std::string _ouid;
};

}  // namespace LocalServer
