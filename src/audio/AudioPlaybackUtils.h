#pragma once

#include <string>

#include "engine/sound/SoundGroup.h"

namespace AudioPlaybackUtils {

// Whether there is a sound of that name that can be played now.
bool ValidateEvent(const std::string& eventName);
// The first that plays; may be none.
Ptr<SoundVoice> GetActiveGroupVariation(const std::string& eventName);
// Makes room for one more voice, unless the group has only one. None for an unknown name.
Ptr<SoundGroup> StopOldestIfMaxVoiceCount(const std::string& eventName);

}  // namespace AudioPlaybackUtils
