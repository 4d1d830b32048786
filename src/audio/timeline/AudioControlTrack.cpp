/*
 * Builds a mixer that plays the sound of each clip once, by its bare name, at the object bound to
 * the track.
 */
#include "audio/timeline/AudioControlTrack.h"

#include "audio/AudioPlaybackManager.h"
#include "audio/timeline/FireOnceMixer.h"
#include "engine/SceneObject.h"

DESCRIBE(AudioControlClip, audioEventName);

DESCRIBE(AudioControlTrack) {
    PROPERTY(_clips);
}

// "Audio/FxSfx/Prefabs/Hit" becomes "Hit"; a name without the folder stays as it is.
static std::string WithoutFolder(const std::string& eventName) {
    constexpr std::string_view Folder = "Audio/FxSfx/Prefabs/";
    size_t found = eventName.rfind(Folder);
    return found == std::string::npos ? eventName : eventName.substr(found + Folder.size());
}

std::unique_ptr<TrackMixer> AudioControlTrack::CreateTrackMixer(Director& director) const {
    Ref<SceneObject> bound = director.BindingOf(*this);
    Ref<Transform> follow = bound ? &bound->Transform() : nullptr;
    return FireOnce(director, *this, [follow](const AudioControlClip& clip) {
        AudioPlaybackManager::PlayGenericEvent(WithoutFolder(clip.audioEventName), false, follow);
        // The clip counts as played even if the sound stayed silent, so it isn't tried again.
        return true;
    });
}
