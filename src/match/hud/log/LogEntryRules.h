#pragma once

#include "config/match/MatchIds.h"
#include "match/hud/log/GameHistoryLogData.h"

// What the match log leaves out or tells as one, and what became of a card.
namespace LogEntryRules {

using Entries = std::vector<Ptr<GameHistoryLogData>>;

// None when the entry has not touched the card.
GameHistoryLogDetailCard* FindAffected(GameHistoryLogData& entry, CardNetUid card);

// Entries and cards that would show nothing, or give a hidden card away.
void RemoveInvalidLogEntries(Entries& entries);
// A card's triggers join the entry of that card before them.
void MergeLogs(Entries& entries);
void GatherCreatedByText(const Entries& entries);

bool IsBanished(const GameHistoryLogDetailCard& card);
bool IsDead(const GameHistoryLogDetailCard& card);

}  // namespace LogEntryRules
