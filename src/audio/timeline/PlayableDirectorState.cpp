/*
 * Passes on the animator's entering and leaving of a state to the PlayableDirectorStateMachine
 * beside it, and does nothing where there is none.
 */
#include "audio/timeline/PlayableDirectorState.h"

#include "engine/SceneObject.h"
#include "engine/motion/Animator.h"

DESCRIBE(PlayableDirectorState, Type);

void PlayableDirectorState::Entered(Animator& animator) {
    if (auto machine = animator.GetComponent<PlayableDirectorStateMachine>())
        machine->PlayFromAnimator(Type);
}

void PlayableDirectorState::Left(Animator& animator) {
    if (auto machine = animator.GetComponent<PlayableDirectorStateMachine>())
        machine->StopFromAnimator(Type);
}
