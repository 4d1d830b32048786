/*
 * Keeps for each service the time from which it may be called again. ReportFailedService sets that
 * time, and CanCall compares it with the clock and tells the player through the handlers when it
 * refuses.
 */
#include "services/core/AvailabilityManager.h"

#include <algorithm>

#include "engine/GameTime.h"
#include "services/core/ServicesManager.h"

// A failed service may be called again at once.
static constexpr double SecondsHeldBack = 0;

bool AvailabilityManager::IsServiceAvailable(ServiceEnum service) const {
    return _timeAvailable[static_cast<size_t>(service)] < GameTime::RealSinceStart();
}

bool AvailabilityManager::CanCall(ServiceEnum service, std::initializer_list<ServiceEnum> requiredServices,
                                  bool /*failSilently*/) {
    // A service that fails now may be called now.
    auto isHeldBack = [this, now = GameTime::RealSinceStart()](ServiceEnum needed) {
        // With no seconds held back, a failure at 12.5 stores 12.5, and 12.5 < 12.5 is false, so a
        // call at that moment passes. IsServiceAvailable needs a later time than the stored one.
        return now < _timeAvailable[static_cast<size_t>(needed)];
    };
    if (!isHeldBack(service) && std::ranges::none_of(requiredServices, isHeldBack))
        return true;
    // Names the service that was asked for, even when only a required one is held back.
    ServicesManager::Handlers->ServiceUnavailable(service);
    return false;
}

void AvailabilityManager::ReportFailedService(ServiceEnum service, RequestedAction action) {
    // The dialog takes the place of the hold: this path leaves before any time is stored.
    if (action == RequestedAction::ReconnectDialog)
        return ServicesManager::Handlers->Disconnect(service, DisconnectReason::ServicesDown, 0);
    _timeAvailable[static_cast<size_t>(service)] = GameTime::RealSinceStart() + SecondsHeldBack;
    ServicesManager::Handlers->ServiceUnavailable(service);
}
