/*
 * Numbers the tabs under TabContainer in the order found and, on a click, lights the pressed one
 * and darkens the others.
 */
#include "collection/grid/FilterTabsController.h"

DESCRIBE(FilterTab) {}
DESCRIBE(FilterTabsController, TabContainer);

void FilterTabsController::Created() {
    _tabs = TabContainer->GetComponentsInChildren<FilterTab>(Inactive::Include);
    for (int type = 0; const Ref<FilterTab>& tab : _tabs) {
        // Tabs past the last type get no number and no click handler.
        if (type == static_cast<int>(AttributeFilterTypes::Count))
            break;
        tab->FilterType = type++;
        tab->GetButton()->OnClick.Add(this, [this, tab] { HandleTabClicked(tab->FilterType); });
    }
}

void FilterTabsController::HandleTabClicked(int filterType) {
    for (int place = 0; const Ref<FilterTab>& tab : _tabs)
        tab->SetSelectedState(place++ == filterType);
}
