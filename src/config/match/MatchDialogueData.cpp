#include "config/match/MatchDialogueData.h"

DESCRIBE(MatchDialogueData) {
    FIELD(ResourceId);
    FIELD(Production);
    FIELD(SpeakerSourceType);
    FIELD(SpeakerNameKey);
    FIELD(DialogueTextKey);
    FIELD(ContentPackIndex);
    FIELD(DialogueAudio);
    FIELD(PortraitImage);
}
