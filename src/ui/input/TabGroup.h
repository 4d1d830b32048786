#pragma once

#include <vector>

#include "engine/ui/ToggleGroup.h"

// The toggles of a strip of tabs, of which one is always on once the player has chosen.
class TabGroup : public ToggleGroup {
    DESCRIBED(TabGroup, ToggleGroup)

public:
    Event<int> OnTabSelected;

    void SetToggles(std::vector<Ref<Toggle>> toggles);
    // -1 when none is on.
    int GetActiveIndex() const;
    bool AreAnyTabsActive() const { return GetActiveIndex() >= 0; }
    // Asks the toggles themselves: they may have been set without an event.
    bool IsAnyToggleActive() const;
    // The nearest one that can be used, around the ends of the strip.
    void ActivateNextTab() { Step(1, "ActivateNextTab"); }
    void ActivatePreviousTab() { Step(-1, "ActivatePreviousTab"); }

private:
    void Created() override;
    void HandleTabClicked(size_t tab, bool isOn);
    void Step(int direction, const char* operation);

    std::vector<bool> _tabStates;
    std::vector<Ref<Toggle>> _toggles;
};
