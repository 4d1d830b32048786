#include "audio/AudioAssetManager.h"
#include "audio/AudioPlaybackManager.h"
#include "audio/AudioPlaybackUtils.h"
#include "audio/FxSfxAssetManager.h"
#include "audio/MusicAssetManager.h"
#include "audio/MusicSilence.h"
#include "base/ClassWide.h"
#include "base/Text.h"
#include "config/GameManager.h"
#include "engine/CoroutineHandler.h"
#include "engine/sound/Music.h"
#include "engine/sound/Sounds.h"

// The music that follows the game.

namespace {

using WhenDone = AudioPlaybackManager::WhenDone;

struct PlaylistState {
    // None before the first music.
    Ptr<AudioBgMusicData> LastBgMusic;
    MusicAssetManager::Receipt LastMusicReceipt;
    // Keeps the music that is being loaded.
    MusicAssetManager::Receipt NextMusicReceipt;
    RoutineHandle PlaylistPlayRoutine;
    RoutineHandle PlaylistEndRoutine;
    RoutineHandle AmbientRoutine;
    int Silences = 0;
    // Somebody has faded it out to leave the scene, so the end of a silence doesn't bring it back.
    bool IsLeft = false;
};
ClassWide<PlaylistState> playlist;

MusicAssetManager& MusicCache() {
    return *AudioAssetManager::Instance()->MusicManager;
}
FxSfxAssetManager& AmbientCache() {
    return *AudioAssetManager::Instance()->FxSfxManager;
}

void StartClip(const AudioBgMusicData& data) {
    if (data.ChooseRandomStartClip)
        Music::PlayRandom();
    else
        Music::Play(data.StartingClip);
}

void PlayBgMusic(const AudioBgMusicData& data) {
    if (!Sounds::AreReady() || data.StartingClip.empty())
        return;
    if (!data.Playlist.empty() && Music::PlaylistName() != data.Playlist)
        Music::ChangePlaylist(data.Playlist);
    bool goesOn = Text::EqualIgnoringCase(Music::CurrentClip(), data.StartingClip);
    bool isFirst = !playlist->LastBgMusic;
    if (isFirst)
        Music::SetVolume(0);
    Music::FadeTo(playlist->Silences > 0 ? 0 : data.PlaylistVolume, isFirst ? data.FadeInTime : 0);
    Music::SetLoops(data.EnablePlaylistLooping);
    Music::SetAdvances(data.AutoAdvancePlaylist);
    if (!goesOn)
        StartClip(data);
}

void FadeOut(float fadeTime, WhenDone callback = {}) {
    // What is silent needs no time. It is faded all the same, because it may have just begun to return.
    if (Sounds::AreReady())
        Music::FadeTo(0, Music::Volume() > 0 ? fadeTime : 0, std::move(callback));
    else if (callback)
        callback();
    if (playlist->LastBgMusic)
        AudioPlaybackManager::FadeOutEvent(playlist->LastBgMusic->Ambient, fadeTime);
}

// Waits until the sound is loaded, while a film plays, which is heard without it, and until the same sound of before
// has faded out: the end of that fade would also end the new one.
Routine BeginAmbient(Ptr<AudioBgMusicData> data) {
    const std::string& ambient = data->Ambient;
    if (ambient.empty())
        co_return;
    // Not left to `PlayFxSfxAudio`, which would play it even if the music has changed meanwhile.
    const auto receipt =
        SoundGroup::Find(ambient) ? FxSfxAssetManager::Receipt() : AmbientCache().LoadFxSfx(ambient, 0);
    co_await WaitUntil([receipt, last = AudioPlaybackUtils::GetActiveGroupVariation(ambient)] {
        return AmbientCache().IsFinishedLoading(receipt) && playlist->Silences == 0 && (!last || !last->IsPlaying());
    });
    // The end of a film may have brought it back already.
    if (!playlist->IsLeft && !AudioPlaybackUtils::GetActiveGroupVariation(ambient))
        AudioPlaybackManager::PlayFxSfxAudio(ambient, 0);
}

void ChangeAmbient(const Ptr<AudioBgMusicData>& next) {
    if (const Ptr<AudioBgMusicData>& last = playlist->LastBgMusic)
        AudioPlaybackManager::FadeOutEvent(last->Ambient, last->FadeOutTime);
    playlist->AmbientRoutine.Stop();
    playlist->AmbientRoutine = CoroutineHandler::Start(BeginAmbient(next));
}

// A change of scene empties the cache, while the receipts here stay.
void Release(MusicAssetManager::Receipt& receipt) {
    if (!MusicAssetManager::IsOutdated(receipt))
        MusicCache().UnloadAsset(receipt);
    receipt = {};
}

Routine TellEnd(WhenDone callback) {
    co_await WaitUntil([] { return Music::State() == MusicState::Stopped; });
    callback();
}

Routine SwitchTo(Ptr<AudioBgMusicData> data, WhenDone playlistEndCallback) {
    auto receipt = MusicCache().LoadAudio(data->PrefabPath);
    playlist->NextMusicReceipt = receipt;
    co_await WaitUntil([=] { return MusicCache().IsFinishedLoading(receipt); });
    auto asset = MusicCache().FindLoadedAsset(receipt);
    if (!asset || !asset->GenericObject) {
        if (playlistEndCallback)
            playlistEndCallback();
        co_return;
    }

    playlist->IsLeft = false;
    PlayBgMusic(*data);
    ChangeAmbient(data);
    Release(playlist->LastMusicReceipt);
    playlist->LastBgMusic = data;
    playlist->LastMusicReceipt = std::exchange(playlist->NextMusicReceipt, {});
    if (playlistEndCallback)
        playlist->PlaylistEndRoutine = CoroutineHandler::Start(TellEnd(playlistEndCallback));
}

}  // namespace

void AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType triggerType, WhenDone playlistEndCallback) {
    Ptr<GameConfiguration> config = GameManager::Instance().Config;
    if (!config || !config->AudioPlaybackData)
        return;
    if (auto data = config->AudioPlaybackData->FindBgMusicByTrigger(triggerType))
        TriggerBgMusicChange(data, std::move(playlistEndCallback));
}

void AudioPlaybackManager::TriggerBgMusicChange(const Ptr<AudioBgMusicData>& musicData, WhenDone playlistEndCallback) {
    StopAllCoroutines();
    Release(playlist->NextMusicReceipt);
    if (!musicData)
        return;
    RoutineHandle change = CoroutineHandler::Start(SwitchTo(musicData, std::move(playlistEndCallback)));
    // If the change has ended at once, its callback may have begun the next one already.
    if (change.IsRunning())
        playlist->PlaylistPlayRoutine = change;
}

void AudioPlaybackManager::StopBgMusic() {
    if (!Sounds::AreReady())
        return;
    Music::Stop();
    playlist->AmbientRoutine.Stop();
    if (playlist->LastBgMusic)
        StopEvent(playlist->LastBgMusic->Ambient);
}

void AudioPlaybackManager::FadeBgMusicVolumeOut(WhenDone callback) {
    if (playlist->LastBgMusic)
        FadeBgMusicVolumeOut(playlist->LastBgMusic->FadeOutTime, std::move(callback));
    else if (callback)
        callback();
}

void AudioPlaybackManager::FadeBgMusicVolumeOut(float fadeTime, WhenDone callback) {
    playlist->IsLeft = true;
    FadeOut(fadeTime, std::move(callback));
}

void AudioPlaybackManager::FadeBgMusicVolumeIn() {
    if (playlist->LastBgMusic)
        FadeBgMusicVolumeIn(playlist->LastBgMusic->FadeInTime);
}

void AudioPlaybackManager::FadeBgMusicVolumeIn(float fadeTime) {
    if (!Sounds::AreReady() || !playlist->LastBgMusic)
        return;
    playlist->IsLeft = false;
    // Back to the volume of the piece itself; the player's own setting applies besides.
    Music::FadeTo(playlist->LastBgMusic->PlaylistVolume, fadeTime);
    FadeInEvent(playlist->LastBgMusic->Ambient, fadeTime);
}

MusicSilence::MusicSilence(float secondsToReturn) : _secondsToReturn(secondsToReturn) {
    if (playlist->Silences++ == 0 && playlist->LastBgMusic)
        FadeOut(playlist->LastBgMusic->FadeOutTime);
}

MusicSilence::~MusicSilence() {
    if (--playlist->Silences == 0 && !playlist->IsLeft)
        AudioPlaybackManager::FadeBgMusicVolumeIn(_secondsToReturn);
}

void AudioPlaybackManager::StopAllCoroutines() {
    playlist->PlaylistEndRoutine.Stop();
    playlist->PlaylistPlayRoutine.Stop();
}
