/*
 * Turns a loader's fields into the settings of a SoundGroup and registers it under the name that
 * FieldsWritten has settled.
 */
#include "engine/sound/SoundGroupLoader.h"

DESCRIBE(SoundGroupLoader) {
    PROPERTIES(_name, _otherClips, _voices, _fadeInTime, _fadeOutTime, _usesOwnFades);
    FIELD_AS("speech", _isSpeech);
}

void SoundGroupLoader::FieldsWritten() {
    // While it is still a template: a copy may be called otherwise.
    if (_name.empty())
        _name = Name();
}

void SoundGroupLoader::Created() {
    std::vector<Asset<SoundClip>> clips = _otherClips;
    clips.insert(clips.begin(), _clip);
    // Missing clips are dropped so that chance can't pick one. If none are left, the group is
    // still known, but its Play returns nothing.
    std::erase(clips, nullptr);
    SoundGroup::Add({.Name = _name,
                     .Clips = std::move(clips),
                     .Voices = _voices,
                     .Volume = _volume,
                     .FadeInTime = _fadeInTime,
                     .FadeOutTime = _fadeOutTime,
                     .UsesOwnFades = _usesOwnFades,
                     .Loops = Loops(),
                     .IsSpeech = _isSpeech});
}
