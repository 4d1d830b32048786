/*
 * Waits for a random time within an animator state and then sets the named triggers once. Entering
 * draws the wait, notes the start and clears the flag that EachFrame checks.
 */
#include "ui/display/AnimatorStateRandomTimeTrigger.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/GameTime.h"
#include "engine/motion/Animator.h"

DESCRIBE(AnimatorStateRandomTimeTrigger, MinTimeSeconds, MaxTimeSeconds, TriggerNames);

void AnimatorStateRandomTimeTrigger::Entered(Animator&) {
    // Sorted, so that limits given the wrong way round still make a range.
    auto [shortest, longest] = std::minmax(MinTimeSeconds, MaxTimeSeconds);
    _randomWaitTime = Random::Between(shortest, longest);
    _startFrameTime = GameTime::Now();
    _triggered = false;
}

void AnimatorStateRandomTimeTrigger::EachFrame(Animator& animator) {
    if (_triggered || GameTime::Now() - _startFrameTime < _randomWaitTime)
        return;
    _triggered = true;
    for (const std::string& trigger : TriggerNames) {
        if (!trigger.empty())
            animator.SetTrigger(trigger);
    }
}
