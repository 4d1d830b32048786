/*
 * Builds a mixer that looks up the bound object once but reads its position at each try; with
 * nothing bound, a try counts as failed.
 */
#include "audio/timeline/RuneWavesControlTrack.h"

#include "audio/timeline/FireOnceMixer.h"
#include "engine/SceneObject.h"

DESCRIBE(RuneWavesControlClip, RuneWavesType);

DESCRIBE(RuneWavesControlTrack) {
    PROPERTY(_clips);
}

std::unique_ptr<TrackMixer> RuneWavesControlTrack::CreateTrackMixer(Director& director) const {
    return FireOnce(director, *this, [bound = director.BindingOf(*this)](const RuneWavesControlClip& clip) {
        return bound && PlayRuneWave(clip.RuneWavesType, bound->Transform().Position());
    });
}
