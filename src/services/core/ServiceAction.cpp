/*
 * Follows up a failed call by reporting the service as unavailable and refreshing it together with
 * the packages, as far as the service still holds a token.
 */
#include "services/core/ServiceAction.h"

#include "services/core/ServicesManager.h"

void ServiceAction::ReportFailure(const BackendService& service) {
    if (!service.AuthToken().empty() && !HTTPUtils::IsOfEndedSession())
        ServicesManager::Instance()->AvailabilityManager.ReportFailedService(service.GetServiceEnum());
    // Also runs for a call of an ended session, if the service has a token again by now.
    RefreshAfterFailure(service);
}

void ServiceAction::RefreshAfterFailure(const BackendService& service) {
    if (service.AuthToken().empty())
        return;
    auto services = ServicesManager::Instance();
    // The backend may have done it, and only its answer was lost.
    services->RefreshService(service.GetServiceEnum());
    services->RefreshService(ServiceEnum::Packages);
}
