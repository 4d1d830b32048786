/*
 * Describes the overlay to the engine, with no fields to bind.
 */
#include "modes/events/EventDeckEditorOverlay.h"

DESCRIBE(EventDeckEditorOverlay) {}
