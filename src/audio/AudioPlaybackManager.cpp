#include "audio/AudioPlaybackManager.h"

#include "audio/AudioPlaybackUtils.h"
#include "base/Format.h"
#include "base/Log.h"

namespace {

constexpr float DefaultEventFadeInTime_ = 0.5f;
constexpr float DefaultEventFadeOutTime_ = 0.5f;

// `completed` is not called when the only voice of the group is busy.
void PlayEvent(const std::string& eventName, const AudioPlaybackManager::WhenDone& completed,
               const Ref<Transform>& follow) {
    Ptr<SoundGroup> group = AudioPlaybackUtils::StopOldestIfMaxVoiceCount(eventName);
    int active = group ? group->ActiveVoices() : 0;
    if (active == 1 && group->TotalVoices() == 1)
        return;
    // The more sound at once, the less a new one stands out.
    float volume = active >= 2 ? 1 - 1 / static_cast<float>(active) : 1;
    Ptr<SoundVoice> voice = group ? group->Play(volume, follow) : nullptr;
    if (voice && completed)
        voice->OnFinished.Add(completed);
    else if (completed)
        completed();
}

}  // namespace

// --- Sounds that are there ---

void AudioPlaybackManager::PlayGenericEvent(const std::string& eventName, bool, const Ref<Transform>& follow) {
    if (AudioPlaybackUtils::ValidateEvent(eventName))
        PlayEvent(eventName, nullptr, follow);
}

void AudioPlaybackManager::StopEvent(const std::string& eventName) {
    if (AudioPlaybackUtils::ValidateEvent(eventName))
        SoundGroup::Find(eventName)->Stop();
}

void AudioPlaybackManager::FadeOutEvent(const std::string& eventName) {
    Ptr<SoundVoice> voice = AudioPlaybackUtils::GetActiveGroupVariation(eventName);
    float ownTime = voice ? voice->FadeOutTime() : 0;
    FadeOutEvent(eventName, ownTime != 0 ? ownTime : DefaultEventFadeOutTime_);
}

void AudioPlaybackManager::FadeOutEvent(const std::string& eventName, float fadeTime) {
    constexpr bool StopsAtEnd = true, RestoresVolume = true;
    if (AudioPlaybackUtils::ValidateEvent(eventName))
        SoundGroup::Find(eventName)->FadeTo(0, fadeTime, StopsAtEnd, RestoresVolume);
}

void AudioPlaybackManager::FadeInEvent(const std::string& eventName, const Ref<Transform>& follow) {
    if (!AudioPlaybackUtils::ValidateEvent(eventName))
        return;
    if (auto playing = AudioPlaybackUtils::GetActiveGroupVariation(eventName)) {
        if (playing->FadeInTime() != 0)
            FadeInEvent(eventName, playing->FadeInTime(), follow);
        return;
    }
    Ptr<SoundGroup> group = SoundGroup::Find(eventName);
    Ptr<SoundVoice> voice = group->Play(1, follow);
    if (!voice || voice->UsesOwnFades())
        return;
    group->FadeTo(0, 0);
    FadeInEvent(eventName, voice->FadeInTime() > 0 ? voice->FadeInTime() : DefaultEventFadeInTime_, follow);
}

void AudioPlaybackManager::FadeInEvent(const std::string& eventName, float fadeTime, const Ref<Transform>& follow) {
    if (!AudioPlaybackUtils::ValidateEvent(eventName))
        return;
    Ptr<SoundGroup> group = SoundGroup::Find(eventName);
    if (!group->IsPlaying()) {
        group->FadeTo(0, 0);
        Ptr<SoundVoice> voice = group->Play(1, follow);
        if (!voice)
            return;
        if (voice->UsesOwnFades()) {
            Log::Warning(
                Format("Will not fade {0} with time. Sound is has custom fade times defined. Call "
                       "FadeInEvent(string eventName) instead.",
                       eventName));
            return;
        }
    }
    group->FadeTo(1, fadeTime);
}
