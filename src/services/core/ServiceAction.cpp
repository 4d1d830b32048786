#include "services/core/ServiceAction.h"

#include "services/core/ServicesManager.h"

void ServiceAction::ReportFailure(const BackendService& service) {
    if (service.AuthToken().empty())
        return;
    auto services = ServicesManager::Instance();
    services->AvailabilityManager.ReportFailedService(service.GetServiceEnum());
    // The backend may have done it, and only its answer was lost.
    services->RefreshService(service.GetServiceEnum());
    services->RefreshService(ServiceEnum::Packages);
}
