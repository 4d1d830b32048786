#include "services/core/BackendService.h"

DESCRIBE(BackendService) {}

void BackendService::SetEndpoints(const std::string& endPoint, const Ptr<AuthData>& authData) {
    _endPoint = endPoint;
    _authToken = authData->token;
}

void BackendService::ForgetSession() {
    _endPoint.clear();
    _authToken.clear();
}

void BackendService::Refresh(std::function<void()> callback) {
    if (callback)
        callback();
}
