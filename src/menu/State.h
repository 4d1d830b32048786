#pragma once

#include <string>

#include "base/ClassWide.h"
#include "base/Ptr.h"
#include "engine/SceneObject.h"
#include "menu/ScreenLook.h"

class StateMachine;

// Where the machine goes, or can go back to. Without a name there is no such place.
struct StateInfo {
    std::string stateName;
    std::string subStateName = {};
    // What the state needs to know. The way back tells it again.
    Ptr<Record> Request = {};
    // Once the machine leaves for this state, no later wish replaces it.
    bool IsFinal = false;
};

// One screen of the menus: a child of the state machine, on an object named like its class, which is active only while
// the state is the current one. `Enabled` enters it, `Disabled` leaves it.
class State : public Component {
    DESCRIBED(State, Component)

public:
    static constexpr const char* PurchasePickerSubState = "PurchasePickerWin";

    // True from the machine's wish to leave until the state is left.
    bool IsExiting = false;
    // The name of the state's part to show; the machine sets it when it enters the state.
    std::string SubState;
    // Set by whoever led here; may be none.
    Ptr<Record> Request;

    // What belongs around the screen. States that show several things answer by what they show; they may be asked
    // before they are entered.
    virtual ScreenLook Look() const { return _look; }
    // The state's own animation. The machine leaves when it is over.
    virtual Routine StartExiting([[maybe_unused]] std::string newState) { co_return; }
    // True when the screen has faded by itself, or was never seen: then no black follows.
    virtual bool LeavesWithoutBlack() const { return false; }
    // What is left to do once the screen is black. The machine leaves when it is over.
    virtual Routine ExitBehindBlack() { co_return; }
    // True when the state has handled the player's wish to go back.
    virtual bool OnBack() { return false; }

    // The purchase picker lies over the state. The shop says so, by what is really open.
    bool IsBehindPicker() const { return _isBehindPicker; }
    void SetBehindPicker(bool isBehind);
    // The state is current, and not being left. Late answers must not draw anything without it.
    bool IsCurrent() const { return IsActiveAndEnabled() && !IsExiting; }

    // All of these do nothing while the state is locked.
    void ChangeState(const std::string& state) { ChangeState(StateInfo{state, ""}); }
    void ChangeState(const StateInfo& stateInfo);
    void ChangeState(const SceneObject& state) { ChangeState(state.Name()); }
    void Exit();
    bool IsLocked() const { return _isLocked; }
    void SetIsLocked(bool isLocked) { _isLocked = isLocked; }

    // Notes the name in `SubState` and tells the machine's listeners. Without listeners it does neither.
    void OnSubStateChanged(const std::string& subStateName);

    Ref<::StateMachine> StateMachine() const { return _stateMachine; }
    bool IsFirst() const { return Object().SiblingIndex() == 0; }
    bool IsLast() const { return Object().SiblingIndex() == Object().Parent()->ChildCount() - 1; }

    // The scene or the client is coming to its end: no state is entered any more.
    static bool IsShuttingDown() { return *_isShuttingDown; }
    static void HandleApplicationQuit() { *_isShuttingDown = true; }

protected:
    // The state's windows make room for the purchase picker, and come back unless the state is left meanwhile.
    virtual void HideForPurchasePicker() {}
    virtual void ShowAfterPurchasePicker() {}

    // Whoever overrides one of them calls it, too.
    void Created() override;
    void Destroyed() override { *_isShuttingDown = true; }

private:
    friend class StateMachine;

    static ClassWide<bool> _isShuttingDown;

    ScreenLook _look;

    Ref<::StateMachine> _stateMachine;
    bool _isLocked = false;
    bool _isBehindPicker = false;
};
