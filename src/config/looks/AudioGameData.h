/*
 * Ties background music to triggers and to playmats. `AudioGameData` holds one list for each kind
 * of key; an entry pairs its key with an `AudioBgMusicData`, and each Find method searches one of
 * the lists.
 */
#pragma once

#include "base/Fields.h"
#include "config/looks/PlaymatType.h"

ENUM(AudioBgMusicTriggerType, int32_t, InitializationState, MainMenuState, PlayState, StoryState, StoreState,
     SoloArenaState, VersusArenaState, DeckEditorState, PackOpenState, PlayerProfileState, AvatarPickerState,
     RewardsState, IntroOnboardingState, EndGameWin, EndGameLose, LevelUp, SeasonsRolloverState, ExitState,
     MatchStartIntro, MatchOngoing, MatchHalfHealth, MatchStartBoss);

// One background music. Times are in seconds.
struct AudioBgMusicData : Record {
    DESCRIBED(AudioBgMusicData, Record)

    std::string PrefabPath;
    // Empty: the current one stays.
    std::string Playlist;
    // Empty: the music does not start.
    std::string StartingClip;
    std::string Ambient;
    float PlaylistVolume = 0.25f;
    float FadeInTime = 0.25f;
    float FadeOutTime = 0.25f;
    bool EnablePlaylistLooping = true;
    bool ChooseRandomStartClip = false;
    bool AutoAdvancePlaylist = true;
};

struct AudioBgMusicTriggerData {
    DESCRIBED(AudioBgMusicTriggerData)

    AudioBgMusicTriggerType Trigger = AudioBgMusicTriggerType::InitializationState;
    // Starts as a default record and not as none, so a new entry can be filled in directly.
    Ptr<AudioBgMusicData> Data = Make<AudioBgMusicData>();
};

// The field shares its type's name, so the leading `::` is needed to name the type. In
// `PlaymatType::Original` the lookup before `::` skips the field.
struct AudioBgMusicPlaymatData {
    DESCRIBED(AudioBgMusicPlaymatData)

    ::PlaymatType PlaymatType = PlaymatType::Original;
    Ptr<AudioBgMusicData> Data = Make<AudioBgMusicData>();
};

struct AudioGameData : Record {
    DESCRIBED(AudioGameData, Record)

    std::vector<AudioBgMusicTriggerData> AudioBgMusicTriggerList;
    std::vector<AudioBgMusicPlaymatData> AudioBgMusicPlaymatList;

    // None when no entry has the trigger, so test the result before use.
    Ptr<AudioBgMusicData> FindBgMusicByTrigger(AudioBgMusicTriggerType trigger) const;
    // Looks at the playmat list only; which music takes precedence over one found by trigger is up
    // to the caller.
    Ptr<AudioBgMusicData> FindBgMusicByPlaymat(PlaymatType playmat) const;
};
