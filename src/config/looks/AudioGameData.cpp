/*
 * Describes the fields of the audio data and finds background music by trigger or by playmat. Both
 * searches run through their list from the front, so an earlier entry hides a later one with the
 * same key.
 */
#include "config/looks/AudioGameData.h"

#include <algorithm>

DESCRIBE(AudioBgMusicData, PrefabPath, Playlist, StartingClip, Ambient, PlaylistVolume, FadeInTime, FadeOutTime,
         EnablePlaylistLooping, ChooseRandomStartClip, AutoAdvancePlaylist);
DESCRIBE(AudioBgMusicTriggerData, Trigger, Data);
DESCRIBE(AudioBgMusicPlaymatData, PlaymatType, Data);
DESCRIBE(AudioGameData, AudioBgMusicTriggerList, AudioBgMusicPlaymatList);

Ptr<AudioBgMusicData> AudioGameData::FindBgMusicByTrigger(AudioBgMusicTriggerType trigger) const {
    auto found = std::ranges::find(AudioBgMusicTriggerList, trigger, &AudioBgMusicTriggerData::Trigger);
    // The end iterator must not be dereferenced, hence the test before `Data` is taken.
    return found == AudioBgMusicTriggerList.end() ? nullptr : found->Data;
}

Ptr<AudioBgMusicData> AudioGameData::FindBgMusicByPlaymat(PlaymatType playmat) const {
    auto found = std::ranges::find(AudioBgMusicPlaymatList, playmat, &AudioBgMusicPlaymatData::PlaymatType);
    return found == AudioBgMusicPlaymatList.end() ? nullptr : found->Data;
}
