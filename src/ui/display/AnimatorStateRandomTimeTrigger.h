#pragma once

#include <string>
#include <vector>

#include "engine/motion/StateBehaviour.h"

// In a state of an animator: sets triggers after a time that is drawn anew whenever the state is entered. In reserve.
class AnimatorStateRandomTimeTrigger : public StateBehaviour {
    DESCRIBED(AnimatorStateRandomTimeTrigger, StateBehaviour)

public:
    float MinTimeSeconds = 0;
    float MaxTimeSeconds = 0;
    std::vector<std::string> TriggerNames;

    void Entered(Animator& animator) override;
    void EachFrame(Animator& animator) override;

private:
    float _randomWaitTime = 0;
    float _startFrameTime = 0;
    bool _triggered = false;
};
