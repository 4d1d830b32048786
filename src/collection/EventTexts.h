#pragma once

#include "services/features/matches/EventDescription.h"

namespace EventUtils {

// In the player's language. Empty, with a warning in the name of `caller`, when the event has none in it.
EventDescriptionStruct::LanguageText FindTexts(const EventDescriptionStruct& event, const char* caller);

}  // namespace EventUtils
