#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "base/Enum.h"

ENUM(MusicState, uint8_t, Stopped, Playing, CrossFading);

// The one player of background music. It plays a clip of a playlist at a time, and goes on over changes of scenes.
namespace Music {

// Empty before the first one was chosen.
const std::string& PlaylistName();
// What plays goes on until a clip of the new one is started. False when there is no such playlist.
bool ChangePlaylist(std::string_view name);

// That of this music player. The volume of Sounds::Music applies on top.
float Volume();
void SetVolume(float volume);
// `atEnd` is called once, also when another fade takes over, so that nobody waits in vain.
void FadeTo(float volume, float seconds, std::function<void()> atEnd = nullptr);

// Begins again after the last clip.
bool Loops();
void SetLoops(bool loops);
// Goes on to the next clip by itself; otherwise it stops after each.
bool Advances();
void SetAdvances(bool advances);

// Empty when none plays.
std::string CurrentClip();
// False when the playlist has no such clip.
bool Play(std::string_view clip);
bool PlayRandom();
// Where a piece goes on when it is chosen next, unless it is to be heard only once.
void ContinueAt(const std::string& clip, double seconds);
void Stop();
MusicState State();

// The engine calls it in each frame.
void Advance();

}  // namespace Music
