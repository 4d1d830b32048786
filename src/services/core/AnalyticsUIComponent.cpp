#include "services/core/AnalyticsUIComponent.h"

#include "services/core/Analytics.h"
#include "services/core/ServicesManager.h"

DESCRIBE(AnalyticsUIComponent) {
    FIELD(_analyticsData);
}

static void Report(Analytics::EventType event, const std::string& window) {
    if (auto root = ServicesManager::Instance())
        root->Analytics->SendEvent(event, window);
}

void AnalyticsUIComponent::Enabled() {
    Report(Analytics::EventType::WindowEnable, _analyticsData);
}

void AnalyticsUIComponent::Disabled() {
    Report(Analytics::EventType::WindowDisable, _analyticsData);
}
