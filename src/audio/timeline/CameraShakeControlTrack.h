#pragma once

#include "audio/timeline/CameraShakeController.h"
#include "engine/motion/Timeline.h"

class CameraShakeControlClip : public TimelineClip {
    DESCRIBED(CameraShakeControlClip, TimelineClip)

public:
    CameraShakeType cameraShakeType = CameraShakeType::Light;
};

// Shakes the board's camera as each of its clips begins.
class CameraShakeControlTrack : public TrackOf<CameraShakeControlClip> {
    DESCRIBED(CameraShakeControlTrack, TimelineTrack)

public:
    std::unique_ptr<TrackMixer> CreateTrackMixer(Director& director) const override;
};
