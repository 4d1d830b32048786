#pragma once

#include "rules/host/MatchConfiguration.h"
#include "rules/quests/ActiveQuest.h"

struct TriggerGameState;

// How the players of a match come to their decks, zones and first cards. Nobody watches yet, so none of it is history.
namespace PlayerSetup {

// The first turn belongs to the first seat.
void DecideWhoBegins(MatchConfiguration::StartInfo& startInfo, RandomIntegerGenerator& generator);
// How strong the deck of a seat is: what the start asks for, else what the scenario says.
DeckDifficulty FindDifficulty(const MatchConfiguration::StartInfo& startInfo, size_t seat);
void AddQuests(const PlayerState& player, const MatchConfiguration::User& user, std::vector<ActiveQuest>& quests);
// `unseen` is the match without a log.
void Prepare(PlayerState& player, const TriggerGameState& unseen, const MatchConfiguration::StartInfo& startInfo,
             size_t seat, DeckDifficulty difficulty);

}  // namespace PlayerSetup
