#include "menu/overlay/MenuBars.h"

#include "engine/SceneObject.h"
#include "engine/ui/Button.h"

void RaiseOnClick(Component& owner, std::initializer_list<std::pair<Ref<Button>, const Event<>&>> buttons) {
    for (const auto& [button, event] : buttons) {
        if (button)
            button->OnClick.Add(&owner, [raised = &event] { (*raised)(); });
    }
}

DESCRIBE(MainMenuCornerButton) {
    FIELD(_button);
    FIELD(_visibleBarColors);
    FIELD(_hiddenBarColors);
}

DESCRIBE(MainTabs) {
    FIELD(_alertsBtn);
    FIELD(_packOpenBtn);
    FIELD(_profileBtn);
    FIELD(_deckBtn);
    FIELD(_dealsBtn);
}

void MainTabs::Created() {
    RaiseOnClick(*this, {{_alertsBtn, OnAlerts},
                         {_packOpenBtn, OnPackOpen},
                         {_profileBtn, OnProfile},
                         {_deckBtn, OnDeck},
                         {_dealsBtn, OnDeals}});
}

DESCRIBE(OverlayMenu) {
    FIELD(_backBtn);
    FIELD(_friendsBtn);
    FIELD(_optionsBtn);
    FIELD(_helpBtn);
}

void OverlayMenu::Created() {
    RaiseOnClick(*this, {{_backBtn, OnBack}, {_friendsBtn, OnFriends}, {_optionsBtn, OnOptions}, {_helpBtn, OnHelp}});
}

void OverlayMenu::SetBackButtonActive(bool isActive) {
    _backBtn->Object().SetActive(isActive);
}
