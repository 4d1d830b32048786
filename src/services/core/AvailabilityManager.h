#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "base/Enum.h"

// Decides whether a backend action may be tried now, and how a failure is shown to the player. A failed service is free
// again at once, so nothing is refused until `ReportFailedService` sets a later time. The services root has the one of
// the process.
class AvailabilityManager {
public:
    // Count also stands for no service in particular.
    NESTED_ENUM(ServiceEnum, int32_t, General, Auth, Friends, PubSub, Inventory, Packages, Matching, Shop, Campaign,
                Rewards, Profile, Stats, Quests, Crafting, DailyRewards, Arena, Events, GenericInventory,
                ServerMessages, Presence, Chat, ErrorReporting, Analytics, Count);
    NESTED_ENUM(RequestedAction, int32_t, Default, ReconnectDialog);

    // False when one of the services is held back; the player is told then.
    bool CanCall(ServiceEnum service, std::span<const ServiceEnum> requiredServices = {}, bool failSilently = false);
    void ReportFailedService(ServiceEnum service, RequestedAction action = RequestedAction::Default);
    bool IsServiceAvailable(ServiceEnum service) const;

private:
    // In real seconds since the start.
    std::array<double, static_cast<size_t>(ServiceEnum::Count) + 1> _timeAvailable{};
};

using ServiceEnum = AvailabilityManager::ServiceEnum;
