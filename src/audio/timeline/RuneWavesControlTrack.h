#pragma once

#include "base/Enum.h"
#include "base/Math.h"
#include "engine/motion/Timeline.h"

ENUM(RuneWavesType, int32_t, Default, Golden, CountOf);

class RuneWavesControlClip : public TimelineClip {
    DESCRIBED(RuneWavesControlClip, TimelineClip)

public:
    ::RuneWavesType RuneWavesType = ::RuneWavesType::Default;
};

// Starts a rune wave where its object is as each of its clips begins.
class RuneWavesControlTrack : public TrackOf<RuneWavesControlClip> {
    DESCRIBED(RuneWavesControlTrack, TimelineTrack)

public:
    // The board puts its function here. False while there is no board; a clip then tries again until it is over.
    inline static bool (*PlayRuneWave)(::RuneWavesType type, const Vector3& position) = [](auto, auto&) {
        return false;
    };

    std::unique_ptr<TrackMixer> CreateTrackMixer(Director& director) const override;
};
