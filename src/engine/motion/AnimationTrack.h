#pragma once

#include <vector>

#include "engine/motion/AnimationClip.h"
#include "engine/motion/Timeline.h"

class AnimationTrackClip : public TimelineClip {
    DESCRIBED(AnimationTrackClip, TimelineClip)

public:
    std::vector<AnimationCurve> Curves;
};

// Moves an object and what lies below it. A value that several clips move follows the last one that has begun, and
// before all of them waits where the first will take it up.
class AnimationTrack : public TrackOf<AnimationTrackClip> {
    DESCRIBED(AnimationTrack, TimelineTrack)

public:
    std::unique_ptr<TrackMixer> CreateTrackMixer(Director& director) const override;
};
