#pragma once

#include <string>

#include "assets/UIResourceManager.h"
#include "services/features/matches/EventDescription.h"

class SaleTimerWidget;

// What all screens of an event ask about it.
namespace EventUtils {

bool IsEventValid(const Ptr<EventDescriptionStruct>& event);
// None while no event is on.
Ptr<EventDescriptionStruct> FindEvent();

// The run that is under way; an empty one before the first.
EventDescriptionStruct::UserRun GetCurrentRun(const EventDescriptionStruct& event);
// Both are those of the current run: "3 / 7", or "3" without a limit.
std::string GetWinsText(const EventDescriptionStruct& event);
std::string GetLossesText(const EventDescriptionStruct& event);
// The last ranks bring none.
bool HasRankReward(const EventDescriptionStruct& event);
bool HasPlayedAllRuns(const EventDescriptionStruct& event);

// What the timer counts down to: one of the event's times. None hides the timer.
using Countdown = int32_t (EventDescriptionStruct::*)() const;
void ShowCountdown(SaleTimerWidget& timer, const Ptr<EventDescriptionStruct>& event, Countdown countdown);

// An empty key gives the picture for all events.
Routine RequestEventBackgroundImage(const std::string& imageKey, UIResourceManager::SpriteCallback callback);
Routine RequestEventThumbnailImage(const std::string& imageKey, UIResourceManager::SpriteCallback callback);

}  // namespace EventUtils
