#pragma once

#include <string>

#include "localserver/LocalBackend.h"

// The quests that accounts are on.
namespace QuestLog {

// Counts for all quests that only ask for matches or victories. The match is described as for MatchStats.
void AddMatch(LocalBackend& backend, const std::string& ouid, const JsonValue& match);

}  // namespace QuestLog
