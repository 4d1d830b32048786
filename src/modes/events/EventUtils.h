#pragma once

#include <string>

#include "assets/UIResourceManager.h"
#include "services/features/matches/EventDescription.h"

// What all screens of an event ask about it.
namespace EventUtils {

bool IsEventValid(const Ptr<EventDescriptionStruct>& event);
// None while no event is on.
Ptr<EventDescriptionStruct> FindEvent();

// An empty one before the first run.
EventDescriptionStruct::UserRun GetCurrentRun(const EventDescriptionStruct& event);
// Of the current run: "3 / 7", or "3" without a limit.
std::string GetWinsText(const EventDescriptionStruct& event);
std::string GetLossesText(const EventDescriptionStruct& event);
bool HasPlayedAllRuns(const EventDescriptionStruct& event);

// In the player's language. Empty, with a warning in the name of `caller`, when the event has none in it.
EventDescriptionStruct::LanguageText FindTexts(const EventDescriptionStruct& event, const char* caller);

// An empty key gives the picture for all events.
Routine RequestEventBackgroundImage(const std::string& imageKey, UIResourceManager::SpriteCallback callback);
Routine RequestEventThumbnailImage(const std::string& imageKey, UIResourceManager::SpriteCallback callback);

}  // namespace EventUtils
