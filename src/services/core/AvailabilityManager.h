#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>

#include "base/Enum.h"

// Decides whether a backend action may be tried now, and how a failure is shown to the player. The services root has
// the one of the process.
class AvailabilityManager {
public:
    // Count also stands for no service in particular.
    NESTED_ENUM(ServiceEnum, int32_t, General, Auth, Friends, PubSub, Inventory, Packages, Matching, Shop, Campaign,
                Rewards, Profile, Stats, Quests, Crafting, DailyRewards, Arena, Events, GenericInventory,
                ServerMessages, Presence, Chat, ErrorReporting, Analytics, Count);
    NESTED_ENUM(RequestedAction, int32_t, Default, ReconnectDialog);

    // False, after telling the player, while one of the services is held back.
    bool CanCall(ServiceEnum service, std::initializer_list<ServiceEnum> requiredServices = {},
                 bool failSilently = false);
    void ReportFailedService(ServiceEnum service, RequestedAction action = RequestedAction::Default);
    bool IsServiceAvailable(ServiceEnum service) const;

private:
    // When each may be called again, in real seconds since the start.
    std::array<double, static_cast<size_t>(ServiceEnum::Count) + 1> _timeAvailable{};
};

using ServiceEnum = AvailabilityManager::ServiceEnum;
