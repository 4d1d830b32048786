#pragma once

#include <string>

#include "engine/motion/Timeline.h"

class AudioControlClip : public TimelineClip {
    DESCRIBED(AudioControlClip, TimelineClip)

public:
    AudioControlClip() { Length = 0.3f; }

    // The name of the sound, perhaps with the folder of its loader in front.
    std::string audioEventName;
};

// Plays a sound as each of its clips begins; the sound follows the object that the track is bound to. Whoever plays the
// timeline loads its sounds before.
class AudioControlTrack : public TrackOf<AudioControlClip> {
    DESCRIBED(AudioControlTrack, TimelineTrack)

public:
    std::unique_ptr<TrackMixer> CreateTrackMixer(Director& director) const override;
};
