#pragma once

#include "services/features/matches/EventDescription.h"

namespace EventTexts {

// In the player's language. Empty, with a warning in the name of `caller`, when the event has none in it.
EventDescriptionStruct::LanguageText Find(const EventDescriptionStruct& event, const char* caller);

}  // namespace EventTexts
