#include "services/core/accounts/AccountSteps.h"

#include "services/core/BackendService.h"
#include "services/core/WhileConnected.h"

static void Refresh(ServiceEnum service, std::function<void()> callback) {
    if (auto found = ServicesManager::Instance()->Service(service))
        found->Refresh(WhileConnected(std::move(callback)));
    else
        callback();
}

void AccountSteps::RefreshProfileAndPackages(std::function<void()> callback) {
    Refresh(ServiceEnum::Profile, [callback] { Refresh(ServiceEnum::Packages, callback); });
}
