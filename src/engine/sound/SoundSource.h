#pragma once

#include <optional>

#include "engine/Component.h"
#include "engine/sound/PlayingSound.h"
#include "engine/sound/SoundClip.h"

// A clip that is played where it stands, without a group. It follows the master volume, or that of music.
class SoundSource : public Component {
    DESCRIBED(SoundSource, Component)

public:
    // May be none. Its length is known without a device, too.
    const Asset<SoundClip>& Clip() const { return _clip; }
    void SetClip(Asset<SoundClip> clip) { _clip = std::move(clip); }
    bool Loops() const { return _loops; }
    void SetLoops(bool loops) { _loops = loops; }

    // From the start.
    void Play();
    void Stop() { _sound.reset(); }
    bool IsPlaying() const { return _sound && !_sound->IsOver(); }
    // In seconds since its start.
    double Position() const { return _sound ? _sound->Position() : 0; }
    void SetVolume(float volume) { _volume = volume; }

protected:
    void Enabled() override;
    void Disabled() override { Stop(); }
    void LateFrame() override;

    Asset<SoundClip> _clip;
    float _volume = 1;

private:
    float Gain() const;

    bool _isMusic = false;
    bool _loops = false;
    bool _playsWhenEnabled = false;
    std::optional<PlayingSound> _sound;
};
