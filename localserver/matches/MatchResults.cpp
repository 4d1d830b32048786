#include "localserver/matches/MatchResults.h"

#include <algorithm>

#include "config/GameManager.h"
#include "config/cards/CardSubtype.h"
#include "config/match/MatchMode.h"
#include "localserver/Content.h"
#include "localserver/Today.h"
#include "localserver/matches/ArenaRuns.h"
#include "localserver/matches/EventRuns.h"
#include "localserver/matches/Ranks.h"
#include "localserver/progress/MatchStats.h"
#include "localserver/progress/PendingRewards.h"
#include "localserver/progress/QuestLog.h"
#include "localserver/progress/StoryProgress.h"
#include "match/protocol/PlayerService.pb.h"

namespace LocalServer {

namespace {

// True for what has not been done before.
bool CompleteStory(LocalBackend& backend, const std::string& ouid, const JsonValue& place) {
    StoryProgress story(backend, ouid, place["isMastery"].AsBool());
    const auto event = static_cast<int32_t>(place["chapterEventId"].AsInt());
    const bool isNew = !story.IsComplete(event);
    story.WinMatch(event, place["scenarioName"].AsText(), place["introChoice"].AsInt());
    return isNew;
}

// Whoever loses again and again without a move earns nothing.
bool IsSittingOutAgain(LocalBackend& backend, const std::string& ouid, bool isSittingOut) {
    if (!isSittingOut && backend.State("accounts")[ouid]["satOutLast"].IsNull())
        return false;
    JsonValue& satOut = backend.ChangeState("accounts", ouid).Member("satOutLast");
    return std::exchange(satOut, isSittingOut).AsBool() && isSittingOut;
}

bool IsVersus(const HostedMatch::Player& player) {
    const auto mode = static_cast<MatchMode>(player.Request["matchMode"].AsInt());
    return mode == MatchMode::VersusBattle ||
           (mode == MatchMode::PracticeBattle &&
            static_cast<MatchType>(player.Request["matchType"].AsInt()) == MatchType::Multi);
}

void Reward(LocalBackend& backend, const HostedMatch::Player& player, bool isWon) {
    const std::string& ouid = player.Ouid;
    constexpr int VictoriesForABag = 3;
    constexpr int GoldInTheBag = 30;
    constexpr int GoldForVictory = 15;
    constexpr int MostGoldADay = 180;
    constexpr int Experience = 10;
    JsonValue::List passes{JsonValue().Set("xp", isWon ? 2 * Experience : Experience)};
    if (const int64_t earned = MatchResults::GoldOfToday(backend, ouid); isWon && earned < MostGoldADay) {
        passes[0].Set("gold", GoldForVictory);
        backend.ChangeState("accounts", ouid).Set("dailyGold", JsonValue().Set(Today(), earned + GoldForVictory));
        if (IsVersus(player) && Ranks(backend, ouid).VersusWins() % VictoriesForABag == 0)
            passes.push_back(PendingRewards::Money("gold", GoldInTheBag));
    }
    PendingRewards::Add(backend, ouid, PendingRewards::Source::Game, passes);
}

JsonValue::List Names(const std::vector<CardSubtype>& colors) {
    JsonValue::List names;
    for (CardSubtype color : colors)
        names.push_back(ToString(color));
    return names;
}

// The computer goes by the key of its name.
std::string NameOf(const HostedMatch::Player& player) {
    if (!player.Ouid.empty())
        return player.Description->player_name();
    Ptr<AiOpponent> computer = FindById(Content().AiOpponents, player.Description->ai_opponent_id());
    return computer ? computer->DisplayNameKey.RawKey : "profile.match.computer";
}

const char* ResultOf(const HostedMatch& match, const HostedMatch::Player& player) {
    if (match.IsDraw())
        return "draw";
    return match.HasWon(player.Ouid) ? "win" : "loss";
}

// For the statistics.
JsonValue Describe(const HostedMatch& match, const HostedMatch::Player& player, const HostedMatch::Player& opponent) {
    constexpr const char* Difficulties[] = {"None", "Novice", "Adept", "Expert"};
    auto number = [&](const char* field) { return static_cast<size_t>(player.Request[field].AsInt()); };
    return JsonValue()
        .Set("result", ResultOf(match, player))
        .Set("matchType", ToString(static_cast<MatchType>(number("matchType"))))
        .Set("matchMode", ToString(static_cast<MatchMode>(number("matchMode"))))
        .Set("aiDifficulty",
             opponent.Ouid.empty() ? Difficulties[number("aiDifficulty") % std::size(Difficulties)] : "")
        .Set("opponentNickname", NameOf(opponent))
        .Set("deckColors", Names(match.ColorsOf(player)))
        .Set("opponentDeckColors", Names(match.ColorsOf(opponent)));
}

// For ranks and runs. A draw costs nothing.
void Count(LocalBackend& backend, const HostedMatch& match, const HostedMatch::Player& player, MatchMode mode) {
    const bool isWon = match.HasWon(player.Ouid);
    Ranks ranks(backend, player.Ouid);
    const std::string_view ladder = Ranks::LadderOf(mode);
    if (!ladder.empty())
        match.IsDraw() ? ranks.NotePlayed(ladder) : ranks.AddMatch(ladder, isWon);
    if (match.IsDraw())
        return;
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
    const auto mode = static_cast<MatchMode>(player.Request["matchMode"].AsInt());
    const bool isNewInStory =
        mode == MatchMode::Campaign && isWon && CompleteStory(backend, player.Ouid, player.Request["campaignData"]);
    Count(backend, match, player, mode);
    const Ptr<Scenario> scenario = match.FindScenario();
    // Lessons and puzzles are soon repeated, and pay only once.
    const bool isExercise = scenario && scenario->NoQuestProgressAllowed && !isNewInStory;
    const bool isSittingOut = !isWon && !match.HasPlayed(player.Ouid);
    if (!IsSittingOutAgain(backend, player.Ouid, isSittingOut) && !isExercise)
        Reward(backend, player, isWon);
}

}  // namespace

int64_t MatchResults::GoldOfToday(const LocalBackend& backend, const std::string& ouid) {
    return backend.State("accounts")[ouid]["dailyGold"][Today()].AsInt();
}

void MatchResults::Apply(LocalBackend& backend, const HostedMatch& match) {
    const std::string notice = JsonValue().Set("receivedRewards", true).Set("matchId", match.Id()).Write();
    for (const HostedMatch::Player& player : match.Players()) {
        if (player.Ouid.empty())
            continue;
        const HostedMatch::Player& opponent = match.Players()[&player == &match.Players()[0] ? 1 : 0];
        backend.ChangeState("accounts", player.Ouid)
            .Set("isLastMatchDecided", true)
            .Set("lastMatchResult", ResultOf(match, player));
        MatchStats::Add(backend, player.Ouid, Describe(match, player, opponent));
        for (auto [quest, value] : match.QuestProgressOf(player.Ouid))
            QuestLog::Add(backend, player.Ouid, quest, value);
        ApplyTo(backend, match, player);
        backend.Push(player.Ouid, "matchrewards", notice);
    }
}

}  // namespace LocalServer
