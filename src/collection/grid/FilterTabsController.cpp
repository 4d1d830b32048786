#include "collection/grid/FilterTabsController.h"

#include "engine/ui/Button.h"

DESCRIBE(FilterTabsController, TabContainer);

void FilterTabsController::Created() {
    for (int type = 0; const Ref<Button>& tab : TabContainer->GetComponentsInChildren<Button>())
        tab->OnClick.Add(this, [this, type = type++] { HandleTabClicked(type); });
    HandleTabClicked(-1);
}

void FilterTabsController::HandleTabClicked(int filterType) {
    for (int type = 0; const Ref<Button>& tab : TabContainer->GetComponentsInChildren<Button>())
        tab->Object().FindChild("SelectedGlow")->SetActive(type++ == filterType);
}
