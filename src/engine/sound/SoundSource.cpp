/*
 * Plays one clip for a component, replacing its earlier sound, and renews the volume each frame so
 * that changed settings are heard at once.
 */
#include "engine/sound/SoundSource.h"

#include "engine/sound/Sounds.h"

DESCRIBE(SoundSource) {
    PROPERTIES(_clip, _volume);
    FIELD_AS("music", _isMusic);
    FIELD_AS("loop", _loops);
    PROPERTY(_playsWhenEnabled);
}

void SoundSource::Enabled() {
    if (_playsWhenEnabled)
        Play();
}

void SoundSource::Play() {
    // Comes before the check, so the old sound ends even if no new one can begin.
    Stop();
    if (!_clip || !IsActiveAndEnabled())
        return;
    _sound.emplace(_clip->File(), _clip->Length(), _isMusic ? SoundKind::Music : SoundKind::Effect);
    _sound->SetLoops(_loops);
    _sound->SetVolume(Gain());
}

float SoundSource::Gain() const {
    return (_isMusic ? Sounds::MusicGain() : Sounds::MasterGain()) * _volume;
}

void SoundSource::LateFrame() {
    if (_sound)
        _sound->SetVolume(Gain());
    if (_sound && _sound->IsOver())
        Stop();
}
