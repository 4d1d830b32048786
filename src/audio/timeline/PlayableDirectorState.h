#pragma once

#include "audio/timeline/PlayableDirectorStateMachine.h"
#include "engine/motion/StateBehaviour.h"

// Plays a director of the state machine beside the animator as long as that is in the state.
class PlayableDirectorState : public StateBehaviour {
    DESCRIBED(PlayableDirectorState, StateBehaviour)

public:
    PlayableDirectorStateMachine::PlayableDirectorStateType Type =
        PlayableDirectorStateMachine::PlayableDirectorStateType::Enter;

    void Entered(Animator& animator) override;
    void Left(Animator& animator) override;
};
