#pragma once

// What holds for all that is heard.
namespace Sounds {

// From the client's start to its end. Without a device everything runs silently in its real length.
bool AreReady();

// Of everything but music, which has its own: who wants one for both multiplies them.
float MasterVolume();
void SetMasterVolume(float volume);
bool IsMuted();
void SetMuted(bool muted);

float MusicVolume();
void SetMusicVolume(float volume);
bool IsMusicMuted();
void SetMusicMuted(bool muted);

// With the mute: 0 to 1.
float MasterFactor();
float MusicFactor();

}  // namespace Sounds
