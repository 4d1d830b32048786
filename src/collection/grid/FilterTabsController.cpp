#include "collection/grid/FilterTabsController.h"

DESCRIBE(FilterTab) {}
DESCRIBE(FilterTabsController, TabContainer);

void FilterTabsController::Created() {
    _tabs = TabContainer->GetComponentsInChildren<FilterTab>(Inactive::Include);
    for (int type = 0; const Ref<FilterTab>& tab : _tabs) {
        tab->FilterType = type++;
        tab->GetButton()->OnClick.Add(this, [this, type = tab->FilterType] { HandleTabClicked(type); });
    }
}

void FilterTabsController::HandleTabClicked(int filterType) {
    for (const Ref<FilterTab>& tab : _tabs)
        tab->SetSelectedState(tab->FilterType == filterType);
}
