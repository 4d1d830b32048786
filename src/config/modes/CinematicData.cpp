#include "config/modes/CinematicData.h"

DESCRIBE(SubtitleEvent) {
    FIELDS(StartTime, Duration, SpeakerNameKey, SubtitleTextKey);
}

DESCRIBE(CinematicData) {
    FIELDS(ResourceId, DisplayNameKey, VideoFile, EndImageFile, AudioFile, IsFullscreen, ContentPackIndex,
           SubtitleEvents);
}
