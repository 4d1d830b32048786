/*
 * Builds a row of tabs from a list of menu entries and keeps their look, selection and visibility
 * in step with the active id. `SetData` stores what it is given and `UpdateUi` applies it: it
 * fades the bar, rebuilds the tabs if the list has changed, and hands each tab its entry. A
 * selection in the tab group comes back through `HandleOnTabSelected`, which changes the active
 * id, raises `OnNavChange` and updates again. Tabs, toggles and entries share one order, so an
 * index in one is valid in the others.
 */
#include "menu/navigation/MainMenuNavBar.h"

#include <algorithm>
#include <utility>

#include "base/Format.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "menu/hints/BreadCrumbData.h"
#include "menu/hints/BreadCrumbWidget.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/input/TabGroup.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(MainMenuNavBarTab, _tab, _icon, _lbl, _canvasGroup, _toolTipTrigger, _renderStyle, _breadCrumbWidget);

using NavId = MainMenuNavData::Id;
using Location = BreadCrumbData::Location;

// In seconds, for both the alpha and the colour of the text.
constexpr float duration = 0.3f;
// The alpha of a tab that is neither hovered nor selected; the other two states use 1.
constexpr float fadePct = 0.75f;
constexpr Colour normalTextColor{184 / 255.f, 164 / 255.f, 126 / 255.f, 1};
constexpr Colour hoverTextColor{1, 1, 1, 1};
constexpr Colour selectedTextColor{248 / 255.f, 236 / 255.f, 212 / 255.f, 1};

// Connects entries with the place whose bread crumb their tab shows. An id that is not listed
// leaves the widget's location as it is.
constexpr std::pair<NavId, Location> BreadCrumbs[] = {
    {NavId::Solo, Location::NAV_MAJOR_SOLO},
    {NavId::Versus, Location::NAV_MAJOR_VERSUS},
    {NavId::Collection, Location::MAIN_MENU_COLLECTION},
    {NavId::Solo_Story, Location::NAV_MINOR_STORY},
    {NavId::Solo_Arena, Location::NAV_MINOR_SOLO_ARENA},
    {NavId::Vs_Casual, Location::NAV_MINOR_CASUAL},
    {NavId::Vs_Ranked, Location::NAV_MINOR_RANKED},
};

void MainMenuNavBarTab::SetData(const Ref<MainMenuNavigable>& navigable, NavId activeNavId) {
    _navigable = navigable;
    _activeNavId = activeNavId;
    UpdateUi();
}

void MainMenuNavBarTab::UpdateUi() {
    if (!_navigable)
        return;
    bool isSelected = _navigable->GetId() == _activeNavId;
    bool isNarrow = PlatformUtils::IsMobilePlatform() || PlatformUtils::IsAspectSquarish();
    // Needs a sprite from the entry as well as an icon object that is switched on in this tab.
    bool hasIcon = _navigable->GetIcon() && _icon && _icon->Object().IsActiveSelf();
    _lbl->SetKey(_navigable->GetTitleLocKey());
    // The title gives way when space is short, but not on the selected tab and not where no icon
    // could stand in for it. On a phone with icons on three tabs, just the selected one shows its
    // title.
    _lbl->Object().SetActive(isSelected || !isNarrow || !hasIcon);
    if (_icon)
        _icon->SetSprite(_navigable->GetIcon());
    _toolTipTrigger->SetLocKeys({_navigable->GetHelpTextLocKey()});
    PointBreadCrumb();

    if (isSelected)
        _tab->SetOn(true);
    SetVisualTabStatus(isSelected ? VisualTabStatus::SELECTED : VisualTabStatus::NORMAL);
}

void MainMenuNavBarTab::PointBreadCrumb() const {
    for (const auto& [id, location] : BreadCrumbs) {
        // The widget is optional, and its location is set just when it differs, as this runs on
        // each update of the tab.
        if (_breadCrumbWidget && id == _navigable->GetId() && _breadCrumbWidget->Location() != location)
            _breadCrumbWidget->SetLocation(location);
    }
}

void MainMenuNavBarTab::OnPointerExit(PointerEvent&) {
    // Goes by the toggle, so a selected tab returns to its selected look when the pointer leaves,
    // not to the normal one.
    SetVisualTabStatus(_tab->IsOn() ? VisualTabStatus::SELECTED : VisualTabStatus::NORMAL);
}

void MainMenuNavBarTab::SetVisualTabStatus(VisualTabStatus status) {
    // Updates ask for the same status again and again; stopping here keeps a running tween from
    // starting over.
    if (std::exchange(_visualTabStatus, status) == status)
        return;
    if (status == VisualTabStatus::NORMAL)
        PlayNormalAnimation();
    else if (status == VisualTabStatus::HOVER)
        PlayHoverAnimation();
    else if (status == VisualTabStatus::SELECTED)
        PlaySelectedAnimation();
}

void MainMenuNavBarTab::PlayNormalAnimation() const {
    Animate(fadePct, normalTextColor);
}

// On the second level, hovered and selected tabs exchange their colours.
void MainMenuNavBarTab::PlayHoverAnimation() const {
    Animate(1, _renderStyle == RenderStyle::MAJOR ? hoverTextColor : selectedTextColor);
}

void MainMenuNavBarTab::PlaySelectedAnimation() const {
    Animate(1, _renderStyle == RenderStyle::MAJOR ? selectedTextColor : hoverTextColor);
}

void MainMenuNavBarTab::Animate(float alpha, const Colour& textColour) const {
    Tween::Alpha(*_canvasGroup, alpha, {.Seconds = duration, .Curve = Curve::EaseIn});
    Tween::Colour(*_lbl->GetComponent<Label>(), textColour, {.Seconds = duration, .Curve = Curve::EaseIn});
}

DESCRIBE(MainMenuNavBar, _tabParent, _tabTemplate, _tabGroup, _visuals);

void MainMenuNavBar::Created() {
    _tabGroup->OnTabSelected.Add(this, &MainMenuNavBar::HandleOnTabSelected);
    _isInited = true;
}

void MainMenuNavBar::SetData(const Ptr<MainMenuNavData::NavigableList>& navigableList, NavId activeId, bool forceHidden,
                             const std::vector<NavId>& nonInteractableTabs) {
    _hasData = true;
    // Compares the pointers, not the entries, and must come before the new list is stored. The
    // `|=` keeps an earlier change alive when `UpdateUi` returned before it could build the tabs.
    _isListDirty |= navigableList != _navigableList;
    _navigableList = navigableList;
    _nonInteractableTabs = nonInteractableTabs;
    _activeId = activeId;
    _forceHidden = forceHidden;
    UpdateUi();
}

void MainMenuNavBar::UpdateUi() {
    // Needs data as well as the subscription made in `Created`, whichever comes first.
    if (!_hasData || !_isInited)
        return;
    bool hasEntries = MainMenuNavData::HasEntries(_navigableList);
    Fade(hasEntries && !_forceHidden);
    // An empty list fades the bar out but leaves `_isListDirty` set, so the tabs are built once a
    // list with entries arrives.
    if (!hasEntries)
        return;
    if (std::exchange(_isListDirty, false))
        BuildTabs();
    // Indexing the entries by tab is valid because `BuildTabs` makes one tab for each entry, in
    // order.
    for (size_t i = 0; i < _tabList.size(); i++) {
        Ref<MainMenuNavigable> entry = _navigableList->Entries[i];
        _tabList[i]->SetData(entry, _activeId);
        _tabList[i]->GetToggle()->SetInteractable(std::ranges::count(_nonInteractableTabs, entry->GetId()) == 0);
    }
}

void MainMenuNavBar::Fade(bool isShown) {
    using enum QuorrinWindow::AnimationState;
    // During a fade the target counts, not what is visible now. If the bar is fading out and
    // should be shown, this is false and a fade in starts; if it is already fading in, the same
    // request changes nothing.
    bool willBeShown = _animState == Idle ? _visuals->IsActiveSelf() : _animState == FadeIn;
    if (willBeShown == isShown)
        return;
    _animState = isShown ? FadeIn : FadeOut;
    auto play = isShown ? &AnimationUtils::PlayFadeInAnimation : &AnimationUtils::PlayFadeOutAnimation;
    play(*_visuals, {.CompleteCallback = Bound(this, [this] { _animState = Idle; })});
}

void MainMenuNavBar::BuildTabs() {
    // The exchange leaves `_tabList` empty before the new tabs are added, while the loop destroys
    // the old objects.
    for (const Ref<MainMenuNavBarTab>& tab : std::exchange(_tabList, {})) {
        if (tab)
            SceneObject::Destroy(&tab->Object());
    }
    std::vector<Ref<Toggle>> toggles;
    for (const Ref<MainMenuNavigable>& entry : _navigableList->Entries) {
        Ref<SceneObject> copy = SceneObject::Copy(_tabTemplate->Object(), _tabParent.Get());
        copy->SetName(Format("{0}Tab", entry->GetId()));
        // Makes the copy visible whatever the state of the template.
        copy->SetActive(true);
        _tabList.push_back(copy->GetComponent<MainMenuNavBarTab>());
        toggles.push_back(_tabList.back()->GetToggle());
    }
    // The toggles go over in the order of the entries, because `HandleOnTabSelected` turns the
    // index it receives back into an id through the list.
    _tabGroup->SetToggles(std::move(toggles));
}

void MainMenuNavBar::HandleOnTabSelected(int tabIndex) {
    NavId id = MainMenuNavData::GetIdFromIndex(tabIndex, _navigableList);
    // Selecting the tab that is already active ends here, without an event. Otherwise `_activeId`
    // has its new value before the listeners of `OnNavChange` run.
    if (std::exchange(_activeId, id) == id)
        return;
    OnNavChange(id);
    UpdateUi();
}

void MainMenuNavBar::ClearEntries() {
    // Clears whatever lies under the parent, not just the tabs in `_tabList`. The list is emptied
    // afterwards so that it keeps no references to destroyed tabs.
    for (const Ref<SceneObject>& child : _tabParent->Children())
        SceneObject::Destroy(child);
    _tabList.clear();
}

Ref<Transform> MainMenuNavBar::GetTabTransform(NavId navId) const {
    int index = MainMenuNavData::GetIndexFromId(navId, _navigableList);
    // Null for an id that is not in the list, and also when its tab has not been built. With index
    // 2 and an empty `_tabList`, the second test prevents a read past the end.
    return index >= 0 && index < std::ssize(_tabList) ? &_tabList[static_cast<size_t>(index)]->Transform() : nullptr;
}
