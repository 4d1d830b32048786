#pragma once

#include "config/match/MatchDialogueData.h"
#include "engine/Ref.h"

class EmotesWin;

// Lets the characters of a scenario speak, one at a time.
class MatchDialogueController {
public:
    explicit MatchDialogueController(Ref<EmotesWin> emotesWin);

    void ShowMatchDialogue(const MatchDialogueData& dialogueData);
    bool IsDialogueActive() const;
    // Only allies let themselves be cut short.
    void TryCancelActiveDialogues();

private:
    Ref<EmotesWin> _emotesWin;
};
