#pragma once

#include "base/Enum.h"
#include "engine/SceneObject.h"
#include "engine/ui/Button.h"

// One attribute tab of a plain strip. Its child "SelectedGlow" shows that it was pressed last.
class FilterTab : public Component {
    DESCRIBED(FilterTab, Component)

public:
    // One of `FilterTabsController::AttributeFilterTypes`.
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
    // In the order of the tabs.
    NESTED_ENUM(AttributeFilterTypes, int32_t, Strength, Intelligence, Willpower, Agility, Endurance, Dual, Neutral,
                Count);

    void HandleTabClicked(int filterType);

private:
    void Created() override;

    Ref<SceneObject> TabContainer;
    std::vector<Ref<FilterTab>> _tabs;
};
