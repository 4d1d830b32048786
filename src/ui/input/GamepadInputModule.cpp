/*
 * Translates gamepad input into UI events for the selected object. EachFrame compares the wanted
 * state with _isActive and then activates, deactivates or processes. Process offers the input in a
 * fixed order, first movement, then confirm and cancel, then the game's own events, and stops as
 * soon as one step reports its event as used. Selection is shared with the pointer and the
 * windows, so the module remembers the last selected object to notice changes made by others.
 */
#include "ui/input/GamepadInputModule.h"

#include <utility>

#include "engine/input/InputEvents.h"
#include "engine/ui/Selection.h"
#include "ui/PlatformUtils.h"
#include "ui/input/GamepadInputManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UiInputController.h"

DESCRIBE(GamepadInputModule, m_ForceModuleActive, _firstSelected);

using GamepadInput::ActionType;

namespace {

bool WentDown(ActionType action) {
    return GamepadInputManager::Instance().GetActionThisFrame(action);
}

// Behind the loading screen a control stays selected, and still leads back or to other tabs.
bool CanBePressed(const Ref<SceneObject>& selected) {
    return selected && !UiInputController::IsBehindLoadingScreen(*selected);
}

struct Move {
    MoveDirection Direction;
    Vector2 Movement;
};

// Up gives a y of 1 here, while the sticks of GamepadInputManager are below 0 when pushed up.
// Other values of the direction give None, which callers take as no movement.
Move MoveOf(GamepadInput::Direction direction) {
    switch (direction) {
        case GamepadInput::Direction::Left:
            return {MoveDirection::Left, {-1, 0}};
        case GamepadInput::Direction::Right:
            return {MoveDirection::Right, {1, 0}};
        case GamepadInput::Direction::Up:
            return {MoveDirection::Up, {0, 1}};
        case GamepadInput::Direction::Down:
            return {MoveDirection::Down, {0, -1}};
        default:
            return {MoveDirection::None, {}};
    }
}

}  // namespace

// --- When it is active ---

bool GamepadInputModule::ShouldIgnoreEventsOnNoFocus() {
    // True only on desktops, where input is ignored while the game has no focus.
    return !PlatformUtils::IsMobilePlatform() && !PlatformUtils::IsConsolePlatform();
}

bool GamepadInputModule::IsModuleSupported() const {
    return ShouldActivateModule() || PlatformUtils::IsConsolePlatform();
}

bool GamepadInputModule::ShouldActivateModule() const {
    return m_ForceModuleActive || SettingsManager::UseGamepad();
}

void GamepadInputModule::EachFrame() {
    bool shouldBeActive = IsModuleSupported() && ShouldActivateModule();
    // The exchange stores the new state and compares the old one in one step, so activation and
    // deactivation each run only in the frame of the change.
    if (std::exchange(_isActive, shouldBeActive) == shouldBeActive) {
        if (_isActive)
            Process();
    } else if (shouldBeActive) {
        // The press with which the player takes up the gamepad does nothing else.
        ActivateModule();
    } else {
        DeactivateModule();
    }
    // Stored last, after handlers may have moved the selection. DeactivateModule then sees a
    // difference only if something was selected after this point.
    _lastSelected = Selection::Current();
}

void GamepadInputModule::ActivateModule() {
    if (!InputEvents::HasFocus() && ShouldIgnoreEventsOnNoFocus())
        return;
    Selection::SetByKeyboard(true);
    // Whatever is already selected keeps its place; _firstSelected only fills a gap.
    if (!Selection::Current())
        Selection::Set(_firstSelected);
}

void GamepadInputModule::DeactivateModule() {
    // If the pointer has selected something in this frame, that stays selected.
    if (Selection::Current() == _lastSelected)
        Selection::Clear();
}

// --- Events ---

void GamepadInputModule::Process() {
    if (!InputEvents::HasFocus() && ShouldIgnoreEventsOnNoFocus())
        return;
    if (Selection::IsBusy() || !Selection::SendsNavigation())
        return;
    // The order matters when several inputs arrive in one frame: if a move is used, a Confirm
    // pressed in that frame is not sent.
    if (!SendMoveEventToSelectedObject() && !SendSubmitEventToSelectedObject())
        SendQuorrinEventToSelectedObject();
}

Vector2 GamepadInputModule::GetRawMoveVector(GamepadInput::Direction direction) {
    return MoveOf(direction).Movement;
}

bool GamepadInputModule::SendUpdateEventToSelectedObject() {
    UiEvent event;
    UiEvents::Send(Selection::Current(), &UpdateSelectedHandler::OnUpdateSelected, event);
    return event.IsUsed();
}

bool GamepadInputModule::SendMoveEventToSelectedObject() {
    // Repeats are allowed, so holding a direction keeps moving the selection.
    Move move = MoveOf(GamepadInputManager::Instance().GetDirectionOrRepeat());
    if (move.Direction == MoveDirection::None)
        return false;
    // Marked before the event is sent, so that handlers already find the selection in keyboard
    // mode.
    Selection::SetByKeyboard(true);
    MoveEvent event;
    event.Direction = move.Direction;
    event.Movement = move.Movement;
    UiEvents::Send(Selection::Current(), &MoveHandler::OnMove, event);
    return event.IsUsed();
}

bool GamepadInputModule::SendSubmitEventToSelectedObject() {
    // Both events go to the same object, even if the first one moves the selection.
    Ref<SceneObject> selected = Selection::Current();
    UiEvent event;
    // CanBePressed is false for an empty selection, so TakesReturn is only asked about an existing
    // object.
    if (WentDown(ActionType::Confirm) && CanBePressed(selected) && Selection::TakesReturn(selected))
        UiEvents::SendUp(selected, &SubmitHandler::OnSubmit, event);
    // Not tied to CanBePressed, so the player can go back behind the loading screen.
    if (WentDown(ActionType::Cancel))
        UiEvents::SendUp(selected, &CancelHandler::OnCancel, event);
    return event.IsUsed();
}

bool GamepadInputModule::SendQuorrinEventToSelectedObject() {
    Ref<SceneObject> selected = Selection::Current();
    if (!selected)
        return false;
    bool isInspecting = GamepadInputManager::Instance().GetAction(ActionType::Inspect);
    // Notices a new selection, so that holding Inspect while moving from one card to the next
    // tells the new one too, although the button has not changed.
    bool isNew = std::exchange(_inspectEventData.InspectedObject, selected) != selected;
    // The exchange must stay on the left of the "or". On the right it would be skipped for a new
    // selection, and IsInspecting would keep its old value.
    if (std::exchange(_inspectEventData.IsInspecting, isInspecting) != isInspecting || isNew)
        UiEvents::SendUp(selected, &IInspectChangeHandler::OnInspectChange, _inspectEventData);

    UiEvent event;
    // If both sides go down in one frame, left wins. Tabs and pages are tested apart, so one of
    // each can be sent in the same frame.
    if (WentDown(ActionType::TabLeft))
        UiEvents::SendUp(selected, &ITabLeftHandler::OnTabLeft, event);
    else if (WentDown(ActionType::TabRight))
        UiEvents::SendUp(selected, &ITabRightHandler::OnTabRight, event);
    if (WentDown(ActionType::PageLeft))
        UiEvents::SendUp(selected, &IPageLeftHandler::OnPageLeft, event);
    else if (WentDown(ActionType::PageRight))
        UiEvents::SendUp(selected, &IPageRightHandler::OnPageRight, event);
    if (WentDown(ActionType::Advance) && CanBePressed(selected))
        UiEvents::SendUp(selected, &IAdvanceHandler::OnAdvance, event);
    // Inspecting has its own event data, so both are asked.
    return event.IsUsed() || _inspectEventData.IsUsed();
}
