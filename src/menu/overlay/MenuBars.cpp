/*
 * Turns clicks on two plain sets of buttons into events, by handing pairs of button and event to
 * RaiseOnClick when the component is created.
 */
#include "menu/overlay/MenuBars.h"

#include "engine/SceneObject.h"
#include "menu/RaiseOnClick.h"

DESCRIBE(MainMenuCornerButton, _button, _visibleBarColors, _hiddenBarColors);
DESCRIBE(MainTabs, _alertsBtn, _packOpenBtn, _profileBtn, _deckBtn, _dealsBtn);

void MainTabs::Created() {
    RaiseOnClick(*this, {{_alertsBtn, OnAlerts},
                         {_packOpenBtn, OnPackOpen},
                         {_profileBtn, OnProfile},
                         {_deckBtn, OnDeck},
                         {_dealsBtn, OnDeals}});
}

DESCRIBE(OverlayMenu, _backBtn, _friendsBtn, _optionsBtn, _helpBtn);

void OverlayMenu::Created() {
    RaiseOnClick(*this, {{_backBtn, OnBack}, {_friendsBtn, OnFriends}, {_optionsBtn, OnOptions}, {_helpBtn, OnHelp}});
}

// Affects the back button alone, for screens that have nothing to go back to.
void OverlayMenu::SetBackButtonActive(bool isActive) {
    _backBtn->Object().SetActive(isActive);
}
