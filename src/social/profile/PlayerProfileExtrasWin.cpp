/*
 * Runs the tabbed dialog for titles, statistics and matches. Show puts it into a popup and
 * switches on the wanted tab. A title picked in the panel goes to Titles::Select, whose callback
 * redraws the panel and then tells the owner through OnTitleChanged.
 */
#include "social/profile/PlayerProfileExtrasWin.h"

#include "base/Lists.h"
#include "engine/Bound.h"
#include "engine/ui/Toggle.h"
#include "social/profile/PlayerProfileTitles.h"
#include "ui/input/EventTriggers.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/UIPopupWindow.h"

DESCRIBE(PlayerProfileExtrasWin, _tabToggles, _titlesPanel);

void PlayerProfileExtrasWin::Created() {
    const size_t count = _tabToggles.size();
    for (size_t i = 0; i < count; i++) {
        // Left and right go round in a ring. With three tabs, the left of tab 0 is (0 + 3 - 1) % 3
        // = 2; adding count first keeps the unsigned index from going below zero.
        _tabToggles[i]->SetNavigation({.Mode = NavigationMode::Explicit,
                                       .Left = _tabToggles[(i + count - 1) % count],
                                       .Right = _tabToggles[(i + 1) % count]});
        _tabToggles[i]->Object().AddComponent<MoveEventTrigger>()->Handler = [this](const MoveEvent& event) {
            if (event.Direction == MoveDirection::Down)
                SelectFirstOfPage();
        };
    }
    // OnTitleChanged is read when the answer comes, not when the handler is made, so the owner may
    // set it after Created.
    auto answered = [this] {
        _titlesPanel->UpdateUi();
        if (OnTitleChanged)
            OnTitleChanged();
    };
    _titlesPanel->OnTitleItemSelected.Add(
        this, [answered = Bound(this, answered)](const std::string& key) { Titles::Select(key, answered); });
}

// Looks for it at each press, because the titles come later than their page.
void PlayerProfileExtrasWin::SelectFirstOfPage() {
    auto controls = Object().GetComponentsInChildren<Selectable>();
    // The tabs are selectable children too, and without this one of them could be chosen in place
    // of a control on the page.
    std::erase_if(controls, [this](const Ref<Selectable>& control) {
        return !control->IsInteractable() || Lists::Contains(_tabToggles, control);
    });
    if (!controls.empty())
        controls.front()->Select();
}

void PlayerProfileExtrasWin::Show(UIPopupWindow& popupWindowRoot, ProfileExtrasTab activeTab) {
    popupWindowRoot.Object().SetActive(true);
    popupWindowRoot.SetTitleText(Localized("profile.title"));
    popupWindowRoot.Show({.Object = &Object(), .ShowCloseBtn = true, .ClickingBackgroundTriggersHide = true});
    // The enum value is the index, so _tabToggles must keep the order of ProfileExtrasTab.
    _tabToggles[static_cast<size_t>(activeTab)]->SetOn(true);
}
