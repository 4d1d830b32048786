#pragma once

#include <optional>

#include "services/features/matches/EventDescription.h"

namespace EventTexts {

// In the player's language. None when the event has none in it.
std::optional<EventDescriptionStruct::LanguageText> Find(const EventDescriptionStruct& event);
// The same for a screen that can do without: then they are empty, with a warning in the name of `caller`.
EventDescriptionStruct::LanguageText FindOrWarn(const EventDescriptionStruct& event, const char* caller);

}  // namespace EventTexts
