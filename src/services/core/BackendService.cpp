#include "services/core/BackendService.h"

DESCRIBE(BackendService) {}

void BackendService::Refresh(std::function<void()> callback) {
    if (callback)
        callback();
}
