#include "modes/events/EventsState.h"

DESCRIBE(EventsState) {}
