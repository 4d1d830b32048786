#pragma once

#include <string>
#include <vector>

#include "engine/ui/Button.h"
#include "modes/landing/PromoPanelWidget.h"

class LocalizeScrivenTelvo;
class MenuEventsWidget;

struct LandingButtons {
    bool Misc = false;
    bool Store = false;
    bool Events = false;
};

// The first page of the menus. It leads nowhere itself: the main menu listens.
class MainMenuLandingWin : public Component {
    DESCRIBED(MainMenuLandingWin, Component)

public:
    Event<> OnSoloPlay;
    // Leads to all ways of playing against others.
    Event<> OnVersus;
    // No button raises these yet: a casual match, and playing on as the last time.
    Event<> OnVersusPlay;
    Event<> OnQuickPlay;
    Event<> OnFeatureArena;
    Event<const std::string&> OnFeatureShopFeaturedItems;
    Event<> OnFeatureQuellin;
    Event<const std::string&> OnFeatureShopItem;
    Event<> OnFeaturePacks;
    Event<> OnEventPressed;
    Event<> OnEventRewardPressed;
    Event<> OnPlay;
    Event<> OnStore;
    // Raised before the window of the personal offer opens, and after it has closed.
    Event<> OnTargetedSaleWinShow;
    Event<> OnTargetedSaleWinHide;

    static std::string GetLandingWinName();
    void UpdateUi();
    // Over all controls. The window's own group would not do for a lock: every fade ends by unlocking it.
    const Ref<CanvasGroup>& Controls() const { return _controls; }

    // --- For the tutorial ---

    void SetBtnsInteractable(LandingButtons usable);
    Ref<::Transform> GetMenuPlayBtnTransform() const { return &_playBtn->Transform(); }
    Ref<::Transform> GetStoreBtnTransform() const { return &_storeBtn->Transform(); }

private:
    void Created() override;
    void Enabled() override { StartRoutine(FollowEvents()); }
    void Disabled() override { StopAllRoutines(); }
    Routine FollowEvents();
    void ListenToButtons();
    void ShowBackground();
    void HandleOnPackagesRefresh(const std::string& type, const std::string& data);
    void HandleOnPromoPanelClick(PromoPanelWidget::PromoType promoType, const std::string& itemKey);

    Ref<CanvasGroup> _controls;
    Ref<Button> _playBtn;
    Ref<Button> _soloBtn;
    Ref<Button> _versusBtn;
    Ref<Button> _storeBtn;
    Ref<Button> _eventsBtn;
    Ref<LocalizeScrivenTelvo> _quickPlayLbl;
    Ref<TargetedSaleWidget> _targetedSaleWidget;
    Ref<MenuEventsWidget> _eventsWidget;
    std::vector<Ref<SceneObject>> _targetedSaleObjectsToHide;
    Ref<SceneObject> _promoPanelParent;
    Ref<SceneObject> _background;
    // May be none.
    Ref<SceneObject> _backgroundLowEnd;

    std::vector<Ref<PromoPanelWidget>> _promoPanels;
    bool _miscBtnsInteractable = true;
    bool _storeBtnInteractable = true;
    bool _eventsBtnInteractable = true;
};
