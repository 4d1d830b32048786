/*
 * Keeps the gamepad's selection inside one window and feeds the window's input processors.
 * Enabling selects the default and reports to the window manager. While the window is in front,
 * each update runs the processors and then repairs a selection that has become invalid: the last
 * valid one comes first, then the default, then a stopgap. Each selection made here goes through
 * Select, which does nothing unless gamepads may lead. Cancel and tab presses that the window
 * doesn't use go on to its parents.
 */
#include "ui/windows/QuorrinWindow.h"

#include <algorithm>

#include "engine/input/Keyboard.h"
#include "engine/ui/DropdownRow.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selection.h"
#include "engine/ui/Slider.h"
#include "ui/PlatformUtils.h"
#include "ui/controls/QuorrinSlider.h"
#include "ui/input/ScrollRectGamepadInput.h"
#include "ui/input/TabGroup.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UiGamepadInputProcessor.h"
#include "ui/windows/UiInputController.h"
#include "ui/windows/WinManager.h"

DESCRIBE(QuorrinWindow, _defaultSelectable, _allowedSelectableParents);

// Can run repeatedly on the same window, since controls that have the companion are skipped.
// Inactive controls get theirs too, so they are ready when shown.
template <class Control, class Companion>
static void AddCompanions(SceneObject& window) {
    for (const Ref<Control>& control : window.GetComponentsInChildren<Control>(Inactive::Include)) {
        if (!control->template GetComponent<Companion>())
            control->Object().template AddComponent<Companion>();
    }
}

void QuorrinWindow::Enabled() {
    SelectDefault();
    if (auto manager = WinManager::Instance())
        manager->OnQuorrinWinEnabled(this);
}

void QuorrinWindow::Disabled() {
    // Processors are not kept for the next time: they must register again after the window is
    // enabled.
    _gamepadInputProcessors.clear();
    _lastValidSelectable = nullptr;
    if (auto manager = WinManager::Instance())
        manager->OnQuorrinWinDisabled(this);
}

// --- Selection ---

void QuorrinWindow::UpdateDefaultSelectable(Ref<SceneObject> selectable, bool selectNow) {
    _defaultSelectable = selectable;
    // A stopgap gives way to the new default even without selectNow, but a selection that the
    // player has made stays.
    if (selectNow || HasStopgap())
        SelectDefault();
}

void QuorrinWindow::SelectDefault() {
    // Without a default this forgets the old selection as well, so a later repair goes on to the
    // stopgap.
    _lastValidSelectable = _defaultSelectable;
    _stopgap = nullptr;
    if (!_defaultSelectable)
        return;
    Select(_defaultSelectable);
    AddGamepadCompanions();
}

// Without any selection nobody would hear the buttons that lead back or to other tabs.
void QuorrinWindow::SelectStopgap() {
    const auto controls = Object().GetComponentsInChildren<Selectable>();
    auto first = std::ranges::find_if(controls, &Selectable::IsInteractable);
    // With no interactable control the window itself is selected, so that it still hears the
    // buttons.
    Ref<SceneObject> stopgap = first == controls.end() ? &Object() : &(*first)->Object();
    // While the window is its own stopgap, UpdateAsFrontWindow comes here each time; this keeps it
    // from clearing and setting the same selection again.
    if (stopgap == Selection::Current())
        return;
    _stopgap = stopgap;
    Select(stopgap);
    AddGamepadCompanions();
}

bool QuorrinWindow::HasStopgap() const {
    return _stopgap && Selection::Current() == _stopgap;
}

bool QuorrinWindow::DEBUG_addComponentsForGamepad() {
    return PlatformUtils::IsGamepadAllowed();
}

// Runs with each default or stopgap selection, so controls added to the window since then are also
// provided for.
void QuorrinWindow::AddGamepadCompanions() {
    if (!DEBUG_addComponentsForGamepad())
        return;
    AddCompanions<ScrollView, ScrollRectGamepadInput>(Object());
    AddCompanions<Slider, QuorrinSlider>(Object());
    for (AddCompanion add : GamepadCompanions())
        add(Object());
}

// Ignores what is inactive or lies outside the window. The selection being replaced is remembered:
// going from A to B keeps A, so if B vanishes before the next update, that update returns to A. If
// neither the current nor the remembered one is valid, B itself is remembered.
void QuorrinWindow::SetSelectedGameObject(const Ref<SceneObject>& selectable) {
    if (!IsValidSelection(selectable))
        return;
    if (IsValidSelection(Selection::Current()))
        _lastValidSelectable = Selection::Current();
    else if (!IsValidSelection(_lastValidSelectable))
        _lastValidSelectable = selectable;
    Select(selectable);
}

void QuorrinWindow::Select(const Ref<SceneObject>& selectable) {
    if (!SettingsManager::UseGamepad())
        return;
    // Clearing first makes sure that the control hears of its selection, even if it was selected before.
    Selection::Clear();
    Selection::Set(selectable);
}

bool QuorrinWindow::IsValidSelection(const Ref<SceneObject>& selectable) const {
    return selectable && selectable->IsActive() && IsGameobjectAllowedChild(*selectable);
}

void QuorrinWindow::AddAllowedSelectableParent(const Ref<SceneObject>& parent) {
    if (std::ranges::find(_allowedSelectableParents, parent) == _allowedSelectableParents.end())
        _allowedSelectableParents.push_back(parent);
}

// A dropdown's row belongs to whichever window its owner belongs to, so the question is asked
// again for the owner.
bool QuorrinWindow::IsGameobjectAllowedChild(const SceneObject& object) const {
    // The list of a dropdown lies in front of all windows.
    if (auto row = object.GetComponent<DropdownRow>(); row && row->Owner())
        return IsGameobjectAllowedChild(row->Owner()->Object());
    // The allowed parents widen the window to objects elsewhere in the scene; entries that are
    // null are passed over.
    return object.IsOrLiesUnder(Object()) || std::ranges::any_of(_allowedSelectableParents, [&](const auto& parent) {
               return parent && object.IsOrLiesUnder(*parent);
           });
}

// --- Gamepad processors ---

void QuorrinWindow::RegisterUiGamepadInputProcessor(const Ref<UiGamepadInputProcessor>& processor) {
    // A processor listed twice would handle the same input twice in one update.
    if (std::ranges::find(_gamepadInputProcessors, processor) == _gamepadInputProcessors.end())
        _gamepadInputProcessors.push_back(processor);
}

void QuorrinWindow::UnregisterUiGamepadInputProcessor(const Ref<UiGamepadInputProcessor>& processor) {
    std::erase(_gamepadInputProcessors, processor);
}

// Answers whether the processor belongs to this window, so it is also true for one that was
// registered before.
bool QuorrinWindow::TryRegisterUiInputProcessor(const Ref<UiGamepadInputProcessor>& processor) {
    if (!processor || !IsGameobjectAllowedChild(processor->Object()))
        return false;
    RegisterUiGamepadInputProcessor(processor);
    return true;
}

bool QuorrinWindow::TryUnRegisterUiInputProcessor(const Ref<UiGamepadInputProcessor>& processor) {
    if (!processor || !IsGameobjectAllowedChild(processor->Object()))
        return false;
    UnregisterUiGamepadInputProcessor(processor);
    return true;
}

std::vector<QuorrinWindow::AddCompanion>& QuorrinWindow::GamepadCompanions() {
    // Created at the first call, so it can be filled while other globals are still being set up,
    // in whatever order.
    static std::vector<AddCompanion> companions;
    return companions;
}

// --- For the window manager ---

void QuorrinWindow::OnWindowFocus() {
    if (!SettingsManager::UseGamepad())
        return;
    // Goes through a copy, because a processor may register or unregister others in OnFocus, which
    // would invalidate the iterators of the member.
    for (const auto& processor : std::vector(_gamepadInputProcessors)) {
        if (processor)
            processor->OnFocus();
    }
}

void QuorrinWindow::UpdateAsFrontWindow() {
    if (!SettingsManager::UseGamepad())
        return;
    // A copy for the same reason: input may close a window and so clear the list. Processors
    // removed meanwhile still get their turn in this round if they are not null.
    for (const auto& processor : std::vector(_gamepadInputProcessors)) {
        if (processor)
            processor->ProcessInput();
    }
    // Comes after the processors, so that a selection they have changed or hidden is repaired in
    // the same update.
    if (!IsValidSelection(Selection::Current())) {
        if (IsValidSelection(_lastValidSelectable))
            Select(_lastValidSelectable);
        else if (_defaultSelectable)
            SelectDefault();
        else
            SelectStopgap();
    } else if (HasStopgap() && _stopgap == &Object()) {
        // The window had no control of its own to select; by now there may be one.
        SelectStopgap();
    }
    // Asked afresh, since the branches above may have selected something else.
    if (IsValidSelection(Selection::Current()))
        _lastValidSelectable = Selection::Current();
}

// --- Events ---

void QuorrinWindow::OnCancel(UiEvent& event) {
    // The key Escape is no cancel: UiInputController asks for whom it is. And a control may stay selected while
    // something else opens over its window.
    if (CancelHandler && !Keyboard::WentDown(Key::Escape) && !UiInputController::IsCovered(Object()))
        CancelHandler(event);
    // A handler that wants to keep the cancel must use the event. Sending starts at the parent, so
    // this window doesn't receive it a second time.
    if (!event.IsUsed())
        UiEvents::SendUp(Object().Parent(), &::CancelHandler::OnCancel, event);
}

void QuorrinWindow::OnSubmit(UiEvent& event) {
    if (SubmitHandler)
        SubmitHandler(event);
}

void QuorrinWindow::OnTabLeft(UiEvent& event) {
    // The first tab group found in the window takes the press and uses up the event. Without one,
    // the press goes up, so a window nested in a tabbed one doesn't block its tabs.
    if (auto tabs = Object().GetComponentInChildren<TabGroup>()) {
        event.Use();
        tabs->ActivatePreviousTab();
        return;
    }
    UiEvents::SendUp(Object().Parent(), &ITabLeftHandler::OnTabLeft, event);
}

// The counterpart of OnTabLeft; a change to the order of use and sending belongs in both.
void QuorrinWindow::OnTabRight(UiEvent& event) {
    if (auto tabs = Object().GetComponentInChildren<TabGroup>()) {
        event.Use();
        tabs->ActivateNextTab();
        return;
    }
    UiEvents::SendUp(Object().Parent(), &ITabRightHandler::OnTabRight, event);
}
