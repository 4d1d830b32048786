#include "menu/StateMachine.h"

#include <utility>

#include "base/Format.h"
#include "base/Log.h"

DESCRIBE(StateMachine) {
    FIELD(defaultStateIndex);
    FIELD(defaultStateName);
    FIELD(verbose);
    FIELD(allowReentry);
    FIELD(returnToDefaultOnDisable);
}

static constexpr const char* NoState = "None";

void StateMachine::Log(const std::string& message) const {
    if (verbose)
        Log::Info(message, Name());
}

// --- Its states ---

void StateMachine::InitializeStates() {
    _cleanSetup = true;
    *State::_isShuttingDown = false;
    _stateLinks.clear();
    states = {NoState};
    for (const auto& child : Object().Children()) {
        child->SetActive(false);
        if (!_stateLinks.emplace(child->Name(), child).second) {
            _cleanSetup = false;
            continue;
        }
        states.push_back(child->Name());
        if (auto state = child->GetComponent<State>())
            state->_stateMachine = this;
    }
    auto index = static_cast<size_t>(defaultStateIndex);
    if (index >= states.size() || states[index] != defaultStateName) {
        defaultStateIndex = 0;
        defaultStateName = NoState;
    }
}

void StateMachine::StartMachine() {
    if (defaultStateIndex >= 1)
        ChangeState(defaultStateName, "");
}

void StateMachine::Disabled() {
    if (returnToDefaultOnDisable && defaultStateName != NoState &&
        (!currentState || currentState->Name() != defaultStateName))
        ChangeNow(defaultStateName, "");
}

// --- Changes ---

bool StateMachine::IsLocked() const {
    auto state = currentState ? currentState->GetComponent<State>() : nullptr;
    return state && state->IsLocked();
}

void StateMachine::ChangeState(const std::string& state, const std::string& subState) {
    if (!_stateLinks.contains(state)) {
        Log(
            Format("\"{0}\" does not contain a state by the name of \"{1}\" please verify the name of the state you "
                   "are trying to reach.",
                   Name(), state));
        return;
    }
    if (currentState && !allowReentry && state == currentState->Name()) {
        Log(Format("State change ignored. State machine \"{0}\" already in \"{1}\" state.", Name(), state));
        return;
    }
    if (Object().IsActive())
        StartRoutine(Change(state, subState));
    else
        ChangeNow(state, subState);
}

void StateMachine::ChangeNow(const std::string& state, const std::string& subState) {
    Exit();
    Enter(state, subState);
}

Routine StateMachine::Change(std::string state, std::string subState) {
    const int request = ++_requests;
    auto leaving = currentState && currentState->IsActive() ? currentState->GetComponent<State>() : nullptr;
    if (leaving) {
        leaving->StartExiting(state);
        co_await WaitUntil([leaving] { return !leaving || !leaving->IsExiting; });
        // Something else was asked for meanwhile. A state that were only passed through could not take its windows
        // along.
        if (request != _requests)
            co_return;
    }
    ChangeNow(state, subState);
}

void StateMachine::Exit() {
    if (!currentState)
        return;
    Log("(-) " + Name() + " EXITED state: " + currentState->Name());
    if (currentState->SiblingIndex() == 0)
        ToggleAtFirst();
    if (currentState->SiblingIndex() == Object().ChildCount() - 1)
        ToggleAtLast();
    if (!State::IsShuttingDown()) {
        OnStateExited(*currentState);
        auto state = currentState->GetComponent<State>();
        if (std::exchange(_clearPreviousStateOnNextStateChange, false))
            _previousStateInfo = {};
        else
            _previousStateInfo = {currentState->Name(), state ? state->SubState : ""};
        currentState->SetActive(false);
    }
    currentState = nullptr;
}

void StateMachine::Enter(const std::string& state, const std::string& subState) {
    currentState = _stateLinks.at(state);
    // The scene is being taken apart.
    if (!currentState)
        return;
    if (currentState->SiblingIndex() == 0)
        ToggleAtFirst();
    if (currentState->SiblingIndex() == Object().ChildCount() - 1)
        ToggleAtLast();
    Log("(+) " + Name() + " ENTERED state: " + state);
    if (State::IsShuttingDown())
        return;
    Ref<SceneObject> entered = currentState;
    OnStateEntered(*entered);
    if (auto component = entered->GetComponent<State>())
        component->SubState = subState;
    entered->SetActive(true);
}

void StateMachine::ToggleAtFirst() {
    _atFirst = !_atFirst;
    _atFirst ? OnFirstStateEntered() : OnFirstStateExited();
}

void StateMachine::ToggleAtLast() {
    _atLast = !_atLast;
    _atLast ? OnLastStateEntered() : OnLastStateExited();
}

void StateMachine::GoBackToPreviousState(const std::string& fallbackState) {
    StateInfo target = _previousStateInfo;
    if (target.stateName.empty())
        target.stateName = fallbackState;
    ClearPreviousStateOnNextStateChange();
    ChangeState(target.stateName, target.subStateName);
}
