#pragma once

#include <optional>

#include "engine/Ref.h"
#include "match/hud/speech/UserEmoteData.h"

class EmotesWin;

// Shows the emotes of both players, one at a time.
class EmotesController {
public:
    explicit EmotesController(Ref<EmotesWin> emotesWin) : _emotesWin(emotesWin) {}

    void ShowUserEmote(const UserEmoteData& emoteData);
    // For this match, whatever the settings say.
    void SetOpponentMute(bool isMuted);
    bool IsOpponentMuted() const;

private:
    Ref<EmotesWin> _emotesWin;
    // None until the player has chosen.
    std::optional<bool> _isOpponentMuted;
};
