#include "ui/settings/RetryMatchRequestData.h"

void RetryMatchRequestData::Clear() {
    IsRetryRequested = false;
    // An empty region, not the default one.
    Request = {.deckId = Request.deckId, .eventId = Request.eventId, .region = {}};
}
