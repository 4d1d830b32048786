#include "config/looks/AudioGameData.h"

#include <algorithm>

DESCRIBE(AudioBgMusicData) {
    FIELD(PrefabPath);
    FIELD(Playlist);
    FIELD(StartingClip);
    FIELD(Ambient);
    FIELD(PlaylistVolume);
    FIELD(FadeInTime);
    FIELD(FadeOutTime);
    FIELD(EnablePlaylistLooping);
    FIELD(ChooseRandomStartClip);
    FIELD(AutoAdvancePlaylist);
}

DESCRIBE(AudioBgMusicTriggerData) {
    FIELD(Trigger);
    FIELD(Data);
}

DESCRIBE(AudioBgMusicPlaymatData) {
    FIELD(PlaymatType);
    FIELD(Data);
}

DESCRIBE(AudioGameData) {
    FIELD(AudioBgMusicTriggerList);
    FIELD(AudioBgMusicPlaymatList);
}

Ptr<AudioBgMusicData> AudioGameData::FindBgMusicByTrigger(AudioBgMusicTriggerType trigger) const {
    auto found = std::ranges::find(AudioBgMusicTriggerList, trigger, &AudioBgMusicTriggerData::Trigger);
    return found == AudioBgMusicTriggerList.end() ? nullptr : found->Data;
}

Ptr<AudioBgMusicData> AudioGameData::FindBgMusicByPlaymat(PlaymatType playmat) const {
    auto found = std::ranges::find(AudioBgMusicPlaymatList, playmat, &AudioBgMusicPlaymatData::PlaymatType);
    return found == AudioBgMusicPlaymatList.end() ? nullptr : found->Data;
}
