#pragma once

#include "engine/ui/Button.h"

// A button in a corner, which has other colours while there is no bar behind it.
class MainMenuCornerButton : public Component {
    DESCRIBED(MainMenuCornerButton, Component)

public:
    void OnBarVisibilityChanged(bool isBarVisible) {
        _button->SetColours(isBarVisible ? _visibleBarColors : _hiddenBarColors);
    }

private:
    Ref<Button> _button;
    ColourSet _visibleBarColors;
    ColourSet _hiddenBarColors;
};

// A plain row of buttons to the large screens. In reserve.
class MainTabs : public Component {
    DESCRIBED(MainTabs, Component)

public:
    Event<> OnAlerts;
    Event<> OnPackOpen;
    Event<> OnProfile;
    Event<> OnDeck;
    Event<> OnDeals;

private:
    void Created() override;

    Ref<Button> _alertsBtn;
    Ref<Button> _packOpenBtn;
    Ref<Button> _profileBtn;
    Ref<Button> _deckBtn;
    Ref<Button> _dealsBtn;
};

// A plain set of the buttons that every screen has. In reserve.
class OverlayMenu : public Component {
    DESCRIBED(OverlayMenu, Component)

public:
    Event<> OnBack;
    Event<> OnFriends;
    Event<> OnOptions;
    Event<> OnHelp;

    void SetBackButtonActive(bool isActive);

private:
    void Created() override;

    Ref<Button> _backBtn;
    Ref<Button> _friendsBtn;
    Ref<Button> _optionsBtn;
    Ref<Button> _helpBtn;
};
