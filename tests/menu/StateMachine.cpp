/*
 * Checks how a StateMachine moves between its states: who is active, what is reported, and what
 * happens to wishes that arrive while a state is still leaving. The fixture builds a small menu
 * whose Story is a SlowState, so that a test can hold the machine between two states for as long
 * as it likes. Entries and exits are noted in story as "+Name" and "-Name", and their order is
 * compared.
 */
#include "menu/StateMachine.h"

#include <gtest/gtest.h>

#include "tests/support/engine/TestClient.h"

using Names = std::vector<std::string>;

namespace {

// Leaves when the test lets it.
class SlowState : public State {
    DESCRIBED(SlowState, State)

public:
    // Notes the goal and then holds the machine back until a test sets MayLeave. The goal noted is
    // the one at the start of leaving, even if another wish replaces it later.
    Routine StartExiting(std::string newState) override {
        LeavesFor = newState;
        co_await WaitUntil([this] { return MayLeave; });
    }
    std::string LeavesFor;
    bool MayLeave = false;
};
DESCRIBE(SlowState) {}

class StateMachineTest : public testing::Test {
protected:
    StateMachineTest() {
        auto object = SceneObject::Make("Menus");
        // Built while inactive, so that the machine wakes up only when its states are all there.
        object->SetActive(false);
        // The second shop is left out, and the setup isn't clean.
        for (const char* name : {"MainMenu", "Shop", "Deck", "Shop"})
            SceneObject::Make(name, object.Get())->AddComponent<State>();
        SceneObject::Make("Story", object.Get())->AddComponent<SlowState>();
        machine = object->AddComponent<StateMachine>();
        object->SetActive(true);
        machine->OnStateEntered.Add([this](SceneObject& state) { story.push_back("+" + state.Name()); });
        machine->OnStateExited.Add([this](SceneObject& state) { story.push_back("-" + state.Name()); });
        // Each test starts in MainMenu, and this first entry is not part of its story.
        machine->ChangeState("MainMenu", "");
        story.clear();
    }

    template <class T = State>
    T& In(const char* name) {
        // An unknown name throws here, and a T that does not fit the state would give a null
        // reference, so Story alone may be asked for as SlowState.
        return *machine->StateLinks().at(name)->GetComponent<T>();
    }
    std::string Current() const { return machine->CurrentState()->Name(); }

    TestClient client;
    Ref<StateMachine> machine;
    Names story;
};

}  // namespace

TEST_F(StateMachineTest, OnlyTheCurrentStateIsActive) {
    EXPECT_FALSE(machine->CleanSetup());
    // The list begins with "None", and the second "Shop" does not appear in it.
    EXPECT_EQ(machine->States(), (Names{"None", "MainMenu", "Shop", "Deck", "Story"}));
    EXPECT_TRUE(machine->AtFirst());

    In("MainMenu").ChangeState("Shop");
    EXPECT_EQ(story, (Names{"-MainMenu", "+Shop"}));
    EXPECT_TRUE(In("Shop").IsActiveAndEnabled());
    EXPECT_FALSE(In("MainMenu").IsActiveAndEnabled());
    EXPECT_FALSE(machine->AtFirst());
}

TEST_F(StateMachineTest, StaysWhereItIsForAnUnknownStateAndTheCurrentOne) {
    machine->ChangeState("Shop", "");
    story.clear();
    machine->ChangeState("Nowhere", "");
    machine->ChangeState("Shop", "");
    EXPECT_EQ(story, Names());
    EXPECT_TRUE(client.HasLogged("\"Menus\" does not contain a state by the name of \"Nowhere\""));
    EXPECT_TRUE(client.HasLogged("State change ignored. State machine \"Menus\" already in \"Shop\" state."));
}

TEST_F(StateMachineTest, WaitsUntilAStateIsReadyToLeave) {
    machine->ChangeState("Story", "");
    auto& slow = In<SlowState>("Story");
    slow.ChangeState("Deck");
    client.Run(0.1);
    EXPECT_EQ(Current(), "Story");
    EXPECT_EQ(slow.LeavesFor, "Deck");
    // While it is leaving, the state no longer calls itself current, although the machine still
    // names it as such.
    EXPECT_FALSE(slow.IsCurrent());
    slow.MayLeave = true;
    client.Step();
    EXPECT_EQ(Current(), "Deck");
}

TEST_F(StateMachineTest, WaitsForNothingWhileNobodySeesIt) {
    machine->ChangeState("Story", "");
    // MayLeave is still false here, but an inactive machine changes at once and does not wait for
    // the state.
    machine->Object().SetActive(false);
    machine->ChangeState("Shop", "");
    EXPECT_EQ(Current(), "Shop");
}

TEST_F(StateMachineTest, TheLastPressWhileLeavingDecidesAndKeepsTheWayBack) {
    machine->ChangeState("Story", "");
    story.clear();
    machine->ChangeState("Shop", "");
    // Replaces the wish for Shop, and the repeated Deck changes nothing. Shop is never entered, so
    // the way back leads to Story.
    machine->ChangeState("Deck", "");
    machine->ChangeState("Deck", "");
    In<SlowState>("Story").MayLeave = true;
    client.Run(0.1);
    EXPECT_EQ(story, (Names{"-Story", "+Deck"}));
    EXPECT_EQ(machine->PreviousStateInfo().stateName, "Story");
}

TEST_F(StateMachineTest, NoWishReplacesAWayThatIsFinal) {
    machine->ChangeState("Story", "");
    machine->ChangeState("Shop", "");
    machine->ChangeState({.stateName = "Deck", .IsFinal = true});
    EXPECT_TRUE(machine->IsLocked());
    // Neither an ordinary change nor LeaveFor gets past the final Deck. The lock lasts until Deck
    // is entered.
    machine->ChangeState("Shop", "");
    machine->LeaveFor({"MainMenu"});
    In<SlowState>("Story").MayLeave = true;
    client.Run(0.1);
    EXPECT_EQ(Current(), "Deck");
    EXPECT_FALSE(machine->IsLocked());
}

TEST_F(StateMachineTest, LockKeepsStatesButNotTheMachine) {
    In("MainMenu").SetIsLocked(true);
    // With the lock set, the state's own ChangeState and Exit do nothing, while the same wish
    // given to the machine is carried out.
    In("MainMenu").ChangeState("Shop");
    In("MainMenu").Exit();
    EXPECT_EQ(Current(), "MainMenu");
    machine->ChangeState("Shop", "");
    EXPECT_EQ(Current(), "Shop");
}

TEST_F(StateMachineTest, GoesBackOnce) {
    machine->ChangeState("Shop", "Cards");
    machine->ChangeState("Deck", "");
    // Leads from Deck to Shop together with its sub-state "Cards". That uses up the memory, so the
    // second call falls back on the name it is given.
    machine->GoBackToPreviousState("MainMenu");
    EXPECT_EQ(Current() + " " + In("Shop").SubState, "Shop Cards");
    EXPECT_FALSE(machine->HasPreviousState());
    machine->GoBackToPreviousState("MainMenu");
    EXPECT_EQ(Current(), "MainMenu");
}

TEST_F(StateMachineTest, NoStateIsEnteredAtTheEnd) {
    machine->ChangeState("Shop", "");
    // States only go together, with their scene.
    SceneObject::DestroyNow(&In("MainMenu").Object());
    story.clear();
    machine->ChangeState("Deck", "");
    EXPECT_EQ(story, Names());
    EXPECT_FALSE(In("Deck").IsActiveAndEnabled());
}
