#include "config/match/MatchDialogueData.h"

DESCRIBE(MatchDialogueData) {
    FIELDS(ResourceId, Production, SpeakerSourceType, SpeakerNameKey, DialogueTextKey, ContentPackIndex, DialogueAudio,
           PortraitImage);
}
