#include "services/core/accounts/AccountSteps.h"

#include "services/core/WhileConnected.h"

void AccountSteps::RefreshProfileAndPackages(std::function<void()> callback) {
    auto refreshPackages = [callback = WhileConnected(std::move(callback))] {
        ServicesManager::Instance()->RefreshService(ServiceEnum::Packages, callback);
    };
    ServicesManager::Instance()->RefreshService(ServiceEnum::Profile, WhileConnected(refreshPackages));
}
