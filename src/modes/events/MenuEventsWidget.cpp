#include "modes/events/MenuEventsWidget.h"

#include "app/menu/overlay/MenuBars.h"

DESCRIBE(MenuEventsWidget) {
    FIELD(_mainBtn);
    FIELD(_rewardsBtn);
}

void MenuEventsWidget::Created() {
    RaiseOnClick(*this, {{_mainBtn, OnMainBtnPressed}, {_rewardsBtn, OnRewardBtnPressed}});
}

void MenuEventsWidget::SetInteractability(bool isInteractable) {
    _mainBtn->SetInteractable(isInteractable);
    _rewardsBtn->SetInteractable(isInteractable);
}
