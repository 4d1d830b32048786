/*
 * Names the fields of both cinematic structs for `DESCRIBE`, in declaration order.
 */
#include "config/modes/CinematicData.h"

DESCRIBE(SubtitleEvent, StartTime, Duration, SpeakerNameKey, SubtitleTextKey);
DESCRIBE(CinematicData, ResourceId, DisplayNameKey, VideoFile, EndImageFile, AudioFile, IsFullscreen, ContentPackIndex,
         SubtitleEvents);
