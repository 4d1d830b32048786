#include "modes/events/EventsWin.h"

DESCRIBE(EventsWin) {}
