/*
 * Looks up sound groups and their playing voices by event name, so that a caller can check a
 * sound, find its voice or free one before it plays another.
 */
#include "audio/AudioPlaybackUtils.h"

#include "base/Lists.h"
#include "engine/sound/Sounds.h"

bool AudioPlaybackUtils::ValidateEvent(const std::string& eventName) {
    return !eventName.empty() && Sounds::AreReady() && SoundGroup::Find(eventName);
}

Ptr<SoundVoice> AudioPlaybackUtils::GetActiveGroupVariation(const std::string& eventName) {
    const auto& voices = SoundGroup::PlayingVoices();
    return Lists::Find(voices, eventName, &SoundVoice::GroupName);
}

// A group of 3 voices loses one only when all 3 are active.
Ptr<SoundGroup> AudioPlaybackUtils::StopOldestIfMaxVoiceCount(const std::string& eventName) {
    Ptr<SoundGroup> group = SoundGroup::Find(eventName);
    // The oldest voice comes first, and is the one to stop.
    if (group && group->TotalVoices() > 1 && group->ActiveVoices() == group->TotalVoices())
        GetActiveGroupVariation(eventName)->Stop();
    return group;
}
