#pragma once

#include <deque>
#include <string>
#include <vector>

#include "config/match/MatchDialogueData.h"
#include "engine/Asset.h"
#include "engine/Component.h"
#include "engine/Event.h"

class LocalizeScrivenTelvo;

// What somebody says in a bubble. All but the text may be empty.
struct BubbleLine {
    ScenarioEmoteSourceType Speaker = ScenarioEmoteSourceType::Opponent;
    std::string SpeechTextKey = {};
    std::string SpeechAudio = {};
    uint32_t ContentPackIndex = 0;
    std::string SpeakerNameKey = {};
    std::string PortraitImage = {};
};

class EmotesBubble : public Component {
    DESCRIBED(EmotesBubble, Component)

public:
    // A bubble has gone, in time or cancelled.
    Event<> OnEmoteFinished;
    bool AllowCancel = false;

    void Show(const BubbleLine& line, float secondsVisible);
    // False when there is nothing to cancel.
    bool TryCancel();

private:
    void Leave(float delay);

    Ref<LocalizeScrivenTelvo> _speakerNameText;
    Ref<LocalizeScrivenTelvo> _speechText;
    Ref<SceneObject> _portraitContainer;
    Ref<Image> _portraitImage;

    bool isAnimatingIn = false;
    bool isCancelling = false;
};

// Five speech bubbles, which speak one after another, each as long as its voice.
class EmotesWin : public Component {
    DESCRIBED(EmotesWin, Component)

public:
    // None for a speaker without a bubble.
    Ref<EmotesBubble> BubbleOf(ScenarioEmoteSourceType speaker) const;
    // Shows the line after those that wait.
    void ShowBubble(BubbleLine line);
    bool IsSpeaking() const { return !_lines.empty(); }
    // Counts the one that is being spoken, too.
    size_t CountLinesOf(ScenarioEmoteSourceType speaker) const;
    // The one that is being spoken goes on.
    void DropWaitingLinesOf(ScenarioEmoteSourceType speaker);
    void TryCancelActiveBubble();

private:
    void Created() override;
    Routine Speak(BubbleLine line);
    // Answers how long it takes.
    float PlayVoice(const Asset<ObjectTemplate>& creator, const std::string& name);
    void HandleEmoteFinished();

    // In the order of ScenarioEmoteSourceType.
    std::vector<Ref<EmotesBubble>> _bubbles;

    // The first line is being spoken, the others wait.
    std::deque<BubbleLine> _lines;
    // Keeps the sound of the last line loaded.
    Ref<SceneObject> _audioCreatorObject;
};
