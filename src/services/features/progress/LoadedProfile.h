/*
 * Builds the answer that describes the player from the profile service and the generic inventory.
 * Where the manager or one of these services is missing, that part keeps its default, and the rest
 * is still filled in.
 */
#pragma once

#include "services/core/ServicesManager.h"
#include "services/core/neighbours/OwnProfile.h"
#include "services/features/collection/GenericInventory.h"
#include "services/features/progress/Profile.h"

// The player's own profile, from what the services have fetched.
class LoadedProfile : public OwnProfile {
    ProfileForOuidResponse Describe() override {
        ProfileForOuidResponse own;
        auto services = ServicesManager::Instance();
        if (services && services->Profile)
            own.profile = services->Profile->ProfileDescription();
        if (services && services->GenericInventory)
            own.categories = services->GenericInventory->GetSelectedCategories();
        return own;
    }
};
