#include "services/core/AvailabilityManager.h"

#include <algorithm>

#include "engine/GameTime.h"
#include "services/core/ServicesManager.h"

// A failed service may be called again at once.
static constexpr double SecondsHeldBack = 0;

bool AvailabilityManager::IsServiceAvailable(ServiceEnum service) const {
    return _timeAvailable[static_cast<size_t>(service)] <= GameTime::RealSinceStart();
}

bool AvailabilityManager::CanCall(ServiceEnum service, std::initializer_list<ServiceEnum> requiredServices,
                                  bool /*failSilently*/) {
    auto isAvailable = [this](ServiceEnum needed) { return IsServiceAvailable(needed); };
    if (isAvailable(service) && std::ranges::all_of(requiredServices, isAvailable))
        return true;
    ServicesManager::Handlers->ServiceUnavailable(service);
    return false;
}

void AvailabilityManager::ReportFailedService(ServiceEnum service, RequestedAction action) {
    if (action == RequestedAction::ReconnectDialog)
        return ServicesManager::Handlers->Disconnect(service, DisconnectReason::ServicesDown, 0);
    _timeAvailable[static_cast<size_t>(service)] = GameTime::RealSinceStart() + SecondsHeldBack;
    ServicesManager::Handlers->ServiceUnavailable(service);
}
