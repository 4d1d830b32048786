#pragma once

#include "engine/Component.h"
#include "onboarding/BreadCrumbData.h"

// Marks the button that leads towards a new player's next quest.
// STAND-IN
class BreadCrumbWidget : public Component {
    DESCRIBED(BreadCrumbWidget, Component)

public:
    BreadCrumbData::Location Location() const { return _location; }
    void SetLocation(BreadCrumbData::Location location) { _location = location; }

private:
    BreadCrumbData::Location _location = BreadCrumbData::Location::BREAD_CRUMB_LOCATION_INVALID;
};
