#pragma once

#include "engine/Ref.h"
#include "match/hud/speech/UserEmoteData.h"

class EmotesWin;

// Shows the emotes of both players, one at a time.
class EmotesController {
public:
    explicit EmotesController(Ref<EmotesWin> emotesWin) : _emotesWin(emotesWin) {}

    void ShowUserEmote(const UserEmoteData& emoteData);
    // For this match. The settings can mute all opponents.
    void SetOpponentMute(bool isMuted);

private:
    Ref<EmotesWin> _emotesWin;
    bool _isOpponentMuted = false;
};
