#pragma once

#include <utility>

#include "services/core/ServicesManager.h"

// Wraps a step of a conversation with the backend and the player. It is left out when the services have disconnected
// since: another conversation has taken the place of this one then, and both would ask, and both sign on.
template <class Step>
auto WhileConnected(Step step) {
    return [connection = ServicesManager::Connection(), step = std::move(step)](auto&&... arguments) {
        if (connection)
            step(std::forward<decltype(arguments)>(arguments)...);
    };
}
