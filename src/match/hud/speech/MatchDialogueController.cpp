/*
 * Copies each dialogue line of a scenario into a BubbleLine and hands it to EmotesWin, whose queue
 * is the only state behind the questions and cancels here.
 */
#include "match/hud/speech/MatchDialogueController.h"

#include "match/hud/speech/EmotesWin.h"

MatchDialogueController::MatchDialogueController(Ref<EmotesWin> emotesWin) : _emotesWin(emotesWin) {
    // Both ally bubbles must exist by now, since the result of BubbleOf is used untested.
    for (auto ally : {ScenarioEmoteSourceType::PlayerAlly, ScenarioEmoteSourceType::OpponentAlly})
        _emotesWin->BubbleOf(ally)->AllowCancel = true;
}

void MatchDialogueController::ShowMatchDialogue(const MatchDialogueData& dialogueData) {
    _emotesWin->ShowBubble({.Speaker = dialogueData.SpeakerSourceType,
                            .SpeechTextKey = dialogueData.DialogueTextKey.RawKey,
                            .SpeechAudio = dialogueData.DialogueAudio,
                            .ContentPackIndex = dialogueData.ContentPackIndex,
                            .SpeakerNameKey = dialogueData.SpeakerNameKey.RawKey,
                            .PortraitImage = dialogueData.PortraitImage});
}

bool MatchDialogueController::IsDialogueActive() const {
    // Lines queued by others in the same window count, too.
    return _emotesWin->IsSpeaking();
}

void MatchDialogueController::TryCancelActiveDialogues() {
    _emotesWin->TryCancelActiveBubble();
}
