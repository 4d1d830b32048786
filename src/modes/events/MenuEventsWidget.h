#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

class LocalizeScrivenTelvo;
class SaleTimerWidget;

// The tile of the current event on the landing page. It hides while the player can do nothing there.
class MenuEventsWidget : public Component {
    DESCRIBED(MenuEventsWidget, Component)

public:
    Event<> OnMainBtnPressed;
    Event<> OnRewardBtnPressed;

    void UpdateUi();
    void SetInteractability(bool isInteractable);

private:
    void Created() override;
    void HandleOnTimerExpired();

    Ref<Label> _eventNameText;
    Ref<Image> _eventBgImage;
    Ref<Button> _mainBtn;
    Ref<LocalizeScrivenTelvo> _btnText;
    Ref<Button> _rewardBtn;
    Ref<SaleTimerWidget> _timerWidget;
    Ref<LocalizeScrivenTelvo> _timerTextLbl;
    Ref<Label> _winsText;
    Ref<Label> _lossesText;
};
