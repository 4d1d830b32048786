#include "config/modes/CinematicData.h"

DESCRIBE(SubtitleEvent) {
    FIELD(StartTime);
    FIELD(Duration);
    FIELD(SpeakerNameKey);
    FIELD(SubtitleTextKey);
}

DESCRIBE(CinematicData) {
    FIELD(ResourceId);
    FIELD(DisplayNameKey);
    FIELD(VideoFile);
    FIELD(EndImageFile);
    FIELD(AudioFile);
    FIELD(IsFullscreen);
    FIELD(ContentPackIndex);
    FIELD(SubtitleEvents);
}
