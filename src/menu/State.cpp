/*
 * Ties a screen to the state machine on its parent object, passes on its wishes to change or exit,
 * and reports its sub-state. Without a machine these calls do nothing.
 */
#include "menu/State.h"

#include <utility>

#include "menu/StateMachine.h"

DESCRIBE(State, _look);

ClassWide<bool> State::_isShuttingDown;

void State::Created() {
    if (auto parent = Object().Parent())
        _stateMachine = parent->GetComponent<::StateMachine>();
}

void State::ChangeState(const StateInfo& stateInfo) {
    if (_stateMachine && !_stateMachine->IsLocked())
        _stateMachine->ChangeState(stateInfo);
}

// Unlike ChangeState, this leaves at once, without the exit animation or black, and no state
// follows.
void State::Exit() {
    if (_stateMachine && !_stateMachine->IsLocked())
        _stateMachine->Exit();
}

void State::OnSubStateChanged(const std::string& subStateName) {
    if (!_stateMachine || !_stateMachine->OnSubStateChanged.HasHandlers())
        return;
    SubState = subStateName;
    _stateMachine->OnSubStateChanged(Object(), subStateName);
}

void State::SetBehindPicker(bool isBehind) {
    if (std::exchange(_isBehindPicker, isBehind) == isBehind)
        return;
    // The picker's name is announced but not stored, so SubState still holds the name to announce
    // when the picker closes.
    if (_stateMachine)
        _stateMachine->OnSubStateChanged(Object(), isBehind ? PurchasePickerSubState : SubState);
    if (isBehind)
        HideForPurchasePicker();
    else if (IsCurrent())
        ShowAfterPurchasePicker();
}
