#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/SceneObject.h"
#include "menu/State.h"

// Leads through the menus: its children are the states, and one of them is current.
//
//     MainMenuStates:
//       components: {StateMachine: {defaultStateIndex: 1, defaultStateName: InitializationState}}
//       children:
//         InitializationState: {active: false, components: {InitializationState: {}}}
//         MainMenu: {active: false, components: {MainMenu: {}}}
//
class StateMachine : public Component {
    DESCRIBED(StateMachine, Component)

public:
    // The machine of the menus; none in a match.
    static Ref<StateMachine> Instance();
    // How everything but the states themselves changes the screen. Does nothing while the current state is locked.
    static void GoTo(const StateInfo& next);
    // Asked before something closes to make room for the next state.
    static bool IsWayFree() { return Instance() && !Instance()->IsLocked(); }
    // None between two states, and in a match.
    static Ref<State> Current();

    // --- Changes: whatever the lock says; states go through State::ChangeState ---

    // Leaves when the current state is ready. Of several wishes until then, the last one counts.
    void ChangeState(const StateInfo& next);
    void ChangeState(const std::string& state, const std::string& subState) { ChangeState({state, subState}); }
    // A state that is current already begins anew.
    void LeaveFor(const StateInfo& next);
    // Leaves without a successor.
    void Exit();
    // Leads to the state before this one, or else to `fallbackState`. From there the player cannot go back again.
    void GoBackToPreviousState(const std::string& fallbackState);
    // The next state cannot go back.
    void ClearPreviousStateOnNextStateChange() { _clearPreviousStateOnNextStateChange = true; }
    // Holds every change back while that window is up, so that the player sees the end of it.
    void StayWhileShown(const Ref<SceneObject>& window) { _stayFor = window; }

    // --- Where it is ---

    // None between two states.
    const Ref<SceneObject>& CurrentState() const { return currentState; }
    // True when the current state is locked, or the machine is already leaving for a match.
    bool IsLocked() const;
    const StateInfo& PreviousStateInfo() const { return _previousStateInfo; }
    bool HasPreviousState() const { return !_previousStateInfo.stateName.empty(); }
    bool AtFirst() const { return _atFirst; }
    bool AtLast() const { return _atLast; }
    // What belongs around the current screen, or around the purchase picker that lies over it.
    ScreenLook Look() const;
    ScreenLook LookOf(const std::string& state) const;
    static bool ShouldBlackout(const ScreenLook& from, const ScreenLook& to);
    // Empty when no state belongs to that tab.
    std::string FindStateOf(MainMenuNavData::Id tab) const;

    // Raised while the state can still be seen.
    Event<SceneObject&> OnStateLeaving;
    Event<SceneObject&> OnStateExited;
    Event<SceneObject&> OnStateEntered;
    Event<SceneObject&, const std::string&> OnSubStateChanged;
    Event<> OnFirstStateEntered;
    Event<> OnFirstStateExited;
    Event<> OnLastStateEntered;
    Event<> OnLastStateExited;

    // --- Its states ---

    // Reads the states from the children again.
    void InitializeStates();
    // Enters the default state.
    void StartMachine();
    const std::map<std::string, Ref<SceneObject>>& StateLinks() const { return _stateLinks; }
    // "None", then the names of the states; the default one is an index here.
    const std::vector<std::string>& States() const { return states; }
    // No two states have the same name.
    bool CleanSetup() const { return _cleanSetup; }

    void Log(const std::string& message) const;

private:
    void Created() override;
    void FirstFrame() override { StartMachine(); }
    void Disabled() override;
    void Quitting() override { State::HandleApplicationQuit(); }

    void ChangeNow(const StateInfo& next);
    Routine Leave();
    Routine SeeOut(Ref<State> leaving);
    void Enter(const StateInfo& next);
    // Tells the listeners when the first or the last state is entered or left.
    void ToggleAtEnds();

    int32_t defaultStateIndex = 0;
    std::string defaultStateName = "None";
    bool verbose = true;
    bool allowReentry = false;
    bool returnToDefaultOnDisable = true;

    std::vector<std::string> states;
    std::map<std::string, Ref<SceneObject>> _stateLinks;
    bool _cleanSetup = false;
    Ref<SceneObject> currentState;
    bool _atFirst = false;
    bool _atLast = false;
    bool _clearPreviousStateOnNextStateChange = false;
    StateInfo _previousStateInfo;
    // Where the machine goes, while the current state is on its way out.
    std::optional<StateInfo> _next;
    Ref<SceneObject> _stayFor;
};
