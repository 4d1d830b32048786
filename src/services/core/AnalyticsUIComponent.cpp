/*
 * Passes the window's name to the static Analytics::Report, which sends nothing while the services
 * or their address are lacking.
 */
#include "services/core/AnalyticsUIComponent.h"

#include "services/core/Analytics.h"

DESCRIBE(AnalyticsUIComponent, _analyticsData);

void AnalyticsUIComponent::Enabled() {
    Analytics::Report(Analytics::EventType::WindowEnable, _analyticsData);
}

void AnalyticsUIComponent::Disabled() {
    Analytics::Report(Analytics::EventType::WindowDisable, _analyticsData);
}
