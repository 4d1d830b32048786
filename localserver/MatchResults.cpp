/*
 * Books the outcome of a match for each player who has an account. `ApplyTo` picks by match mode
 * what counts besides the reward, which is given in every mode. The campaign moves on only with a
 * victory, while ranks and event runs are told of defeats, too.
 */
#include "localserver/MatchResults.h"

#include "config/MatchMode.h"
#include "localserver/EventRuns.h"
#include "localserver/PendingRewards.h"
#include "localserver/Ranks.h"
#include "localserver/StoryProgress.h"

namespace {

void CompleteStory(LocalBackend& backend, const std::string& ouid, const JsonValue& place) {
    StoryProgress(backend, ouid, place["isMastery"].AsBool())
        .CompleteEvent(static_cast<int32_t>(place["chapterEventId"].AsInt()));
}

// A victory brings 20 xp and 15 gold, anything else 10 xp and no gold.
void Reward(LocalBackend& backend, const std::string& ouid, bool isWon) {
    constexpr int GoldForVictory = 15;
    constexpr int Experience = 10;
    JsonValue content = JsonValue().Set("xp", isWon ? 2 * Experience : Experience);
    if (isWon)
        content.Set("gold", GoldForVictory);
    PendingRewards::Add(backend, ouid, PendingRewards::Source::Game, content);
}

void ApplyTo(LocalBackend& backend, const HostedMatch::Player& player, bool isWon) {
    // The mode is read from the player's own request. As it is a single value, at most one of the
    // branches below applies.
    const auto mode = static_cast<MatchMode>(player.Request["matchMode"].AsInt());
    if (mode == MatchMode::Campaign && isWon)
        CompleteStory(backend, player.Ouid, player.Request["campaignData"]);
    if (mode == MatchMode::VersusBattle)
        Ranks(backend, player.Ouid).AddMatch("rankedPvP", isWon);
    if (mode == MatchMode::VersusArena)
        Ranks(backend, player.Ouid).AddMatch("versusArenaV2", isWon);
    if (mode == MatchMode::EventBattle)
        EventRuns::AddMatch(backend, player.Ouid, isWon);
    Reward(backend, player.Ouid, isWon);
}

}  // namespace

void MatchResults::Apply(LocalBackend& backend, const HostedMatch& match) {
    // One text serves all players, since even a defeat brings xp.
    const std::string notice = JsonValue().Set("receivedRewards", true).Set("matchId", match.Id()).Write();
    for (const HostedMatch::Player& player : match.Players()) {
        if (player.Ouid.empty())
            continue;
        ApplyTo(backend, player, match.HasWon(player.Ouid));
        // Comes after the reward is added, so that a client that asks for it at once can find it.
        backend.Push(player.Ouid, "matchrewards", notice);
    }
}
