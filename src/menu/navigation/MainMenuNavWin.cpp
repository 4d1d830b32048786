/*
 * Shows the back button, title, tabs and arrows for one place in the menus. SetData takes a Place,
 * looks its style up in a table and hands each part its share, and UpdateUi lets the parts draw
 * again from what they keep. Clicks go the other way: the window raises the events of its bars,
 * arrows and back button again as its own. Since parts may be enabled before they have data, the
 * title, the arrows and the window each hold a flag and draw nothing until their first SetData.
 */
#include "menu/navigation/MainMenuNavWin.h"

#include <algorithm>
#include <utility>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "menu/navigation/MainMenuNavBar.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/WinManager.h"

DESCRIBE(MainMenuNavTitle, _titleLbl, _icon);

void MainMenuNavTitle::SetData(const std::string& titleLocKey, const Asset<Sprite>& sprite, bool isVisible) {
    // Compared before the new values are stored. The `|=` keeps a change that could not be drawn
    // yet, and equal data leaves the flag alone, so the fade does not start again.
    _isDirty |= titleLocKey != _titleLocKey || sprite != _sprite || isVisible != _isVisible;
    _isDataSet = true;
    _titleLocKey = titleLocKey;
    _sprite = sprite;
    _isVisible = isVisible;
    UpdateUi();
}

void MainMenuNavTitle::UpdateUi() {
    // The exchange has to stand last: while the texts are loading the test ends before it, so the
    // title stays dirty and a later call draws it.
    if (!_isDataSet || LocalizationManager::IsLoading() || !std::exchange(_isDirty, false))
        return;
    // An empty key hides the label, which then keeps its former key.
    if (!_titleLocKey.empty())
        _titleLbl->SetKey(_titleLocKey);
    _titleLbl->Object().SetActive(!_titleLocKey.empty());
    // The title stands without the entry's icon.
    if (_icon)
        _icon->Object().SetActive(false);
    if (_isVisible)
        AnimationUtils::PlayFadeInAnimation(Object());
    else
        Object().SetActive(false);
}

DESCRIBE(MainMenuNavArrows, _leftBtn, _rightBtn);

void MainMenuNavArrows::Created() {
    _leftBtn->OnClick.Add(this, [this] { OnArrowClicked(-1); });
    _rightBtn->OnClick.Add(this, [this] { OnArrowClicked(1); });
}

void MainMenuNavArrows::SetData(const Ptr<MainMenuNavData::NavigableList>& navigableList, bool forceNavHidden) {
    _hasData = true;
    _navigableList = navigableList;
    _forceNavHidden = forceNavHidden;
    UpdateUi();
}

void MainMenuNavArrows::UpdateUi() {
    if (!_hasData)
        return;
    // Both arrows share one condition, so a list without entries hides the pair.
    for (const Ref<Button>& arrow : {_leftBtn, _rightBtn})
        arrow->Object().SetActive(!_forceNavHidden && MainMenuNavData::HasEntries(_navigableList));
}

DESCRIBE(MainMenuNavWin, _backBtn, _roomOfWindowsButton, _title, _gameName, _majorBar, _minorBar, _arrows);

namespace {

using Style = MainMenuNavWin::MainMenuNavWinStyle;
using enum Style;

// WithoutBack names the style that hides the same parts and the back button as well.
struct Shown {
    Style Of;
    bool Title;
    bool Bars;
    Style WithoutBack;
};

// A style shows the back button exactly when WithoutBack differs from it. HIDE_TITLE leads to
// HIDE_BACK_AND_TITLE, so it has the button; HIDE_ALL leads to itself, so it has none. A new row
// has to keep to this.
constexpr Shown Styles[] = {
    {HIDE_NONE, true, true, HIDE_BACK},
    {HIDE_BACK, true, true, HIDE_BACK},
    {HIDE_TITLE, false, true, HIDE_BACK_AND_TITLE},
    {HIDE_NAV_BARS, true, false, HIDE_BACK_AND_NAV_BARS},
    {HIDE_BACK_AND_TITLE, false, true, HIDE_BACK_AND_TITLE},
    {HIDE_BACK_AND_NAV_BARS, true, false, HIDE_BACK_AND_NAV_BARS},
    {HIDE_TITLE_AND_NAV_BARS, false, false, HIDE_ALL},
    {HIDE_ALL, false, false, HIDE_ALL},
};

// Rows are found by their style, so their order is free but for the first, which also serves a
// value that is not in the table.
const Shown& ShownBy(Style style) {
    auto found = std::ranges::find(Styles, style, &Shown::Of);
    return found == std::end(Styles) ? Styles[0] : *found;
}

}  // namespace

Style MainMenuNavWin::WithoutBack(Style style) {
    return ShownBy(style).WithoutBack;
}

void MainMenuNavWin::Created() {
    _majorBar->OnNavChange.Add(this, [this](NavId id) { OnMajorNavChange(id); });
    _minorBar->OnNavChange.Add(this, [this](NavId id) { OnMinorNavChange(id); });
    _arrows->OnArrowClicked.Add(this, [this](int direction) { OnArrowClicked(direction); });
    _backBtn->OnClick.Add(this, [this] { OnBack(); });
    // A resize only draws again, with the data of the last SetData.
    WinManager::Instance()->OnResize.Add(this, &MainMenuNavWin::UpdateUi);
}

void MainMenuNavWin::SetData(const Place& place) {
    _hasData = true;
    const Shown& shown = ShownBy(place.Style);
    _minorBar->SetData(place.MinorList, place.MinorId, !shown.Bars, place.NonInteractableTabs);
    _arrows->SetData(place.MinorList, !shown.Bars);

    // The main page shows the game's name where other places have their title, so at most one of
    // the two is visible.
    const bool isMain = place.MajorId == NavId::Main, showsTitle = shown.Title && !isMain;
    // An id that is not in the list has no entry to ask. The empty key then hides the label.
    if (MainMenuNavData::GetIndexFromId(place.MajorId, place.MajorList) < 0) {
        _title->SetData("", nullptr, showsTitle);
    } else {
        auto entry = MainMenuNavData::GetNavigableFromId(place.MajorId, place.MajorList);
        _title->SetData(entry->GetTitleLocKey(), entry->GetIcon(), showsTitle);
    }
    _gameName->SetActive(shown.Title && isMain);
    const bool showsBack = ShowsBack(place.Style);
    _backBtn->Object().SetActive(showsBack);
    // The landing pages of Solo and Versus put a button of their own before the title.
    _roomOfWindowsButton->SetActive(!showsBack && (place.MajorId == NavId::Solo || place.MajorId == NavId::Versus));
    UpdateUi();
}

void MainMenuNavWin::UpdateUi() {
    if (!_hasData)
        return;
    // Runs at every redraw, so the major bar never keeps entries.
    _majorBar->ClearEntries();
    _minorBar->UpdateUi();
    // The arrows' own object stays active; their UpdateUi decides about the two buttons.
    _arrows->Object().SetActive(true);
    _arrows->UpdateUi();
    _title->UpdateUi();
}

Ref<Transform> MainMenuNavWin::GetMajorNavTabTransform(NavId id) const {
    return _majorBar->GetTabTransform(id);
}

Ref<Transform> MainMenuNavWin::GetMinorNavTabTransform(NavId id) const {
    return _minorBar->GetTabTransform(id);
}

Ref<Transform> MainMenuNavWin::GetBackBtnTransform() const {
    return &_backBtn->Transform();
}

void MainMenuNavWin::SetBackBtnInteractable(bool isInteractable) {
    // It may be gone already when the menu ends.
    if (_backBtn)
        _backBtn->SetInteractable(isInteractable);
}
