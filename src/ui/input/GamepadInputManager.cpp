/*
 * Turns the state of the gamepad into actions, sticks and directions, at most once per frame. Each
 * query about input calls Update first, and the first one in a frame does the reading. The
 * hardware state is read first, then directions and actions are derived from it, so they agree
 * with each other.
 */
#include "ui/input/GamepadInputManager.h"

#include <algorithm>

#include "base/ClassWide.h"
#include "engine/GameTime.h"
#include "ui/PlatformUtils.h"

using namespace GamepadInput;
using Channel = DirectionState::Type;

GamepadInputManager& GamepadInputManager::Instance() {
    static ClassWide<GamepadInputManager> instance;
    return *instance;
}

void GamepadInputManager::Update() {
    // The reset also sets _frameCount back to 0, so it happens once and not in every frame without
    // permission.
    if (!PlatformUtils::IsGamepadAllowed()) {
        // Forgets all buttons: one that is held when gamepads are forbidden would count as held for ever.
        if (_frameCount != 0)
            *this = {};
        return;
    }
    if (GameTime::FrameNumber() == _frameCount)
        return;
    _frameCount = GameTime::FrameNumber();
    _hardwareType = MappingUtils::GetHardwareTypeForCurrentPlatform();
    // Must run before the next two steps, which work on the buttons and sticks it reads.
    _hardware.Update(MappingUtils::GetHardwareMapping(_hardwareType));
    _directions.Update(_hardware);
    _actions.Update(_hardware, MappingUtils::GetSelectedActionMapping());
}

void GamepadInputManager::ActionState::Update(const HardwareState& hardware, const ActionMapping& mapping) {
    for (size_t action = 0; action < IsDown.size(); action++) {
        ButtonType button = mapping.ActionToButton[action];
        // Invalid equals Count, which is one past the last button. Testing it first keeps the
        // array from being read outside its range.
        bool isMapped = button != ButtonType::Invalid;
        // Buttons may serve several actions: RBumper sets both TabRight and UseRing, and the
        // caller picks the one it means.
        IsDown[action] = isMapped && hardware.Buttons.IsDown[static_cast<size_t>(button)];
        PressedThisFrame[action] = isMapped && hardware.Buttons.PressedThisFrame[static_cast<size_t>(button)];
    }
}

ButtonType GamepadInputManager::GetButtonTypeMappedToAction(ActionType action) {
    // Needs no device and no Update. It must name the same table that GetSelectedActionMapping
    // returns, or texts would show another button than the one that acts.
    return action < ActionType::ActionCount ? Mappings::Action_Default.ActionToButton[static_cast<size_t>(action)]
                                            : ButtonType::Invalid;
}

bool GamepadInputManager::GetAction(ActionType action) {
    Update();
    return action < ActionType::ActionCount && _actions.IsDown[static_cast<size_t>(action)];
}

bool GamepadInputManager::GetActionThisFrame(ActionType action) {
    Update();
    return action < ActionType::ActionCount && _actions.PressedThisFrame[static_cast<size_t>(action)];
}

bool GamepadInputManager::GetAnyAction() {
    Update();
    // The cross and the stick directions are not mapped to actions, so moving them does not count
    // here.
    return std::ranges::any_of(_actions.IsDown, std::identity());
}

bool GamepadInputManager::GetAnyActionThisFrame() {
    Update();
    return std::ranges::any_of(_actions.PressedThisFrame, std::identity());
}

Vector2 GamepadInputManager::GetStick() {
    Update();
    return _hardware.Sticks.Vector[0];
}

Vector2 GamepadInputManager::GetSecondaryStick() {
    Update();
    return _hardware.Sticks.Vector[1];
}

const DirectionState& GamepadInputManager::Directions() {
    Update();
    return _directions;
}

Direction GamepadInputManager::GetDirection() {
    return Directions().GetDirection(Channel::Primary_FourWay);
}

Direction GamepadInputManager::GetDirectionThisFrame(bool allowRepeatDelay) {
    return Directions().GetDirectionThisFrame(Channel::Primary_FourWay, allowRepeatDelay).Direction;
}

GamepadInputManager::DirectionEvent GamepadInputManager::GetDirectionEvent_AllowDiagonals(bool allowRepeatDelay) {
    // Asks the Primary channel, where the other primary queries use Primary_FourWay.
    return Directions().GetDirectionThisFrame(Channel::Primary, allowRepeatDelay);
}

Direction GamepadInputManager::GetSecondaryDirection() {
    return Directions().GetDirection(Channel::Secondary_FourWay);
}

Direction GamepadInputManager::GetSecondaryDirectionThisFrame() {
    return Directions().GetDirectionThisFrame(Channel::Secondary_FourWay, false).Direction;
}
