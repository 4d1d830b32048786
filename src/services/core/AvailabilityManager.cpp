#include "services/core/AvailabilityManager.h"

#include "services/core/ServicesManager.h"

void AvailabilityManager::ReportFailedService(ServiceEnum service, RequestedAction action) {
    if (action == RequestedAction::ReconnectDialog)
        ServicesManager::Handlers->Disconnect(service, DisconnectReason::ServicesDown, 0);
    else
        ServicesManager::Handlers->ServiceUnavailable(service);
}
