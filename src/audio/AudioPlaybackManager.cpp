/*
 * Plays, stops and fades sounds by event name, which is also the name of their SoundGroup. The
 * functions in the first half work on groups that are already there and do nothing if
 * ValidateEvent refuses the name. The play functions in the second half load what is missing and
 * play from the callback of the load, so a sound may begin well after the call. They and
 * PlayGenericEvent end in PlayEvent, which sets the volume and sees to the completion callback.
 * LoadSfx and LoadPlayableDirectorsAudio bring in sounds ahead of use.
 */
#include "audio/AudioPlaybackManager.h"

#include <algorithm>

#include "assets/AssetCatalog.h"
#include "assets/LoadingUtilities.h"
#include "audio/ArenaVOAudioAssetManager.h"
#include "audio/AudioAssetManager.h"
#include "audio/AudioPlaybackUtils.h"
#include "audio/CardAudioAssetManager.h"
#include "audio/FxSfxAssetManager.h"
#include "audio/TimelineAudioAssetReceiptHelper.h"
#include "audio/timeline/AudioControlTrack.h"
#include "base/ClassWide.h"
#include "base/Format.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/motion/Director.h"
#include "engine/sound/Sounds.h"

namespace {

constexpr float DefaultEventFadeInTime_ = 0.5f;
constexpr float DefaultEventFadeOutTime_ = 0.5f;

struct State {
    // Holds the sounds of buttons and windows.
    Ref<SceneObject> AudioParent;
    // The templates of these sounds stay, so that the next scene has them at once.
    std::vector<Asset<ObjectTemplate>> InterfaceSounds;
    // Lines of the announcer that are being loaded; each as often as it is to be played.
    std::vector<std::string> QueuedArenaVOEvents;
};
ClassWide<State> state;

// `completed` is not called when the only voice of the group is busy.
void PlayEvent(const std::string& eventName, const AudioPlaybackManager::WhenDone& completed,
               const Ref<Transform>& follow) {
    Ptr<SoundGroup> group = AudioPlaybackUtils::StopOldestIfMaxVoiceCount(eventName);
    int active = group ? group->ActiveVoices() : 0;
    if (active == 1 && group->TotalVoices() == 1)
        return;
    // Beside two others a new sound has half its volume, and more of it the more there are.
    float volume = active >= 2 ? 1 - 1 / static_cast<float>(active) : 1;
    // With three active voices the new one gets 1 - 1/3, about 0.67, and with four it gets 0.75.
    Ptr<SoundVoice> voice = group ? group->Play(volume, follow) : nullptr;
    // Without a voice nothing will ever report an end, so completed runs at once and the caller
    // can clean up.
    if (voice && completed)
        voice->OnFinished.Add(completed);
    else if (completed)
        completed();
}

void Call(const AudioPlaybackManager::WhenDone& callback) {
    if (callback)
        callback();
}

bool AreSoundsReady(const std::string& eventName, const char* what) {
    if (!Sounds::AreReady())
        Log::Warning(Format("{0} will not be {1}: the sounds are not ready.", eventName, what));
    return Sounds::AreReady();
}

// Before the content is there, nothing can be loaded.
bool CanLoad(const std::string& eventName) {
    bool isReady = AssetCatalog::IsReady() && GameManager::Instance().Config;
    if (!isReady)
        Log::Warning(eventName + " will not be played: the content is not ready.");
    return isReady;
}

SceneObject* CheckCreateParentObject() {
    if (!state->AudioParent)
        state->AudioParent = SceneObject::Make("AudioPlaybackObject");
    return state->AudioParent.Get();
}

}  // namespace

// --- Sounds that are there ---

void AudioPlaybackManager::PlayGenericEvent(const std::string& eventName, bool, const Ref<Transform>& follow) {
    if (AudioPlaybackUtils::ValidateEvent(eventName))
        PlayEvent(eventName, nullptr, follow);
}

void AudioPlaybackManager::StopEvent(const std::string& eventName) {
    // The result of Find is used without a null check, so the group must exist whenever
    // ValidateEvent says yes.
    if (AudioPlaybackUtils::ValidateEvent(eventName))
        SoundGroup::Find(eventName)->Stop();
}

void AudioPlaybackManager::FadeOutEvent(const std::string& eventName) {
    Ptr<SoundVoice> voice = AudioPlaybackUtils::GetActiveGroupVariation(eventName);
    // A time of 0 counts as not set: 0.8 is used as it is, while 0 or no active voice leads to the
    // default of 0.5.
    float ownTime = voice ? voice->FadeOutTime() : 0;
    FadeOutEvent(eventName, ownTime != 0 ? ownTime : DefaultEventFadeOutTime_);
}

void AudioPlaybackManager::FadeOutEvent(const std::string& eventName, float fadeTime) {
    if (AudioPlaybackUtils::ValidateEvent(eventName))
        SoundGroup::Find(eventName)->FadeOut(fadeTime);
}

void AudioPlaybackManager::FadeInEvent(const std::string& eventName, const Ref<Transform>& follow) {
    if (!AudioPlaybackUtils::ValidateEvent(eventName))
        return;
    // If the event already sounds, no second voice is started; the running one is faded up over
    // its own time, or left alone if it has none.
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
    // The group is playing by now, so the timed version skips its own start and only raises the
    // volume.
    FadeInEvent(eventName, voice->FadeInTime() > 0 ? voice->FadeInTime() : DefaultEventFadeInTime_, follow);
}

void AudioPlaybackManager::FadeInEvent(const std::string& eventName, float fadeTime, const Ref<Transform>& follow) {
    if (!AudioPlaybackUtils::ValidateEvent(eventName))
        return;
    Ptr<SoundGroup> group = SoundGroup::Find(eventName);
    // A group that already plays gets no second voice and goes straight to the fade to full
    // volume.
    if (!group->IsPlaying()) {
        // Silenced before Play, so that nothing is heard at full volume before the fade begins.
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

// --- Sounds that are loaded first ---

// Only a card's sounds are given back once they are over. The others stay until the next scene.

void AudioPlaybackManager::PlayCardAudio(const Ptr<Card>& card, const std::string& eventName, WhenDone callback,
                                         const Ref<Transform>& follow) {
    if (!AreSoundsReady(eventName, "played") || eventName.empty())
        return Call(callback);
    if (!card)
        return;
    if (!CanLoad(eventName))
        return Call(callback);
    auto cards = AudioAssetManager::Instance()->CardAudioManager;
    // The captures are copies, since the load may end after the caller's name and references are
    // gone.
    cards->LoadAudio(card, [=](CardAudioAssetManager::Receipt receipt, const Ptr<CardAudioAsset>&) {
        // Handed on even if the caller gave no callback, because it also returns the receipt of
        // this load.
        auto whenDone = [=]() mutable {
            cards->UnloadAsset(receipt);
            Call(callback);
        };
        PlayEvent(eventName, whenDone, follow);
    });
}

void AudioPlaybackManager::PlayFxSfxAudio(const std::string& eventName, uint32_t contentPackIndex,
                                          const Ref<Transform>& follow) {
    if (!AreSoundsReady(eventName, "played") || eventName.empty())
        return;
    // A group that exists is played without a load, and so does not need the content to be ready.
    if (SoundGroup::Find(eventName))
        return PlayEvent(eventName, nullptr, follow);
    if (!CanLoad(eventName))
        return;
    auto play = [=](auto&&...) { PlayEvent(eventName, nullptr, follow); };
    AudioAssetManager::Instance()->FxSfxManager->LoadFxSfx(eventName, contentPackIndex, play);
}

void AudioPlaybackManager::PlayArenaVOAudio(const Ptr<ArenaVOData>& voData, const std::string& eventName,
                                            WhenDone completedCallback, const Ref<Transform>& follow) {
    if (!AreSoundsReady(eventName, "played") || eventName.empty())
        return Call(completedCallback);
    if (SoundGroup::Find(eventName))
        return PlayEvent(eventName, completedCallback, follow);
    if (!voData || !CanLoad(eventName))
        return Call(completedCallback);

    // Queued before the load starts, so that a callback that comes at once finds its line. The
    // entry is what says that the line is still wanted.
    state->QueuedArenaVOEvents.push_back(eventName);
    auto play = [=](auto&&...) {
        auto& queued = state->QueuedArenaVOEvents;
        auto line = std::ranges::find(queued, eventName);
        // The line was stopped meanwhile.
        if (line == queued.end())
            return Call(completedCallback);
        // Only one entry goes, so a line asked for twice still has one for its other load.
        queued.erase(line);
        PlayEvent(eventName, completedCallback, follow);
    };
    AudioAssetManager::Instance()->ArenaVOManager->LoadAudio(voData, play);
}

void AudioPlaybackManager::StopArenaVOAudio(const std::string& eventName) {
    if (!AreSoundsReady(eventName, "stopped") || eventName.empty())
        return;
    // A line that is still loading may have no group yet; for it the erase below does the work.
    // That removes every entry of the name, and a load that then finds none ends in its callback
    // without a sound.
    if (auto group = SoundGroup::Find(eventName))
        group->Stop();
    std::erase(state->QueuedArenaVOEvents, eventName);
}

Routine AudioPlaybackManager::LoadSfx() {
    if (!AssetCatalog::IsReady())
        Log::Info("Audio load UI sfx waiting on AssetCatalog");
    co_await WaitUntil(&AssetCatalog::IsReady);
    auto paths = std::make_shared<std::vector<std::string>>();
    co_await AssetCatalog::Instance()->GetAssetListFromFolder(LoadingUtilities::GetUiSfxPath(""), paths);
    std::vector<Asset<ObjectTemplate>> sounds;
    for (const std::string& path : *paths) {
        AssetCatalog::LoadOperation load = AssetCatalog::Instance()->LoadAssetFromPathAsync<ObjectTemplate>(path);
        co_await load;
        auto sound = load ? load->GetAsset<ObjectTemplate>() : nullptr;
        // The copy puts the sound into the scene, while the template itself goes into the list, as
        // a null entry if the load failed.
        if (sound)
            SceneObject::Copy(sound, CheckCreateParentObject());
        sounds.push_back(sound);
    }
    // Replaced in one step at the end, so the former templates stay held while the new ones load.
    state->InterfaceSounds = std::move(sounds);
}

Ptr<TimelineAudioAssetReceiptHelper> AudioPlaybackManager::LoadPlayableDirectorsAudio(
    const std::vector<Ref<Director>>& directors) {
    auto sounds = Make<TimelineAudioAssetReceiptHelper>();
    for (const Ref<Director>& director : directors) {
        if (!director || !director->Timeline())
            continue;
        for (const auto& track : director->Timeline()->TracksOf<AudioControlTrack>()) {
            for (const auto& clip : track->Clips()) {
                // Clips without a name are passed over, and a name used by several clips is handed
                // to Load each time.
                if (!clip->audioEventName.empty())
                    sounds->Load(clip->audioEventName);
            }
        }
    }
    return sounds;
}
