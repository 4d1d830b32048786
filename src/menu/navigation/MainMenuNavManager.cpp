/*
 * Keeps the current place of the menus, a major entry and a minor one below it, and tells
 * listeners and the navigation window of changes. Clicks, steps and SetNavIds lead to
 * SetMajorNavigable or SetMinorNavigable, which work out the slide direction, announce the exit,
 * store the new id and announce the entry. A new major entry also brings its own minor list and a
 * choice from it. UpdateData then hands the whole state to the window. Init has to run first, as
 * it picks the window and makes the major list.
 */
#include "menu/navigation/MainMenuNavManager.h"

#include <utility>

#include "base/Format.h"
#include "base/Log.h"
#include "menu/StateMachine.h"
#include "menu/hints/NewPlayer.h"
#include "ui/PlatformUtils.h"
#include "ui/windows/WinManager.h"

DESCRIBE(MainMenuNavManager, _navWin_Desktop, _navWin_Mobile);

namespace {

using MainMenuNavData::GetIdFromIndex;
using MainMenuNavData::GetIndexFromId;
using MainMenuNavData::HasEntries;
using MainMenuNavData::SlideStyle;
using NavId = MainMenuNavData::Id;
using List = Ptr<MainMenuNavData::NavigableList>;
using Style = MainMenuNavManager::Style;

constexpr NavId _defaultMajorNavId = NavId::Main;

// Going from index 1 to index 3 gives LEFT in the Normal style and RIGHT in Reverse; going back
// swaps the two. If either id is missing from the list there is no order to go by, so nothing
// slides.
SlideDirection GetNavChangeSlideDirections(const List& navList, NavId oldId, NavId newId, SlideStyle slideStyle) {
    int from = GetIndexFromId(oldId, navList), to = GetIndexFromId(newId, navList);
    if (from < 0 || to < 0 || slideStyle == SlideStyle::None)
        return SlideDirection::NONE;
    return (from <= to) == (slideStyle == SlideStyle::Normal) ? SlideDirection::LEFT : SlideDirection::RIGHT;
}

// Any wish that is not in the list falls back to the first entry, so callers pass Invalid when
// they have no preference. A list without entries gives Invalid.
NavId WantedOrFirst(NavId wanted, const List& list) {
    if (!HasEntries(list))
        return NavId::Invalid;
    return GetIndexFromId(wanted, list) >= 0 ? wanted : GetIdFromIndex(0, list);
}

// A step around the end of the list slides like any other in its direction.
std::pair<NavId, SlideStyle> FindNeighbour(const List& list, NavId current, int step) {
    int count = static_cast<int>(list->Entries.size());
    // A current id that is not in the list counts as -1, so a step of 1 lands on the first entry,
    // and a step of -1 gives -2 and thus the last. The list must have entries, which StepMajor and
    // StepMinor check beforehand.
    int index = GetIndexFromId(current, list) + step;
    if (index >= 0 && index < count)
        return {GetIdFromIndex(index, list), SlideStyle::Normal};
    // With four entries, a step of 1 from index 3 gives 4 and wraps to 0. Going from 3 to 0 would
    // slide RIGHT in the Normal style; Reverse makes it LEFT, as for the other steps forward.
    return {GetIdFromIndex(index < 0 ? count - 1 : 0, list), SlideStyle::Reverse};
}

// Asked by the callers of SetMajorNavigable and SetMinorNavigable, not inside them, so Init can
// set the first place without it.
bool IsChangeAllowed() {
    return WinManager::Instance()->IsNavChangeAllowed();
}

}  // namespace

void MainMenuNavManager::Init(StateMachine& stateMachine) {
    _navWin = PlatformUtils::IsMobileLayout() ? _navWin_Mobile : _navWin_Desktop;
    _majorNavigableList = MainMenuNavData::GetChildNavigableList(Object(), true);
    // Needs the list made above, since an id that is not in it is refused. It runs before the
    // window is switched on, so the window gets its data first.
    SetMajorNavigable(_defaultMajorNavId, NavId::Invalid, SlideStyle::Normal);

    _navWin->OnMajorNavChange.Add(this, &MainMenuNavManager::HandleOnMajorNavChange);
    _navWin->OnMinorNavChange.Add(this, &MainMenuNavManager::HandleOnMinorNavChange);
    _navWin->OnArrowClicked.Add(this, &MainMenuNavManager::HandleOnMinorArrowClicked);
    _navWin->OnBack.Add(this, &MainMenuNavManager::HandleOnBackClicked);
    _navWin->Object().SetActive(true);
    UpdateData();

    // The handlers added below read the style through this, so it has to be set before them.
    _stateMachine = &stateMachine;
    stateMachine.OnStateEntered.Add(this, &MainMenuNavManager::HandleOnStateEntered);
    stateMachine.OnSubStateChanged.Add(this, [this](auto&&...) { SetWinStyle(_stateMachine->Look().Navigation); });
    // A state entered before the handler was added is not announced again, so its style is fetched
    // by hand.
    HandleOnStateEntered();
}

// Does nothing before Init, when there is no window; what the fields hold by then goes out with
// Init's own calls.
void MainMenuNavManager::UpdateData() {
    if (_navWin)
        _navWin->SetData({.MajorList = _majorNavigableList,
                          .MajorId = _majorNavId,
                          .MinorList = _minorNavigableList,
                          .MinorId = _minorNavId,
                          .Style = _winStyle,
                          .NonInteractableTabs = _nonInteractableTabs});
}

void MainMenuNavManager::SetNonInteractableNavTabs(std::vector<NavId> tabs) {
    _nonInteractableTabs = std::move(tabs);
    UpdateData();
}

void MainMenuNavManager::SetBackBtnInteractable(bool isInteractable) {
    if (_navWin)
        _navWin->SetBackBtnInteractable(isInteractable);
}

// --- Going somewhere ---

void MainMenuNavManager::SetNavIds(NavId majorNavId, NavId minorNavId, SlideStyle slideStyle) {
    // The index is also -1 when there is no list yet, so one check covers a missing tab and a call
    // before Init. The message tells the two apart.
    if (GetIndexFromId(majorNavId, _majorNavigableList) < 0)
        return Log::Warning(Format("MainMenuNavManager.SetNavIds() {0} exit early. majorNavId:{1}, minorNavId:{2}",
                                   _majorNavigableList ? "with missing nav tab," : "called before Init()", majorNavId,
                                   minorNavId));
    if (!IsChangeAllowed())
        return;
    SetMajorNavigable(majorNavId, minorNavId, slideStyle);
    UpdateData();
}

void MainMenuNavManager::SetMajorNavigable(NavId majorNavId, NavId defaultMinorNavId, SlideStyle slideStyle) {
    // Choosing the current entry again only raises this event; the minor place stays, and
    // `defaultMinorNavId` is not used.
    if (majorNavId == _majorNavId)
        return OnNavEnterMajorAgain(majorNavId);
    if (GetIndexFromId(majorNavId, _majorNavigableList) < 0)
        return Log::Warning(Format(
            "MainMenuNavManager.SetMajorNavigable() with missing nav tab, exit early. majorNavId:{0}", majorNavId));
    // Asked before any event or change, so a refusal leaves the old place fully intact.
    if (MayEnterMajor && !MayEnterMajor(majorNavId))
        return;

    // Has to be worked out while `_majorNavId` still holds the old id. It is kept in a field
    // because an animator created later asks for it in its Init.
    _majorSlideDirection = GetNavChangeSlideDirections(_majorNavigableList, _majorNavId, majorNavId, slideStyle);
    OnNavExitMajor(_majorNavId, _majorSlideDirection);
    _majorNavId = majorNavId;

    auto entry = MainMenuNavData::GetNavigableFromId(majorNavId, _majorNavigableList);
    entry->SetNavigableActive(true);
    // Refreshed before it is read, so that children switched on or off since the last visit are
    // taken into account.
    entry->RefreshSubNavList(false);
    _minorNavigableList = entry->GetSubNavigationList();
    // Comes before OnNavEnterMajor, so listeners to that event find both ids up to date. Where the
    // minor id changes too, the order is exit major, exit minor, enter minor, enter major.
    SetMinorNavigable(WantedOrFirst(defaultMinorNavId, _minorNavigableList), SlideStyle::Normal);

    OnNavEnterMajor(majorNavId, _majorSlideDirection);
    UpdateData();
}

void MainMenuNavManager::SetMinorNavigable(NavId minorNavId, SlideStyle slideStyle) {
    // Covers Invalid to Invalid as well: a change between two major entries with nothing below
    // them raises no minor event.
    if (minorNavId == _minorNavId)
        return;
    _minorSlideDirection = GetNavChangeSlideDirections(_minorNavigableList, _minorNavId, minorNavId, slideStyle);
    OnNavExitMinor(_minorNavId, _minorSlideDirection);
    _minorNavId = minorNavId;
    // There is nothing below the major entry, so the old page is told to leave and none enters.
    // Both callers that can pass Invalid from an empty list update the window themselves.
    if (minorNavId == NavId::Invalid)
        return;
    auto entry = MainMenuNavData::GetNavigableFromId(minorNavId, _minorNavigableList);
    if (!entry)
        return;
    entry->SetNavigableActive(true);
    OnNavEnterMinor(minorNavId, _minorSlideDirection);
    UpdateData();
}

void MainMenuNavManager::RefreshCurrentMajorSubNavList(NavId activeMinorNavId, bool includeInactive) {
    auto entry = MainMenuNavData::GetNavigableFromId(_majorNavId, _majorNavigableList);
    if (!entry)
        return;
    entry->RefreshSubNavList(includeInactive);
    _minorNavigableList = entry->GetSubNavigationList();
    NavId chosen = WantedOrFirst(activeMinorNavId, _minorNavigableList);
    // Invalid asks for the first entry on purpose, so only a real id that was not found is worth a
    // warning.
    if (chosen != activeMinorNavId && activeMinorNavId != NavId::Invalid)
        Log::Warning(
            Format("RefreshCurrentMajorSubNavList() activeMinorNavId:{0} not found in minor nav list for "
                   "majorNavId:{1}",
                   activeMinorNavId, _majorNavId));
    // Goes through the handler for its check: while changes are barred, the list is renewed but
    // the minor id stays.
    HandleOnMinorNavChange(chosen);
    UpdateData();
}

// --- The player's wishes ---

void MainMenuNavManager::HandleOnMajorNavChange(NavId id) {
    if (IsChangeAllowed())
        SetMajorNavigable(id, NavId::Invalid, SlideStyle::Normal);
}

void MainMenuNavManager::HandleOnMinorNavChange(NavId id) {
    if (IsChangeAllowed())
        SetMinorNavigable(id, SlideStyle::Normal);
}

void MainMenuNavManager::HandleOnMinorArrowClicked(int direction) {
    // FindNeighbour wraps to the first or last entry and not by a remainder, so only single steps
    // make sense.
    if (direction == 1 || direction == -1)
        StepMinor(direction);
}

void MainMenuNavManager::StepMajor(int step) {
    if (!HasEntries(_majorNavigableList) || !IsChangeAllowed())
        return;
    auto [id, style] = FindNeighbour(_majorNavigableList, _majorNavId, step);
    SetMajorNavigable(id, NavId::Invalid, style);
}

void MainMenuNavManager::StepMinor(int step) {
    if (!HasEntries(_minorNavigableList) || !IsChangeAllowed())
        return;
    auto [id, style] = FindNeighbour(_minorNavigableList, _minorNavId, step);
    SetMinorNavigable(id, style);
}

// --- What the window shows ---

void MainMenuNavManager::HandleOnStateEntered() {
    // On entering a state, the navigation stays hidden until the main menu is unlocked, whatever
    // style the state asks for.
    const bool isUnlocked = NewPlayer::CheckProgress_IsMainMenuUnlocked();
    SetWinStyle(isUnlocked ? _stateMachine->Look().Navigation : Style::HIDE_ALL);
}

void MainMenuNavManager::SetWinStyle(Style style) {
    // The exchange stores the new style and gives back the old one, so the window gets data only
    // when the style really changes.
    if (std::exchange(_winStyle, style) != style)
        UpdateData();
}
