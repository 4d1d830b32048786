/*
 * Turns the active tab of a TabGroup into the answer. The window's button, the gamepad and
 * ChooseMarked all end in Confirm, which stores the index of that tab.
 */
#include "match/input/choices/CustomCostPickController.h"

#include "engine/ui/Toggle.h"
#include "match/hud/prompts/CustomPickWin.h"
#include "match/session/GameNetworkManager.h"
#include "ui/input/TabGroup.h"

using GamepadBoardInput::ButtonPress;

DESCRIBE(CustomCostPickController, TabGroup);

void CustomCostPickController::Open(const CustomQuestion&) {
    const Ref<CustomPickWin> window = GetComponent<CustomPickWin>();
    window->OnConfirmPressed.Add(this, &CustomCostPickController::Confirm);
    TabGroup->OnTabSelected.Add(window.Get(), [window](int) { window->UpdateUi(true); });
    // Spectators see the tabs but cannot switch them.
    if (GameNetworkManager::Instance()->IsSpectating()) {
        for (const Ref<Toggle>& tab : TabGroup->Object().GetComponentsInChildren<Toggle>())
            tab->SetInteractable(false);
    }
}

Ref<LocalizeScrivenTelvo> CustomCostPickController::Prompt() const {
    return GetComponent<CustomPickWin>()->Prompt();
}

void CustomCostPickController::HandleButton(ButtonPress button) {
    // When no tab is active, an idle gamepad activates one, so that Advance has something to
    // confirm.
    if (button == ButtonPress::Right || (button == ButtonPress::Idle && !TabGroup->AreAnyTabsActive()))
        TabGroup->ActivateNextTab();
    else if (button == ButtonPress::Left)
        TabGroup->ActivatePreviousTab();
    else if (button == ButtonPress::Advance)
        Confirm();
}

void CustomCostPickController::Confirm() {
    // The first confirmation stands; later ones change nothing. Without an active tab the question
    // stays open.
    if (!_value && TabGroup->AreAnyTabsActive())
        _value = TabGroup->GetActiveIndex();
}
