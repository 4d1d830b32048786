#pragma once

#include "config/GameConfiguration.h"

// What authored content needs before it is shipped. The client itself calls none of it.
namespace ContentPreparation {

// These four take the ids from the names anew.
void RefreshScenarioLookupHashes(GameConfiguration& config);
void RefreshDoinkerLookupHashes(GameConfiguration& config);
void RefreshAiOpponentLookupHashes(GameConfiguration& config);
// With all acts, chapters and events.
void RefreshCampaignLookupHashes(GameConfiguration& config);

// Takes every id inside the value anew from the name beside it: those of records and decks, and the keys of visual
// effects. An id without a name stays.
void RefreshEveryId(const FieldType& type, void* value);
// Leads from the key of every visual effect that content names to the effect.
OrderedMap<int32_t, std::string> FindVisualEffects(const GameConfiguration& config);

// Gives each card that players can own the letters that stand for it in deck codes. Whoever has some keeps them,
// because players have written them down.
void GiveExportCodes(GameConfiguration& config);

// Everything in a campaign is released with it.
void UpdateCampaignProductionChildren(GameConfiguration& config);
// A chapter is complete with the events that the next one asks for, the last one with those that no other builds on.
void PopulateCampaignChapterEventsToComplete(GameConfiguration& config);
// Leaves out what is not released.
void GenerateProductionConfiguration(GameConfiguration& config);

}  // namespace ContentPreparation
