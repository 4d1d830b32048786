/*
 * Builds a mixer that asks the camera controller for one shake per clip.
 */
#include "audio/timeline/CameraShakeControlTrack.h"

#include "audio/timeline/FireOnceMixer.h"

DESCRIBE(CameraShakeControlClip, cameraShakeType);

DESCRIBE(CameraShakeControlTrack) {
    PROPERTY(_clips);
}

std::unique_ptr<TrackMixer> CameraShakeControlTrack::CreateTrackMixer(Director& director) const {
    return FireOnce(director, *this, [](const CameraShakeControlClip& clip) {
        auto controller = CameraShakeController::Instance();
        if (controller)
            controller->Play(clip.cameraShakeType);
        // False without a controller keeps the clip open, so the mixer asks again in the next
        // frame inside it.
        return controller != nullptr;
    });
}
