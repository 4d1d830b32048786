#pragma once

#include "engine/SceneObject.h"
#include "menu/hints/BreadCrumbData.h"

// Marks the button that leads towards a new player's next quest.
class BreadCrumbWidget : public Component {
    DESCRIBED(BreadCrumbWidget, Component)

public:
    BreadCrumbData::Location Location() const { return _location; }
    void SetLocation(BreadCrumbData::Location location);
    bool ShouldBeVisible() const;

private:
    void Enabled() override;
    void UpdateUi();

    Ref<SceneObject> _visuals;
    BreadCrumbData::Location _location = BreadCrumbData::Location::BREAD_CRUMB_LOCATION_INVALID;

    bool _isListening = false;
};
