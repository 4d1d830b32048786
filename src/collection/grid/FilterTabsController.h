#pragma once

#include "engine/SceneObject.h"

// A strip of attribute tabs that only shows which was pressed last, by the child "SelectedGlow" of each. In reserve.
class FilterTabsController : public Component {
    DESCRIBED(FilterTabsController, Component)

public:
    // The type is the tab's place in the strip.
    void HandleTabClicked(int filterType);

private:
    void Created() override;

    Ref<SceneObject> TabContainer;
};
