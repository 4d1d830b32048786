/*
 * Holds one spoken line of a scenario as plain data: who speaks, the text keys, and the sound and
 * portrait by name.
 */
#pragma once

#include "config/ResourceIds.h"

ENUM(ScenarioEmoteSourceType, int32_t, Opponent, Player, OpponentAlly, PlayerAlly, Announcer);

// A line that a character of a scenario speaks.
struct MatchDialogueData : Record {
    DESCRIBED(MatchDialogueData, Record)

    UniqueResourceId ResourceId;
    bool Production = false;
    // A line that names no source is spoken by the opponent.
    ScenarioEmoteSourceType SpeakerSourceType = ScenarioEmoteSourceType::Opponent;
    LocalizedStringKey SpeakerNameKey;
    LocalizedStringKey DialogueTextKey;
    uint32_t ContentPackIndex = 0;
    std::string DialogueAudio;
    std::string PortraitImage;
};
