#pragma once

#include <string>

#include "engine/Component.h"

// Reports when the window that carries it is shown and hidden.
class AnalyticsUIComponent : public Component {
    DESCRIBED(AnalyticsUIComponent, Component)

private:
    void Enabled() override;
    void Disabled() override;

    // Names the window.
    std::string _analyticsData;
};
