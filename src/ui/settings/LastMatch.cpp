#include "ui/settings/LastMatch.h"

void RetryMatchRequestData::Clear() {
    IsRetryRequested = false;
    Request = {.deckId = Request.deckId, .eventId = Request.eventId, .region = {}};
}
