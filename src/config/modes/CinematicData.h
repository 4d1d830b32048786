/*
 * Holds the data of one cinematic: its media files, how it is shown, and the timed subtitles that
 * go with it. The subtitle events are owned by value, in a vector.
 */
#pragma once

#include "config/ResourceIds.h"

// Times are in seconds.
struct SubtitleEvent {
    DESCRIBED(SubtitleEvent)

    float StartTime = 0;
    float Duration = 0;
    LocalizedStringKey SpeakerNameKey;
    LocalizedStringKey SubtitleTextKey;
};

// A film, or a narration alone.
struct CinematicData : Record {
    DESCRIBED(CinematicData, Record)

    UniqueResourceId ResourceId;
    LocalizedStringKey DisplayNameKey;
    std::string VideoFile;
    std::string EndImageFile;
    std::string AudioFile;
    bool IsFullscreen = false;
    uint32_t ContentPackIndex = 0;
    std::vector<SubtitleEvent> SubtitleEvents;
};
