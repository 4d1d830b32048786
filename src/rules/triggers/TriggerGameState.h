#pragma once

#include <vector>

#include "base/Ptr.h"
#include "config/match/MatchIds.h"
#include "rules/state/MatchLists.h"

class ActiveQuest;
class HistoryLog;
class RandomIntegerGenerator;
class ServerCardCatalog;
struct CustomDisplayCard;
struct IPlayerRequirement;
struct TriggeredEffect;
struct TriggerQueues;

// A triggered effect that is running now, and the one in whose course it was triggered. Lives on the call stack.
struct RunningEffect {
    const ::TriggeredEffect* TriggeredEffect;
    // None for the effects of lanes and scenarios.
    const ServerCard* Owner;
    bool AnswersItsLike;
    const RunningEffect* Outer;
};

// Whose card it is. None without a card.
PlayerState* FindOwner(const ServerCard* card, PlayerSpan players);

// The match, as handed to everything that may change it. Copies speak of the same match.
struct TriggerGameState {
    // None: nothing is written.
    HistoryLog* Log = nullptr;
    RandomIntegerGenerator* RandomGenerator = nullptr;
    ServerCardCatalog* CardCatalog = nullptr;
    // In seat order.
    PlayerSpan Players;
    ::TriggerQueues* TriggerQueues = nullptr;
    // The offers of the current choice; none where no choice can follow.
    std::vector<CustomDisplayCard>* CustomUiCards = nullptr;
    // Innermost; what a call adds is seen by the calls within it only.
    const RunningEffect* TriggeredEffectStack = nullptr;
    std::vector<ActiveQuest>* ActiveQuests = nullptr;
    int32_t SelectedScenarioHash = 0;
    // None while nobody can lose.
    const std::vector<Ptr<IPlayerRequirement>>* LossConditions = nullptr;

    // None when nobody has that id.
    PlayerState* FindPlayer(PlayerUniqueId id) const;
    // The first player with another id.
    PlayerState* FindOtherPlayer(PlayerUniqueId id) const;
    PlayerState* FindOwner(const ServerCard* card) const { return ::FindOwner(card, Players); }
    // Whose turn it is. None before the first turn.
    PlayerState* FindTurnPlayer() const;
};
