#include "audio/timeline/AudioControlTrack.h"

#include "audio/timeline/FireOnceMixer.h"
#include "engine/SceneObject.h"
#include "engine/motion/Director.h"
#include "engine/sound/SoundGroup.h"

DESCRIBE(AudioControlClip) {
    FIELD(audioEventName);
}

DESCRIBE(AudioControlTrack) {
    FIELD_AS("clips", _clips);
}

static std::string WithoutFolder(const std::string& eventName) {
    constexpr std::string_view Folder = "Audio/FxSfx/Prefabs/";
    size_t found = eventName.rfind(Folder);
    return found == std::string::npos ? eventName : eventName.substr(found + Folder.size());
}

std::unique_ptr<TrackMixer> AudioControlTrack::CreateTrackMixer(Director& director) const {
    return FireOnce(*this, [followed = director.BindingOf(*this)](const AudioControlClip& clip) {
        if (auto group = SoundGroup::Find(WithoutFolder(clip.audioEventName)))
            group->Play();
        return true;
    });
}
