#pragma once

#include <vector>

#include "base/Enum.h"
#include "engine/Component.h"

class TimelineAudioAssetReceiptHelper;

// An effect that comes, stays and goes: each state of its animator plays a timeline, see PlayableDirectorState.
class PlayableDirectorStateMachine : public Component {
    DESCRIBED(PlayableDirectorStateMachine, Component)

public:
    // Named like the states of the animator, which also has a state "Default" in which nothing is shown.
    NESTED_ENUM(PlayableDirectorStateType, int32_t, Enter, Idle, Exit, Count);

    // Loads the sounds of the timelines.
    void Initialize();
    bool IsLoading() const;

    // As soon as the sounds are there.
    void Play(PlayableDirectorStateType type);
    void Stop();
    // True also while another state is shown.
    bool IsAnimatorStateComplete(PlayableDirectorStateType type) const;

    // Called by PlayableDirectorState, as the animator comes into a state and leaves it.
    void PlayFromAnimator(PlayableDirectorStateType type);
    void StopFromAnimator(PlayableDirectorStateType type);

private:
    void Created() override;
    void Destroyed() override;
    void FindAnimator();
    Ref<Director> DirectorOf(PlayableDirectorStateType type) const;
    Routine PlayWhenLoaded(PlayableDirectorStateType type);

    std::vector<Ref<Director>> PlayableStates{static_cast<size_t>(PlayableDirectorStateType::Count)};
    Ref<Animator> _animator;
    Ptr<TimelineAudioAssetReceiptHelper> _fxSfxHelper;
};
