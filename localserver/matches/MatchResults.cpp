/*
 * Carries the outcome of a finished match into the accounts of those who played it. Apply goes
 * through the players, skips the computer, notes the last result in the account, adds statistics
 * and quest progress, and leaves the rest to ApplyTo. There the story comes first, because new
 * progress in it lets an exercise pay after all; then Count moves ranks and runs; then Reward
 * pays, reading the wins that Count has just added. The notice to the client goes out last, when
 * all of this is stored.
 */
#include "localserver/matches/MatchResults.h"

#include <algorithm>

#include "base/Lists.h"
#include "config/GameManager.h"
#include "config/cards/CardSubtype.h"
#include "config/match/MatchMode.h"
#include "config/modes/ProfileUtils.h"
#include "localserver/Content.h"
#include "localserver/Today.h"
#include "localserver/collection/Possessions.h"
#include "localserver/matches/ArenaRuns.h"
#include "localserver/matches/EventRuns.h"
#include "localserver/matches/RankStandings.h"
#include "localserver/progress/MatchStats.h"
#include "localserver/progress/PendingRewards.h"
#include "localserver/progress/QuestLog.h"
#include "localserver/progress/StoryProgress.h"
#include "match/protocol/PlayerService.pb.h"

namespace LocalServer {

namespace {

// True when the match has completed something new in the story.
bool CompleteStory(LocalBackend& backend, const std::string& ouid, const JsonValue& storyMatch) {
    StoryProgress story(backend, ouid, storyMatch["isMastery"].AsBool());
    const auto event = static_cast<int32_t>(storyMatch["chapterEventId"].AsInt());
    // Asked before WinMatch, which may change the answer.
    const bool isNew = !story.IsComplete(event);
    story.WinMatch(event, storyMatch["scenarioName"].AsText(), storyMatch["introChoice"].AsInt());
    return isNew;
}

// A player who loses several matches in a row without a move earns nothing.
bool IsSittingOutAgain(LocalBackend& backend, const std::string& ouid, bool isSittingOut) {
    if (!isSittingOut && !backend.AccountOf(ouid).satOutLast)
        return false;
    // std::exchange stores the present flag and returns the one from the match before. The first
    // idle loss gets false and is still paid, the second gets true and is not. A win or a match
    // with a move sets the flag back to false.
    return std::exchange(backend.ChangeAccount(ouid).satOutLast, isSittingOut) && isSittingOut;
}

// Goes by what the player asked for: a Multi request that ended up against the computer counts
// too, a practice match against a challenged friend does not.
bool IsVersus(const HostedMatch::Player& player) {
    const MatchMode mode = player.Request.Mode;
    return mode == MatchMode::VersusBattle ||
           (mode == MatchMode::PracticeBattle && player.Request.Type == MatchType::Multi);
}

void Reward(LocalBackend& backend, const HostedMatch::Player& player, bool isWon) {
    const std::string& ouid = player.Ouid;
    constexpr int VictoriesForABag = 3;
    constexpr int GoldInTheBag = 30;
    constexpr int GoldForVictory = 15;
    constexpr int MostGoldADay = 180;
    constexpr int Experience = 10;
    using PendingRewards::Money;
    const bool canRise = Possessions(backend, ouid).Level() < ProfileUtils::MaxLevel;
    // 20 for a victory and 10 for a loss or a draw, but nothing at the highest level.
    const int experience = canRise ? Experience * (isWon ? 2 : 1) : 0;
    std::vector<RewardPart> parts{Money(Currency::xp, experience, RewardContainerType::None)};
    // The limit is tested before the gold is added: twelve victories lead from 0 to 180, and the
    // thirteenth earns neither gold nor a bag. The bag's own 30 do not count towards the limit.
    if (const int64_t earned = MatchResults::GoldOfToday(backend, ouid); isWon && earned < MostGoldADay) {
        parts[0].gold = GoldForVictory;
        // Replaces the whole record, so entries of earlier days don't pile up.
        backend.ChangeAccount(ouid).dailyGold = {{Today(), earned + GoldForVictory}};
        // This victory is already among the wins, so the bag comes with the third, the sixth and
        // so on.
        if (IsVersus(player) && RankStandings(backend, ouid).VersusWins() % VictoriesForABag == 0)
            parts.push_back(Money(Currency::gold, GoldInTheBag));
    }
    // After a loss at the highest level there is nothing to hand over.
    if (parts[0].xp > 0 || parts[0].gold > 0)
        PendingRewards::Add(backend, ouid, PendingRewards::Source::Game, parts);
}

// The computer's name is a key of the texts.
std::string NameOf(const HostedMatch::Player& player) {
    if (!player.Ouid.empty())
        return player.Description->player_name();
    Ptr<AiOpponent> computer = FindById(Content().AiOpponents, player.Description->ai_opponent_id());
    return computer ? computer->DisplayNameKey.RawKey : "profile.match.computer";
}

const char* ResultOf(const HostedMatch& match, const HostedMatch::Player& player) {
    // Has to be asked first, since HasWon alone can only tell a win from a loss.
    if (match.IsDraw())
        return "draw";
    return match.HasWon(player.Ouid) ? "win" : "loss";
}

// The match as it is listed in the player's statistics.
PlayedGame Describe(const HostedMatch& match, const HostedMatch::Player& player, const HostedMatch::Player& opponent) {
    constexpr const char* Difficulties[] = {"None", "Novice", "Adept", "Expert"};
    // The number comes from the client. The remainder keeps the index inside the list: 5 becomes
    // 1, "Novice".
    const auto difficulty = static_cast<size_t>(player.Request["aiDifficulty"].AsInt());
    return {.result = ResultOf(match, player),
            .matchType = ToString(player.Request.Type),
            .matchMode = ToString(player.Request.Mode),
            .aiDifficulty = opponent.Ouid.empty() ? Difficulties[difficulty % std::size(Difficulties)] : "",
            .opponentNickname = NameOf(opponent)};
}

// Adds the result to ranks and runs. A draw takes nothing away.
void Count(LocalBackend& backend, const HostedMatch& match, const HostedMatch::Player& player, MatchMode mode) {
    const bool isWon = match.HasWon(player.Ouid);
    RankStandings ranks(backend, player.Ouid);
    const std::string_view ladder = RankStandings::LadderOf(mode);
    if (!ladder.empty())
        match.IsDraw() ? ranks.NotePlayed(ladder) : ranks.AddMatch(ladder, isWon);
    // Runs in arenas and events pass over a draw, because their calls know only won or lost.
    if (match.IsDraw())
        return;
    // Victories in VersusBattle are already in the ladder's own wins. VersusWins adds both numbers
    // up, so counting them here as well would double them.
    if (mode == MatchMode::PracticeBattle && IsVersus(player) && isWon)
        ranks.AddCasualWin();
    if (mode == MatchMode::VersusArena)
        ArenaRuns::AddMatch(backend, player.Ouid, "versus", 0, isWon);
    if (mode == MatchMode::SoloArena)
        ArenaRuns::AddMatch(backend, player.Ouid, "solo", player.Request["arenaMatchOrderIndex"].AsInt(), isWon);
    if (mode == MatchMode::EventBattle)
        EventRuns::AddMatch(backend, player.Ouid, isWon);
}

void ApplyTo(LocalBackend& backend, const HostedMatch& match, const HostedMatch::Player& player) {
    const bool isWon = match.HasWon(player.Ouid);
    const MatchMode mode = player.Request.Mode;
    // CompleteStory writes to the story, so it stands last: && reaches it only for a campaign
    // match that was won.
    const bool isNewInStory =
        mode == MatchMode::Campaign && isWon && CompleteStory(backend, player.Ouid, player.Request["campaignData"]);
    Count(backend, match, player, mode);
    const Ptr<Scenario> scenario = match.FindScenario();
    // Lessons and puzzles are soon repeated, and pay only once.
    const bool isExercise = scenario && scenario->NoQuestProgressAllowed && !isNewInStory;
    const bool isSittingOut = !isWon && !match.HasPlayed(player.Ouid);
    // IsSittingOutAgain must stand first, because it also stores the flag. Behind !isExercise it
    // would be skipped for exercises, and the flag would be out of date in the next match.
    if (!IsSittingOutAgain(backend, player.Ouid, isSittingOut) && !isExercise)
        Reward(backend, player, isWon);
}

}  // namespace

// The total is looked up by day, so it starts anew with the date and needs no reset.
int64_t MatchResults::GoldOfToday(const LocalBackend& backend, const std::string& ouid) {
    return Lists::ValueAt(backend.AccountOf(ouid).dailyGold, Today());
}

void MatchResults::Apply(LocalBackend& backend, const HostedMatch& match) {
    const std::string notice = JsonValue().Set("receivedRewards", true).Set("matchId", match.Id()).Write();
    for (const HostedMatch::Player& player : match.Players()) {
        if (player.Ouid.empty())
            continue;
        // Tells the players apart by address, so the loop has to take them by reference. With a
        // copy, the first player would become their own opponent.
        const HostedMatch::Player& opponent = match.Players()[&player == &match.Players()[0] ? 1 : 0];
        Account& account = backend.ChangeAccount(player.Ouid);
        account.isLastMatchDecided = true;
        account.lastMatchResult = ResultOf(match, player);
        // Matchmaker::Rejoin compares this with the account's present device to find out whether
        // the end was seen elsewhere.
        account.lastMatchDevice = player.Device;
        MatchStats::Add(backend, player.Ouid, Describe(match, player, opponent),
                        {match.ColorsOf(player), match.ColorsOf(opponent)});
        for (auto [quest, value] : match.QuestProgressOf(player.Ouid))
            QuestLog::Add(backend, player.Ouid, quest, value);
        ApplyTo(backend, match, player);
        backend.Push(player.Ouid, "matchrewards", notice);
    }
}

}  // namespace LocalServer
