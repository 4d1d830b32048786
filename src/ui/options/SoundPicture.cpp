/*
 * Works the whole picture out afresh each frame from the current settings, with one sine wave
 * moving both the bell's waves and the sticks.
 */
#include "ui/options/SoundPicture.h"

#include <algorithm>
#include <cmath>

#include "engine/GameTime.h"
#include "engine/ui/Image.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(SoundPicture, _soundWaves, _leftStick, _rightStick);

void SoundPicture::EachFrame() {
    constexpr float Beats = 8, HighestStroke = 34;
    const SettingsData settings = SettingsManager::Instance()->GetSettings();
    const float volume = settings.IsMasterVolumeMuted ? 0 : settings.MasterVolume;
    // Master volume scales the music too, so muting everything also stills the sticks.
    const float music = settings.IsMusicMuted ? 0 : volume * settings.MusicVolume;
    const float beat = std::sin(Beats * static_cast<float>(GameTime::ExactNow()));

    const float size = 0.6f + 0.4f * volume;
    _soundWaves->Transform().SetLocalScale({size, size, 1});
    _soundWaves->SetColour(Colour(1, 1, 1, volume * (0.75f + 0.25f * beat)));
    // The sticks take turns: the left one lifts while the wave is above zero, the right one while
    // it is below.
    _leftStick->SetLocalEulerAngles({0, 0, HighestStroke * music * std::max(0.f, beat)});
    _rightStick->SetLocalEulerAngles({0, 0, -HighestStroke * music * std::max(0.f, -beat)});
}
