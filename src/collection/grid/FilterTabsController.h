#pragma once

#include "engine/SceneObject.h"
#include "engine/ui/Button.h"

// One attribute tab of a plain strip. Its child "SelectedGlow" shows that it was pressed last.
class FilterTab : public Component {
    DESCRIBED(FilterTab, Component)

public:
    // Its place in the strip.
    int FilterType = 0;

    Ref<Button> GetButton() const { return Object().GetComponentInChildren<Button>(Inactive::Include); }
    void SetSelectedState(bool isSelected) { Object().FindChild("SelectedGlow")->SetActive(isSelected); }
    void SetVisibility(bool isVisible) { Object().SetActive(isVisible); }

private:
    void Created() override { SetSelectedState(false); }
};

// A strip of attribute tabs that only shows which was pressed last. In reserve.
class FilterTabsController : public Component {
    DESCRIBED(FilterTabsController, Component)

public:
    void HandleTabClicked(int filterType);

private:
    void Created() override;

    Ref<SceneObject> TabContainer;
    std::vector<Ref<FilterTab>> _tabs;
};
