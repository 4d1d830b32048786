/*
 * Holds the endpoint and token of the session for one service, and asks the services root whether
 * calls may go out.
 */
#include "services/core/BackendService.h"

#include "services/core/ServicesManager.h"

DESCRIBE(BackendService) {}

void BackendService::SetEndpoints(const std::string& endPoint, const Ptr<AuthData>& authData) {
    _endPoint = endPoint;
    _authToken = authData->token;
}

void BackendService::ForgetSession() {
    _endPoint.clear();
    _authToken.clear();
}

bool BackendService::CanCall() const {
    auto root = ServicesManager::Instance();
    // Without a root nothing can hold the service back, so the call is allowed.
    return !root || root->AvailabilityManager.CanCall(_service);
}

// The base has no document to fetch, so the callback runs before this returns.
void BackendService::Refresh(std::function<void()> callback) {
    if (callback)
        callback();
}
