/*
 * Passes failures to the error handler that the services share, guarding what follows with
 * `WhileConnected`.
 */
#include "services/core/ErrorDialogs.h"

#include <utility>

#include "services/core/WhileConnected.h"

void ShowError(ResultCode code, const std::string& endpoint, std::function<void()> closed) {
    // Without a follow-up there is nothing to wrap, and the function is passed on empty.
    if (closed)
        closed = WhileConnected(std::move(closed));
    ServicesManager::Handlers->Error(code, endpoint, 0, false, std::move(closed));
}

void AskToRetry(ResultCode code, const std::string& endpoint, std::function<void()> retry) {
    constexpr int32_t SecondsToWait = 3;
    ServicesManager::Handlers->Error(code, endpoint, SecondsToWait, true, WhileConnected(std::move(retry)));
}
