#pragma once

#include <functional>
#include <vector>

#include "engine/Singleton.h"
#include "menu/navigation/MainMenuNavData.h"
#include "menu/navigation/MainMenuNavWin.h"
#include "ui/animation/AnimationUtils.h"

class StateMachine;

// Knows where in the menus the player is, and tells who listens when that changes. It changes no state itself: the main
// menu does that. Its children are the entries.
class MainMenuNavManager : public Singleton<MainMenuNavManager> {
    DESCRIBED(MainMenuNavManager, Component)

public:
    using NavId = MainMenuNavData::Id;
    using SlideStyle = MainMenuNavData::SlideStyle;
    using Style = MainMenuNavWin::MainMenuNavWinStyle;

    // A change of the top level raises them in this order.
    Event<NavId, SlideDirection> OnNavExitMajor;
    Event<NavId, SlideDirection> OnNavExitMinor;
    Event<NavId, SlideDirection> OnNavEnterMinor;
    Event<NavId, SlideDirection> OnNavEnterMajor;
    // The player wants to go where the navigation already is. The screen may be another one, since not all have a tab.
    Event<NavId> OnNavEnterMajorAgain;
    Event<> OnBack;
    // Asked before anything changes.
    std::function<bool(NavId majorNavId)> MayEnterMajor;

    void Init(StateMachine& stateMachine);

    NavId MajorNavId() const { return _majorNavId; }
    NavId MinorNavId() const { return _minorNavId; }
    SlideDirection MajorSlideDirection() const { return _majorSlideDirection; }
    SlideDirection MinorSlideDirection() const { return _minorSlideDirection; }
    bool IsBackButtonVisible() const { return MainMenuNavWin::ShowsBack(_winStyle); }

    // --- Going somewhere ---

    // The second id counts only when the first one changes. Does nothing while a dialog is open, unlike the next two.
    void SetNavIds(NavId majorNavId, NavId minorNavId, SlideStyle slideStyle);
    void SetMajorNavigable(NavId majorNavId, NavId defaultMinorNavId, SlideStyle slideStyle);
    void SetMinorNavigable(NavId minorNavId, SlideStyle slideStyle);
    // Shows or hides the tabs that begin inactive.
    void RefreshCurrentMajorSubNavList(NavId activeMinorNavId, bool includeInactive = false);
    void ShowInactiveTabs(NavId activeMinorNavId) { RefreshCurrentMajorSubNavList(activeMinorNavId, true); }

    // --- The player's wishes ---

    void HandleOnBackClicked() { OnBack(); }
    void HandleOnGamepadTabLeft() { StepMajor(-1); }
    void HandleOnGamepadTabRight() { StepMajor(1); }
    void HandleOnGamepadPageLeft() { StepMinor(-1); }
    void HandleOnGamepadPageRight() { StepMinor(1); }

    // --- For the tutorial ---

    void SetNonInteractableNavTabs(std::vector<NavId> tabs);
    Ref<::Transform> GetMajorNavTabTransform(NavId id) const { return _navWin->GetMajorNavTabTransform(id); }
    Ref<::Transform> GetMinorNavTabTransform(NavId id) const { return _navWin->GetMinorNavTabTransform(id); }
    Ref<::Transform> GetBackBtnTransform() const { return _navWin->GetBackBtnTransform(); }

    // For as long as a screen lets the button do nothing.
    void SetBackBtnInteractable(bool isInteractable);

private:
    void UpdateData();
    void SetWinStyle(Style style);
    void StepMajor(int step);
    void StepMinor(int step);
    void HandleOnMajorNavChange(NavId id);
    void HandleOnMinorNavChange(NavId id);
    void HandleOnMinorArrowClicked(int direction);
    void HandleOnStateEntered();

    Ref<MainMenuNavWin> _navWin_Desktop;
    Ref<MainMenuNavWin> _navWin_Mobile;

    Ref<StateMachine> _stateMachine;
    Ref<MainMenuNavWin> _navWin;
    NavId _majorNavId = NavId::Root;
    NavId _minorNavId = NavId::Root;
    SlideDirection _majorSlideDirection = SlideDirection::NONE;
    SlideDirection _minorSlideDirection = SlideDirection::NONE;
    Ptr<MainMenuNavData::NavigableList> _majorNavigableList;
    Ptr<MainMenuNavData::NavigableList> _minorNavigableList;
    std::vector<NavId> _nonInteractableTabs;
    Style _winStyle = Style::HIDE_NONE;
};
