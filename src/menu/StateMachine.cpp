/*
 * Switches between child objects that stand for screens. ChangeState checks a wish, LeaveFor notes
 * it in _next and starts the Leave routine, and that sees the old state out before ChangeNow runs
 * Exit and Enter. Until then a later wish replaces the noted one, unless that is final. An
 * inactive machine skips the routine and changes at once. Look and LookOf tell what belongs around
 * the current state or a named one.
 */
#include "menu/StateMachine.h"

#include <utility>

#include "base/Format.h"
#include "base/Log.h"
#include "engine/Answer.h"
#include "ui/loading/LoadingScreenManager.h"

DESCRIBE(StateMachine, defaultStateIndex, defaultStateName, verbose, allowReentry, returnToDefaultOnDisable);

static constexpr const char* NoState = "None";

static ClassWide<Ref<StateMachine>> menus;

Ref<StateMachine> StateMachine::Instance() {
    return *menus;
}

void StateMachine::GoTo(const StateInfo& next) {
    if (IsWayFree())
        Instance()->ChangeState(next);
}

// None when there is no machine, no current state, or no State component on its object.
Ref<State> StateMachine::Current() {
    const Ref<SceneObject> current = Instance() ? Instance()->CurrentState() : nullptr;
    return current ? current->GetComponent<State>() : nullptr;
}

void StateMachine::Created() {
    *menus = this;
    InitializeStates();
}

void StateMachine::Log(const std::string& message) const {
    if (verbose)
        Log::Info(message, Name());
}

// --- Its states ---

void StateMachine::InitializeStates() {
    _cleanSetup = true;
    *State::_isShuttingDown = false;
    _stateLinks.clear();
    // The placeholder takes index 0, so children count from 1 and a default index of 0 means no
    // default state.
    states = {NoState};
    for (const auto& child : Object().Children()) {
        child->SetActive(false);
        // Of several children with the same name, the first keeps it. The others stay inactive and
        // cannot be reached.
        if (!_stateLinks.emplace(child->Name(), child).second) {
            _cleanSetup = false;
            continue;
        }
        states.push_back(child->Name());
        if (auto state = child->GetComponent<State>())
            state->_stateMachine = this;
    }
    // The default stands only if index and name agree. With the states None, A and B, index 2 with
    // "B" is kept, while index 2 with "A" falls back to None. A negative index becomes huge in the
    // cast and fails the range check.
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
    _next.reset();
    if (returnToDefaultOnDisable && defaultStateName != NoState &&
        (!currentState || currentState->Name() != defaultStateName))
        ChangeNow({defaultStateName});
}

// --- Changes ---

bool StateMachine::IsLocked() const {
    // A final wish locks the machine even if the current state is not locked.
    if (_next && _next->IsFinal)
        return true;
    auto state = currentState ? currentState->GetComponent<State>() : nullptr;
    return state && state->IsLocked();
}

void StateMachine::ChangeState(const StateInfo& next) {
    const std::string& state = next.stateName;
    if (!_stateLinks.contains(state)) {
        Log(
            Format("\"{0}\" does not contain a state by the name of \"{1}\" please verify the name of the state you "
                   "are trying to reach.",
                   Name(), state));
        return;
    }
    // Compares with the state that is still current, not with the one on its way. While A is being
    // left for B, a wish for A is ignored and B still comes, unless reentry is allowed.
    if (currentState && !allowReentry && state == currentState->Name()) {
        Log(Format("State change ignored. State machine \"{0}\" already in \"{1}\" state.", Name(), state));
        return;
    }
    LeaveFor(next);
}

// Does not check the name, reentry or the current state's lock, as ChangeState or its callers do.
// The name must belong to a child, because Enter looks it up with at(), which throws for an
// unknown one.
void StateMachine::LeaveFor(const StateInfo& next) {
    if (!Object().IsActive())
        return ChangeNow(next);
    if (_next && _next->IsFinal)
        return Log(
            Format("State change ignored. State machine \"{0}\" is on its way to \"{1}\".", Name(), _next->stateName));
    // A wish during the way out changes the target without starting a second routine. If B is
    // noted first and C follows during the animation, the machine ends up in C, although
    // StartExiting was told B.
    const bool isLeaving = _next.has_value();
    _next = next;
    if (!isLeaving)
        StartRoutine(Leave());
}

void StateMachine::ChangeNow(const StateInfo& next) {
    Exit();
    Enter(next);
}

// Whatever fails on the way out ends only that: the next state comes all the same.
Routine StateMachine::Leave() {
    if (auto leaving = currentState && currentState->IsActive() ? currentState->GetComponent<State>() : nullptr)
        co_await SeeOut(leaving);
    // Empties _next before the change, so a wish made by a listener during Exit or Enter counts as
    // new and gets its own routine.
    ChangeNow(*std::exchange(_next, {}));
}

Routine StateMachine::SeeOut(Ref<State> leaving) {
    // From here on IsCurrent is false, which keeps late answers from drawing on the screen.
    leaving->IsExiting = true;
    co_await leaving->StartExiting(_next->stateName);
    co_await WaitUntil([this] { return !_stayFor || !_stayFor->IsActive(); });
    // The state may have been destroyed during the waits above.
    if (!leaving)
        co_return;
    OnStateLeaving(leaving->Object());
    // _next is read again after the waits, so the choice of black follows the latest wish.
    if (leaving->LeavesWithoutBlack() || !ShouldBlackout(leaving->Look(), LookOf(_next->stateName)))
        co_return;
    Answer<> isBlack;
    LoadingScreenManager::Blackout(isBlack);
    co_await isBlack;
    if (leaving)
        co_await leaving->ExitBehindBlack();
}

void StateMachine::Exit() {
    if (!currentState)
        return;
    Log("(-) " + Name() + " EXITED state: " + currentState->Name());
    // Must come before currentState is cleared, since it asks for the state's place among its
    // siblings.
    ToggleAtEnds();
    if (!State::IsShuttingDown()) {
        OnStateExited(*currentState);
        auto state = currentState->GetComponent<State>();
        // Notes where the way back leads, with sub-state and request, before deactivation lets the
        // state clean up after itself. When the flag is set, nothing is noted.
        if (std::exchange(_clearPreviousStateOnNextStateChange, false))
            _previousStateInfo = {};
        else
            _previousStateInfo = {currentState->Name(), state ? state->SubState : "", state ? state->Request : nullptr};
        currentState->SetActive(false);
        // Resets the flags directly, as SetBehindPicker would notify listeners and could show the
        // windows again.
        if (state)
            state->IsExiting = state->_isBehindPicker = false;
    }
    currentState = nullptr;
}

void StateMachine::Enter(const StateInfo& next) {
    currentState = _stateLinks.at(next.stateName);
    // The child objects go first when the scene is destroyed.
    if (!currentState)
        return;
    ToggleAtEnds();
    Log("(+) " + Name() + " ENTERED state: " + next.stateName);
    if (State::IsShuttingDown())
        return;
    // Kept in a local variable, so the event and the activation concern the same object even if a
    // listener changes the current state.
    Ref<SceneObject> entered = currentState;
    // Listeners ask the state for its look, which may depend on these two.
    if (auto component = entered->GetComponent<State>()) {
        component->SubState = next.subStateName;
        component->Request = next.Request;
    }
    OnStateEntered(*entered);
    entered->SetActive(true);
}

static void Toggle(bool& isThere, const Event<>& entered, const Event<>& exited) {
    isThere = !isThere;
    isThere ? entered() : exited();
}

// Runs once on exit and once on entry, so the flags alternate: entering the first child sets
// _atFirst, leaving it clears it. A single child is both first and last and raises both pairs of
// events.
void StateMachine::ToggleAtEnds() {
    if (currentState->SiblingIndex() == 0)
        Toggle(_atFirst, OnFirstStateEntered, OnFirstStateExited);
    if (currentState->SiblingIndex() == Object().ChildCount() - 1)
        Toggle(_atLast, OnLastStateEntered, OnLastStateExited);
}

void StateMachine::GoBackToPreviousState(const std::string& fallbackState) {
    // A copy, because Exit overwrites the noted state, and on an inactive machine that happens
    // before Enter reads the target.
    StateInfo target = _previousStateInfo;
    if (target.stateName.empty())
        target.stateName = fallbackState;
    // Otherwise, going back from B to A would note B, and the next step back would return to B.
    // This way that step uses the fallback.
    ClearPreviousStateOnNextStateChange();
    ChangeState(target);
}

// --- What surrounds them ---

ScreenLook StateMachine::Look() const {
    const Ref<State> state = currentState ? currentState->GetComponent<State>() : nullptr;
    ScreenLook look = state ? state->Look() : ScreenLook();
    if (state && state->IsBehindPicker()) {
        look.Navigation = MainMenuNavWin::MainMenuNavWinStyle::HIDE_TITLE_AND_NAV_BARS;
        look.Bars = look.BarsOfPicker;
    }
    return look;
}

// Also answers for states that were not entered yet. An unknown name, or a child that is gone,
// gets the default look.
ScreenLook StateMachine::LookOf(const std::string& state) const {
    auto found = _stateLinks.find(state);
    auto component = found == _stateLinks.end() || !found->second ? nullptr : found->second->GetComponent<State>();
    return component ? component->Look() : ScreenLook();
}

bool StateMachine::ShouldBlackout(const ScreenLook& from, const ScreenLook& to) {
    // From a flat screen to one in the world goes through black; between two flat ones it does
    // not, unless either asks for it.
    return from.AlwaysThroughBlack || to.AlwaysThroughBlack || from.IsIn3d != to.IsIn3d;
}

std::string StateMachine::FindStateOf(MainMenuNavData::Id tab) const {
    for (const auto& [name, object] : _stateLinks) {
        // Invalid is excluded, or it would match the states that have no tab.
        if (tab != MainMenuNavData::Id::Invalid && LookOf(name).Tab == tab)
            return name;
    }
    return "";
}
