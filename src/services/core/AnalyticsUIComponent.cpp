#include "services/core/AnalyticsUIComponent.h"

#include "services/core/Analytics.h"
#include "services/core/ServicesManager.h"

DESCRIBE(AnalyticsUIComponent, _analyticsData);

// Windows also come and go while the client starts anew, when there is nowhere to report to.
static void Report(Analytics::EventType event, const std::string& window) {
    auto services = ServicesManager::Instance();
    if (services && !services->Endpoint(EndpointType::Analytics).empty())
        Analytics::Report(event, window);
}

void AnalyticsUIComponent::Enabled() {
    Report(Analytics::EventType::WindowEnable, _analyticsData);
}

void AnalyticsUIComponent::Disabled() {
    Report(Analytics::EventType::WindowDisable, _analyticsData);
}
