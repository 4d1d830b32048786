/*
 * Keeps each player's place on the ladders and turns it into prizes when a season ends. Rank
 * numbers fall as a player rises, from LowestLadderRank down to TopTier. Matches come in through
 * NotePlayed or AddMatch, which tie the account to a season and change the stored standing. Once
 * the month has changed, IsSeasonOver holds until BeginSeason has paid the prizes, moved the ranks
 * back and cleared the season; the next match then sets a new one. The Describe methods only read,
 * and build the lists that clients get.
 */
#include "localserver/matches/RankStandings.h"

#include <algorithm>

#include "base/DateTime.h"
#include "base/Lists.h"
#include "base/MurmurHash3.h"
#include "config/modes/RankLadders.h"
#include "localserver/Content.h"
#include "localserver/collection/Possessions.h"
#include "localserver/progress/PendingRewards.h"
#include "services/core/ProfileRecords.h"

namespace LocalServer {

namespace {

// What clients know, too.
using ::RankLadders::LastSafeRank;
using ::RankLadders::TopTier;
constexpr int64_t LowestLadderRank = ::RankLadders::Lowest;
constexpr std::string_view RankedLadder = ::RankLadders::RANKED_PVP;
constexpr std::string_view ArenaLadder = ::RankLadders::RANKED_VS_ARENA;
constexpr std::string_view Ladders[] = {RankedLadder, ArenaLadder};

// A star beyond this one leads to the next rank.
constexpr int64_t LastStar = 4;
// Below the first star lies the serpent.
constexpr int64_t LowestStar = -2;
// From so many wins in a row on, each brings a second star.
constexpr int64_t BonusStreak = 3;

// "2031-05"
std::string SeasonOf(DateTime time) {
    // Keeps the first seven characters, year and month, so a season is a calendar month.
    return time.ToIsoText().substr(0, sizeof("2031-05") - 1);
}

// The season in which the player takes part, or else the present one.
std::string SeasonOf(const Account& account) {
    return account.season.empty() ? SeasonOf(DateTime::UtcNow()) : account.season;
}

// The first day of the following month. In December the bool adds 1 to the year and the month goes
// back to January.
DateTime EndOfSeason(DateTime time) {
    bool isLastMonth = time.Month() == 12;
    return DateTime::FromDate(time.Year() + isLastMonth, isLastMonth ? 1 : time.Month() + 1, 1);
}

// 50 at the lowest rank and 25 more for each rank above it: four ranks up bring 150.
int64_t GoldFor(int64_t rank) {
    return 50 + 25 * (LowestLadderRank - rank);
}

// The rank at which the next season begins, half the way back to the lowest.
int64_t RankAfter(int64_t rank) {
    // The added 1 rounds halves towards the lowest rank, which itself stays where it is. If the
    // lowest were 20, rank 9 would become 15 and rank 20 would remain 20.
    return (rank + LowestLadderRank + 1) / 2;
}

// Whole division: one copy up to five ranks above the lowest, two from six ranks on, three from
// twelve.
int64_t CopiesFor(int64_t rank) {
    return 1 + (LowestLadderRank - rank) / 6;
}

// The prize of a season: a card that only seasons bring, or an epic one once the player has them all.
UniqueResourceId CardOf(const std::string& season, const Possessions& owned) {
    std::vector<UniqueResourceId> prizes, others;
    for (const Ptr<CardSet>& set : Content().CardCollection) {
        for (const Ptr<Card>& card : set->Cards) {
            // A card remains a prize until the player owns as many copies as a deck may need,
            // MaxCopies, not just one.
            if (card->Production && card->Source == CardSource::Monthly &&
                owned.CopiesOf(card->ResourceId.Id).Total() < card->MaxCopies)
                prizes.push_back(card->ResourceId);
            if (card->Production && card->Source == CardSource::Normal && card->Rarity == CardRarity::Epic)
                others.push_back(card->ResourceId);
        }
    }
    const std::vector<UniqueResourceId>& cards = prizes.empty() ? others : prizes;
    // The choice depends only on the season and the list, so the card that DescribeSeasons
    // announces is the one RewardsOfSeason pays, as long as the player's collection leaves the
    // list unchanged. The cast to unsigned keeps the index from being negative.
    return cards.at(static_cast<uint32_t>(MurmurHash3::Hash(season)) % cards.size());
}

}  // namespace

// An empty name means that the mode has no ladder; callers test for it before they touch any
// standing.
std::string_view RankStandings::LadderOf(MatchMode mode) {
    if (mode == MatchMode::VersusBattle)
        return RankedLadder;
    return mode == MatchMode::VersusArena ? ArenaLadder : "";
}

// Without a stored standing the player is at the lowest rank. bestRank has to start there too,
// because AddMatch keeps the smaller number and a 0 would stay the best for good.
LadderStanding RankStandings::StandingOn(const Account& account, std::string_view ladder) {
    return Lists::ValueAt(account.ranks, std::string(ladder),
                          {.rank = LowestLadderRank, .rankSeen = LowestLadderRank, .bestRank = LowestLadderRank});
}

// Returns the stored standing itself, to be written to. try_emplace adds the starting values only
// when the ladder has no entry yet, and leaves an existing one alone.
LadderStanding& RankStandings::Change(std::string_view ladder) {
    const LadderStanding standing = StandingOn(ladder);
    return _backend.ChangeAccount(_ouid).ranks.try_emplace(std::string(ladder), standing).first->second;
}

void RankStandings::NotePlayed(std::string_view ladder) {
    // Only from the first match on has the player a season that can end.
    const std::string season = Season();
    // Season() gives the stored season if there is one, so a match that ends after the month has
    // changed still belongs to the old season.
    _backend.ChangeAccount(_ouid).season = season;
    Change(ladder).isResting = false;
}

void RankStandings::AddMatch(std::string_view ladder, bool isWon) {
    NotePlayed(ladder);
    LadderStanding& standing = Change(ladder);
    // Counts this match as well, so the third win in a row is the first to bring two stars.
    standing.streak = isWon ? standing.streak + 1 : 0;
    (isWon ? standing.wins : standing.losses)++;
    // Worked out in a local number, which may leave the allowed range until the clamp below. A
    // loss costs a star only above LastSafeRank, that is, at smaller rank numbers.
    int64_t stars = standing.rankStars;
    if (isWon)
        stars += standing.streak >= BonusStreak ? 2 : 1;
    else if (standing.rank < LastSafeRank)
        stars--;
    // Going up uses five stars: from star 4, a win with the bonus makes 6, which becomes star 1 of
    // the next rank. Two stars at most are added, so one step is enough.
    if (stars > LastStar && standing.rank > TopTier) {
        standing.rank--;
        stars -= LastStar + 1;
    }
    // No match takes a rank away: a loss at the lowest star changes nothing. At TopTier the stars
    // stay between 0 and LastStar, since there is no further rank.
    standing.rankStars = std::clamp<int64_t>(stars, standing.rank == TopTier ? 0 : LowestStar, LastStar);
    // The smaller number is the better rank.
    standing.bestRank = std::min(standing.rank, standing.bestRank);
}

int64_t RankStandings::VersusWins() const {
    return StandingOn(RankedLadder).wins + _backend.AccountOf(_ouid).casualWins;
}

void RankStandings::AddCasualWin() {
    _backend.ChangeAccount(_ouid).casualWins++;
}

// Positions start at 1; 0 means that the player is not at the top, and Describe then lists no
// position.
int32_t RankStandings::PositionOn(std::string_view ladder) const {
    if (RankOn(ladder) != TopTier)
        return 0;
    auto score = [](const LadderStanding& standing) { return standing.wins - standing.losses; };
    int32_t position = 1;
    for (const auto& [ouid, account] : _backend.State().accounts) {
        const LadderStanding other = StandingOn(account, ladder);
        // Adds one for each account with a strictly better score, so equals share a position:
        // scores of 10, 10 and 7 give 1, 1 and 3. Accounts still in another season are left out.
        position += SeasonOf(account) == Season() && other.rank == TopTier && score(other) > score(StandingOn(ladder));
    }
    return position;
}

void RankStandings::SetSeen() {
    for (std::string_view ladder : Ladders) {
        // Change would otherwise create a standing for a ladder without a match.
        if (!HasPlayed(ladder))
            continue;
        LadderStanding& standing = Change(ladder);
        standing.rankSeen = standing.rank;
        standing.rankStarsSeen = standing.rankStars;
    }
}

// --- Seasons ---

std::string RankStandings::Season() const {
    return SeasonOf(_backend.AccountOf(_ouid));
}

// An account without a season counts as being in the present one, so it is never over. Several
// missed months are settled by a single BeginSeason.
bool RankStandings::IsSeasonOver() const {
    return Season() != SeasonOf(DateTime::UtcNow());
}

std::vector<RewardPart> RankStandings::RewardsOfSeason() const {
    using enum RewardContainerType;
    constexpr const char* Keepsake = "cardback_fair";
    const Possessions owned(_backend, _ouid);
    const bool isRanked = HasPlayedThisSeason(RankedLadder);
    // Gold is paid in any case: a player without ranked matches in the season gets the 50 of the
    // lowest rank.
    std::vector<RewardPart> parts{
        PendingRewards::Money(Currency::gold, GoldFor(isRanked ? RankOn(RankedLadder) : LowestLadderRank))};
    if (isRanked)
        parts.push_back(
            PendingRewards::Goods("card_" + CardOf(Season(), owned).UniqueName, Book, CopiesFor(RankOn(RankedLadder))));
    if (HasPlayedThisSeason(ArenaLadder))
        parts.push_back(PendingRewards::Money(Currency::tickets, CopiesFor(RankOn(ArenaLadder))));
    // The keepsake is given only once, as long as the player doesn't own it.
    if (isRanked && !owned.HasItem("cardback", Keepsake))
        parts.push_back(PendingRewards::Goods(Keepsake, Box));
    return parts;
}

void RankStandings::BeginSeason() {
    // A second call does nothing, because the season has been cleared by then.
    if (!IsSeasonOver())
        return;
    // Must come before the changes below: the prizes are worked out from the old ranks and the old
    // season.
    PendingRewards::Add(_backend, _ouid, PendingRewards::Source::SeasonRollover, RewardsOfSeason());
    for (std::string_view ladder : Ladders) {
        if (!HasPlayedThisSeason(ladder))
            continue;
        LadderStanding& standing = Change(ladder);
        // The seen values move along, so the step back is not left as a difference between rank
        // and rankSeen. Wins, streak and bestRank carry over.
        standing.rank = standing.rankSeen = RankAfter(standing.rank);
        standing.rankStars = standing.rankStarsSeen = 0;
        // Keeps DescribeSeasons from reporting this ladder as ready; the next match on it lifts
        // the mark.
        standing.isResting = true;
    }
    // From here until the next match the player has no season that could end.
    _backend.ChangeAccount(_ouid).season.clear();
}

// --- As clients get them ---

JsonValue RankStandings::Describe() const {
    JsonValue ratings{JsonValue::List()};
    for (std::string_view ladder : Ladders) {
        if (HasPlayed(ladder))
            ratings.Append(StoredForm::ToJson(StandingOn(ladder)).Set("ratingMode", std::string(ladder)));
        // A player at the top gets this as a second entry, under a rating mode of its own.
        if (const int32_t position = PositionOn(ladder))
            ratings.Append(
                JsonValue()
                    .Set("ratingMode", ladder == RankedLadder ? ::RankLadders::LEGEND : ::RankLadders::LEGEND_VS_ARENA)
                    .Set("rank", position));
    }
    if (int64_t wins = _backend.AccountOf(_ouid).casualWins; wins > 0)
        ratings.Append(JsonValue().Set("ratingMode", "unrankedPvP").Set("wins", wins));
    return ratings;
}

JsonValue RankStandings::DescribeBest() const {
    JsonValue ratings{JsonValue::List()};
    for (std::string_view ladder : Ladders) {
        // Ladders without a match are listed too, with the lowest rank.
        const LadderStanding standing = StandingOn(ladder);
        ratings.Append(JsonValue()
                           .Set("ratingMode", std::string(ladder))
                           .Set("rank", standing.bestRank)
                           .Set("wins", standing.wins));
    }
    return ratings;
}

JsonValue RankStandings::DescribeSeasons() const {
    using enum RolloverStatus;
    constexpr int64_t SoonIsBefore = 3 * 86'400;
    DateTime now = DateTime::UtcNow();
    // The end of the present month, even if the player's own season is an earlier one.
    int64_t end = EndOfSeason(now).ToUnixSeconds();
    int64_t secondsLeft = end - now.ToUnixSeconds();
    JsonValue seasons{JsonValue::List()};
    for (std::string_view ladder : Ladders) {
        int64_t rank = StandingOn(ladder).rank;
        const bool isArena = ladder == ArenaLadder;
        // Also for a ladder without a match. Clients show no rank there.
        const bool isOver = IsSeasonOver() && !StandingOn(ladder).isResting;
        // A season that waits to be settled goes before the announcement, which covers the last
        // three days of the month.
        const RolloverStatus status = isOver ? Ready : secondsLeft < SoonIsBefore ? Soon : None;
        // secondsUntilPreview turns negative once the preview has begun: with two days left it is
        // 172,800 - 259,200 = -86,400.
        seasons.Append(JsonValue()
                           .Set("pendingCardTypeHash", isArena ? 0 : CardOf(Season(), {_backend, _ouid}).Id)
                           .Set(isArena ? "pendingTickets" : "pendingCardCount", CopiesFor(rank))
                           .Set("status", static_cast<int>(status))
                           .Set("ratingMode", std::string(ladder))
                           .Set("pendingGold", HasPlayedThisSeason(ladder) ? GoldFor(rank) : 0)
                           .Set("pendingRank", RankAfter(rank))
                           .Set("seasonEndUnixTimeUTC", end)
                           .Set("monthlyPreviewUnixTimeUTC", end - SoonIsBefore)
                           .Set("secondsUntilPreview", secondsLeft - SoonIsBefore)
                           .Set("secondsUntilEnd", secondsLeft));
    }
    return seasons;
}

}  // namespace LocalServer
