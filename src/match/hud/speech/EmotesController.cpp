#include "match/hud/speech/EmotesController.h"

#include "match/hud/speech/EmotesWin.h"
#include "ui/settings/SettingsManager.h"

bool EmotesController::IsOpponentMuted() const {
    return _isOpponentMuted.value_or(SettingsManager::Instance()->AutoMuteEmotes());
}

void EmotesController::ShowUserEmote(const UserEmoteData& emoteData) {
    bool isOpponents = emoteData.PlayerType == PlayerControllerType::Opponent;
    if (isOpponents && IsOpponentMuted())
        return;
    _emotesWin->ShowBubble(
        {.Speaker = isOpponents ? ScenarioEmoteSourceType::Opponent : ScenarioEmoteSourceType::Player,
         .SpeechTextKey = emoteData.EmoteKey,
         .SpeechAudio = emoteData.AudioPath,
         .ContentPackIndex = emoteData.ContentPackIndex});
}
