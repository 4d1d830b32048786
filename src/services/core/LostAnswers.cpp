/*
 * Keeps one flag for the call that ended last: status 0 and 500 upwards set it, other statuses
 * clear it, and an aborted request leaves it as it was.
 */
#include "services/core/LostAnswers.h"

#include "base/ClassWide.h"
#include "engine/net/HttpRequest.h"

static ClassWide<bool> wasLost;

void LostAnswers::Note(const HttpRequest& ended) {
    constexpr int FirstServerError = 500;
    if (!ended.IsAborted())
        *wasLost = ended.Status() == 0 || ended.Status() >= FirstServerError;
}

void LostAnswers::NoteLost() {
    *wasLost = true;
}

bool LostAnswers::WasLast() {
    return *wasLost;
}
