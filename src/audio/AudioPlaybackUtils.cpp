#include "audio/AudioPlaybackUtils.h"

#include <algorithm>

#include "engine/sound/Sounds.h"

bool AudioPlaybackUtils::ValidateEvent(const std::string& eventName) {
    return !eventName.empty() && Sounds::AreReady() && SoundGroup::Find(eventName);
}

Ptr<SoundVoice> AudioPlaybackUtils::GetActiveGroupVariation(const std::string& eventName) {
    const auto& voices = SoundGroup::PlayingVoices();
    auto found = std::ranges::find(voices, eventName, &SoundVoice::GroupName);
    return found == voices.end() ? nullptr : *found;
}

Ptr<SoundGroup> AudioPlaybackUtils::StopOldestIfMaxVoiceCount(const std::string& eventName) {
    Ptr<SoundGroup> group = SoundGroup::Find(eventName);
    // Voices stand in the order of their start.
    if (group && group->TotalVoices() > 1 && group->ActiveVoices() == group->TotalVoices())
        GetActiveGroupVariation(eventName)->Stop();
    return group;
}
