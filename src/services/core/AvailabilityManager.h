#pragma once

#include <cstdint>
#include <initializer_list>

#include "base/Enum.h"

// Decides how the failure of a service is shown to the player. The services root has the one of the process.
class AvailabilityManager {
public:
    // Count also stands for no service in particular.
    NESTED_ENUM(ServiceEnum, int32_t, General, Auth, Friends, PubSub, Inventory, Packages, Matching, Shop, Campaign,
                Rewards, Profile, Stats, Quests, Crafting, DailyRewards, Arena, Events, GenericInventory,
                ServerMessages, Presence, Chat, ErrorReporting, Analytics, Count);
    NESTED_ENUM(RequestedAction, int32_t, Default, ReconnectDialog);

    void ReportFailedService(ServiceEnum service, RequestedAction action = RequestedAction::Default);
    // A service that has failed may be called again at once.
    bool CanCall(ServiceEnum, std::initializer_list<ServiceEnum> = {}, bool /*failSilently*/ = false) { return true; }
};

using ServiceEnum = AvailabilityManager::ServiceEnum;
