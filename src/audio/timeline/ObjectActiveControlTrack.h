#pragma once

#include "engine/motion/Timeline.h"

class ObjectActiveControlClip : public TimelineClip {
    DESCRIBED(ObjectActiveControlClip, TimelineClip)

public:
    // Counts for the last clip only.
    bool activePostPlayback = true;
};

// Shows its object during its clips and hides it between them. With `activePostPlayback` it stays after the last one; a
// single such clip shows it from the start.
class ObjectActiveControlTrack : public TrackOf<ObjectActiveControlClip> {
    DESCRIBED(ObjectActiveControlTrack, TimelineTrack)

public:
    std::unique_ptr<TrackMixer> CreateTrackMixer(Director& director) const override;
};
