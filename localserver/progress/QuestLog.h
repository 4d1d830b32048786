#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "config/modes/Quest.h"
#include "localserver/LocalBackend.h"

namespace LocalServer {

// The quests that accounts are on.
namespace QuestLog {

struct Active {
    int32_t Id;
    // In Unix seconds.
    int64_t Since;
};
std::vector<Active> FindActive(LocalBackend& backend, const std::string& ouid);
// Pays what is done, and begins what is due: when the player signs on or gets further, and each day.
void GoOn(LocalBackend& backend, const std::string& ouid);
// The player has taken these rewards, some of which may be for quests.
void FinishPaid(LocalBackend& backend, const std::string& ouid, std::span<const RewardPart> claimed);
// A match has counted so much for the quest.
void Add(LocalBackend& backend, const std::string& ouid, int32_t questId, int64_t value);
// For what is done outside matches. Counts for all quests with that goal.
void Add(LocalBackend& backend, const std::string& ouid, QuestGoalType goal, int64_t value = 1);

}  // namespace QuestLog

}  // namespace LocalServer
