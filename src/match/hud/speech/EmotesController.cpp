#include "match/hud/speech/EmotesController.h"

#include "match/hud/speech/EmotesWin.h"
#include "ui/settings/SettingsManager.h"

using enum ScenarioEmoteSourceType;

// The other client need not be ours, and may send emotes without end. Players who talk as fast as they may don't get
// there within minutes.
static constexpr size_t MostLines = 20;

void EmotesController::SetOpponentMute(bool isMuted) {
    _isOpponentMuted = isMuted;
    if (isMuted)
        _emotesWin->DropWaitingLinesOf(Opponent);
}

void EmotesController::ShowUserEmote(const UserEmoteData& emoteData) {
    bool isOpponents = emoteData.PlayerType == PlayerControllerType::Opponent;
    if (isOpponents && (_isOpponentMuted || SettingsManager::Instance()->AutoMuteEmotes() ||
                        _emotesWin->CountLinesOf(Opponent) >= MostLines))
        return;
    _emotesWin->ShowBubble({.Speaker = isOpponents ? Opponent : Player,
                            .SpeechTextKey = emoteData.EmoteKey,
                            .SpeechAudio = emoteData.AudioPath,
                            .ContentPackIndex = emoteData.ContentPackIndex});
}
