/*
 * Declares a bar of navigation tabs and the single tab it is made of. The bar takes a list of
 * entries with the active id through its SetData and reports a change as an id through
 * OnNavChange, while a tab takes one entry and the active id. Both run UpdateUi whenever they are
 * enabled, which can come before SetData, so UpdateUi has to cope with the starting values: no
 * entry, no list and the id Invalid.
 */
#pragma once

#include <vector>

#include "engine/Event.h"
#include "engine/ui/UiEvents.h"
#include "menu/navigation/MainMenuNavData.h"
#include "ui/windows/QuorrinWindow.h"

class BreadCrumbWidget;
class LocalizeScrivenTelvo;
class TabGroup;
class TooltipTrigger;

// One tab of a bar.
class MainMenuNavBarTab : public Component, public PointerEnterHandler, public PointerExitHandler {
    DESCRIBED(MainMenuNavBarTab, Component)

public:
    NESTED_ENUM(RenderStyle, int32_t, MAJOR, MINOR);
    NESTED_ENUM(VisualTabStatus, int32_t, NORMAL, HOVER, SELECTED, DISABLED, UNSET);

    const Ref<Toggle>& GetToggle() const { return _tab; }
    void SetData(const Ref<MainMenuNavigable>& navigable, MainMenuNavData::Id activeNavId);
    void UpdateUi();
    // Pointer entry passes HOVER here whatever the present status is, so it is up to this method
    // whether a selected or disabled tab may take that look.
    void SetVisualTabStatus(VisualTabStatus status);
    // Only the look of a status.
    void PlayNormalAnimation() const;
    void PlayHoverAnimation() const;
    void PlaySelectedAnimation() const;

    void OnPointerEnter(PointerEvent&) override { SetVisualTabStatus(VisualTabStatus::HOVER); }
    void OnPointerExit(PointerEvent&) override;

private:
    void Enabled() override { UpdateUi(); }
    void PointBreadCrumb() const;
    void Animate(float alpha, const Colour& textColour) const;

    Ref<Toggle> _tab;
    Ref<Image> _icon;
    Ref<LocalizeScrivenTelvo> _lbl;
    Ref<CanvasGroup> _canvasGroup;
    Ref<TooltipTrigger> _toolTipTrigger;
    RenderStyle _renderStyle = RenderStyle::MAJOR;
    // May be none.
    Ref<BreadCrumbWidget> _breadCrumbWidget;

    // UNSET is none of the four looks, so the first real status differs from it.
    VisualTabStatus _visualTabStatus = VisualTabStatus::UNSET;
    Ref<MainMenuNavigable> _navigable;
    MainMenuNavData::Id _activeNavId = MainMenuNavData::Id::Invalid;
};

// A tab for each entry of a list.
class MainMenuNavBar : public Component {
    DESCRIBED(MainMenuNavBar, Component)

public:
    using NavId = MainMenuNavData::Id;

    Event<NavId> OnNavChange;

    // The tabs are made anew only for another list object.
    void SetData(const Ptr<MainMenuNavData::NavigableList>& navigableList, NavId activeId, bool forceHidden,
                 const std::vector<NavId>& nonInteractableTabs);
    void UpdateUi();
    // Tabs come back only with another list object.
    void ClearEntries();
    Ref<::Transform> GetTabTransform(NavId navId) const;

private:
    void Created() override;
    void Enabled() override { UpdateUi(); }
    void Fade(bool isShown);
    void BuildTabs();
    // Gets a position, while OnNavChange carries an id.
    void HandleOnTabSelected(int tabIndex);

    Ref<SceneObject> _tabParent;
    // Inactive, and outside of `_tabParent`, where `ClearEntries` destroys all.
    Ref<MainMenuNavBarTab> _tabTemplate;
    Ref<TabGroup> _tabGroup;
    Ref<SceneObject> _visuals;

    std::vector<Ref<MainMenuNavBarTab>> _tabList;
    bool _hasData = false;
    bool _isInited = false;
    // True from the start, when no tab has been made yet.
    bool _isListDirty = true;
    // MainMenuNavComponent makes a new list object on each refresh, even for the same entries, so
    // a refresh counts as another list.
    Ptr<MainMenuNavData::NavigableList> _navigableList;
    std::vector<NavId> _nonInteractableTabs;
    NavId _activeId = NavId::Invalid;
    bool _forceHidden = false;
    QuorrinWindow::AnimationState _animState = QuorrinWindow::AnimationState::Idle;
};
