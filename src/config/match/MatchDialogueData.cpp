/*
 * Lists the serialized fields of a scenario's dialogue line.
 */
#include "config/match/MatchDialogueData.h"

DESCRIBE(MatchDialogueData, ResourceId, Production, SpeakerSourceType, SpeakerNameKey, DialogueTextKey,
         ContentPackIndex, DialogueAudio, PortraitImage);
