/*
 * Empties a retry request, carrying over its deck and event.
 */
#include "ui/settings/LastMatch.h"

void RetryMatchRequestData::Clear() {
    IsRetryRequested = false;
    Reopens = PlayModeType::None;
    Request = {.deckId = Request.deckId, .eventId = Request.eventId, .region = {}};
}
