#pragma once

#include "engine/motion/Timeline.h"

// Lets the particle systems of an object, and of those below it, emit during its clips. Before the first one there is
// nothing.
class ParticleTrack : public TrackOf<TimelineClip> {
    DESCRIBED(ParticleTrack, TimelineTrack)

public:
    std::unique_ptr<TrackMixer> CreateTrackMixer(Director& director) const override;
};
