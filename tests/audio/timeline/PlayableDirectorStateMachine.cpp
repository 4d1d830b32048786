/*
 * Checks how a PlayableDirectorStateMachine keeps an animator and a set of timelines in step. A
 * state asked for while sounds are loading is held back until they are ready; then the animator
 * enters it and the matching timeline plays. Leaving a state ends its timeline, and Stop puts both
 * back at once.
 */
#include "audio/timeline/PlayableDirectorStateMachine.h"

#include "engine/motion/Animator.h"
#include "engine/motion/Director.h"
#include "tests/support/audio/TestSounds.h"

namespace {

using enum PlayableDirectorStateMachine::PlayableDirectorStateType;

// Each animator state carries a behaviour that names its type, and PlayableStates lists the
// children in the order of those types: Enter plays Coming, Idle plays Staying, and Exit has no
// entry. Enter moves on to Idle by itself after its clip of one second.
class LaneEffect : public TestSounds {
protected:
    LaneEffect() {
        AddLoader("Common000/Audio/FxSfx/Prefabs/howl", "howl");
        Start();
        content.Write("animators/LaneEffect.yaml", R"(
layers:
  - name: Base
    entry: Default
    states:
      Default: {}
      Enter: {clip: Second, next: Idle, behaviours: [{class: PlayableDirectorState, Type: Enter}]}
      Idle: {clip: Second, loop: true, behaviours: [{class: PlayableDirectorState, Type: Idle}]}
      Exit: {clip: Second, behaviours: [{class: PlayableDirectorState, Type: Exit}]}
clips:
  Second: {length: 1}
)");
        content.Write("timelines/Howl.yaml", "tracks: [{class: AudioControlTrack, clips: [{audioEventName: howl}]}]");
        // Nine seconds outlast every test here, so Staying stops only because the machine stops
        // it.
        content.Write("timelines/Still.yaml", "length: 9");
        content.Write("templates/LaneEffect.yaml", R"(
LaneEffect:
  components:
    Animator: {controller: LaneEffect}
    PlayableDirectorStateMachine: {PlayableStates: [Coming, Staying]}
  children:
    Coming: {components: {Director: {timeline: Howl}}}
    Staying: {components: {Director: {timeline: Still}}}
)");
        effect = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("LaneEffect"));
        machine = effect->GetComponent<PlayableDirectorStateMachine>();
        animator = effect->GetComponent<Animator>();
    }

    bool IsStaying() const { return effect->FindChild("Staying")->GetComponent<Director>()->IsPlaying(); }

    Ref<SceneObject> effect;
    Ref<PlayableDirectorStateMachine> machine;
    Ref<Animator> animator;
};

TEST_F(LaneEffect, ComesWithItsSoundStaysAndGoes) {
    machine->Initialize();
    EXPECT_TRUE(machine->IsLoading());
    machine->Play(Enter);
    EXPECT_TRUE(animator->IsIn("Default"));
    // Nobody waits for a state that is not shown.
    EXPECT_TRUE(machine->IsAnimatorStateComplete(Enter));
    EXPECT_TRUE(client.RunUntil([] { return Plays("howl"); }));
    EXPECT_FALSE(machine->IsLoading() || machine->IsAnimatorStateComplete(Enter));

    // The clip of Enter lasts 1 second, so at 1.1 the animator has gone on to Idle without another
    // call.
    client.Run(1.1);
    EXPECT_TRUE(animator->IsIn("Idle") && IsStaying());
    // It has no timeline for this one.
    machine->Play(Exit);
    // With nothing left to load, the new state counts as unfinished right after the call, unlike
    // the Enter that was held back above.
    EXPECT_FALSE(machine->IsAnimatorStateComplete(Exit));
    client.Run(0.5);
    EXPECT_FALSE(IsStaying() || machine->IsAnimatorStateComplete(Exit));
    // Now 1.1 seconds have passed since the call. Exit has no next state, so the animator stays
    // there after its clip.
    client.Run(0.6);
    EXPECT_TRUE(animator->IsIn("Exit") && machine->IsAnimatorStateComplete(Exit));
}

TEST_F(LaneEffect, IsStoppedAtOnce) {
    machine->Play(Idle);
    client.Step();
    EXPECT_TRUE(IsStaying());
    // No step follows, so the animator and the timeline must both have changed before Stop
    // returns.
    machine->Stop();
    EXPECT_TRUE(animator->IsIn("Default") && !IsStaying());
    // Neither an unknown state nor a hidden effect is an error.
    machine->PlayFromAnimator(Count);
    effect->SetActive(false);
    machine->Stop();
}

}  // namespace
