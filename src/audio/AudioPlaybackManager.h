#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "base/Ptr.h"
#include "config/looks/AudioGameData.h"
#include "engine/Ref.h"
#include "engine/Routine.h"

class Director;
class TimelineAudioAssetReceiptHelper;
class Transform;
struct ArenaVOData;
struct Card;

// All that the client plays. An event is the name of a sound group; with `follow` it is heard from where that is. An
// unknown one stays silent.
class AudioPlaybackManager {
public:
    using WhenDone = std::function<void()>;

    // --- Sounds that are there ---

    static void PlayGenericEvent(const std::string& eventName, bool deprecatedParameter = false,
                                 const Ref<Transform>& follow = nullptr);
    // All of its sounds, at once.
    static void StopEvent(const std::string& eventName);
    // Fades without a time take that of the sound, or half a second.
    static void FadeOutEvent(const std::string& eventName);
    static void FadeOutEvent(const std::string& eventName, float fadeTime);
    static void FadeInEvent(const std::string& eventName, const Ref<Transform>& follow = nullptr);
    static void FadeInEvent(const std::string& eventName, float fadeTime, const Ref<Transform>& follow = nullptr);

    // --- Sounds that are loaded first ---

    // `callback` tells the end of the line. It is not called without a card, nor when the line's only voice is busy.
    static void PlayCardAudio(const Ptr<Card>& card, const std::string& eventName, WhenDone callback,
                              const Ref<Transform>& follow = nullptr);
    static void PlayFxSfxAudio(const std::string& eventName, uint32_t contentPackIndex,
                               const Ref<Transform>& follow = nullptr);
    static void PlayArenaVOAudio(const Ptr<ArenaVOData>& voData, const std::string& eventName,
                                 WhenDone completedCallback, const Ref<Transform>& follow = nullptr);
    // Also ends a line that is still being loaded.
    static void StopArenaVOAudio(const std::string& eventName);

    // The sounds of buttons and windows. They go with the scene, so every scene loads them anew.
    static Routine LoadSfx();
    // What the audio tracks of the directors' timelines will play.
    static Ptr<TimelineAudioAssetReceiptHelper> LoadPlayableDirectorsAudio(const std::vector<Ref<Director>>& directors);

    // --- Music ---

    // `playlistEndCallback` tells that the new music has ended, or could not be loaded. Without music for the trigger,
    // the present one goes on and nothing is called.
    static void TriggerBgMusicChange(AudioBgMusicTriggerType triggerType, WhenDone playlistEndCallback = nullptr);
    static void TriggerBgMusicChange(const Ptr<AudioBgMusicData>& musicData, WhenDone playlistEndCallback = nullptr);
    static void StopBgMusic();
    // Fades without a time take that of the music.
    static void FadeBgMusicVolumeOut(WhenDone callback = nullptr);
    static void FadeBgMusicVolumeOut(float fadeTime, WhenDone callback = nullptr);
    static void FadeBgMusicVolumeIn();
    static void FadeBgMusicVolumeIn(float fadeTime);

    // Ends changes of music that are on their way.
    static void StopAllCoroutines();
};
