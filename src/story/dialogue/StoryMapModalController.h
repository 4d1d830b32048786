#pragma once

#include <vector>

#include "engine/SceneObject.h"
#include "engine/sound/SoundGroup.h"
#include "story/dialogue/StoryDialogue.h"

class FirstLook;
class LocalizeScrivenTelvo;
class UIPopupWindow;

// One answer of a dialogue: its button, and what it will bring.
class ChoiceButtonUi : public Component {
    DESCRIBED(ChoiceButtonUi, Component)

public:
    Ref<LocalizeScrivenTelvo> DescriptionText;
    Ref<::Button> Button;
    Ref<LocalizeScrivenTelvo> ButtonText;

    // Hides itself for none. True when it shows a description.
    bool Show(const Ptr<GatedStoryDialogueOption>& option, bool isMastery);
    // For the answers that were not chosen.
    void FadeAway();
    void ComeBack();
};

// Shows a dialogue of a story in the standard popup, line by line and with its voices.
class StoryMapModalController : public Component {
    DESCRIBED(StoryMapModalController, Component)

public:
    // Raised with each line. Tells the line, the holder for its coin, and the event's id.
    Event<const StoryDialogueData&, SceneObject&, int32_t> OnDialogueUpdated;

    // By this name the window manager finds the one for the current layout.
    static constexpr const char* WindowName = "StoryMapModal";

    // The dialogue has begun. It stays up after the choice, until its host hides it.
    void Show(StoryDialogue dialogue);
    void Hide();
    // Puts the dialogue behind all windows, until the choice is offered again.
    void PutBehind();
    void OfferChoiceAgain();
    bool IsShown() const { return _popup != nullptr; }

    SceneObject& GetCoinContainerTransform() const { return *_coinHolder; }
    // For hosts without coins.
    void ShowPictures(bool shows) { _picture->SetActive(shows); }

private:
    void Created() override;
    void Disabled() override { StopCurrentAudio(); }

    void ShowLine(bool comesByItself = false);
    void HandleChoicePressed(int32_t optionIndex);
    void HandleBeginHide();
    Routine Speak(std::string name);
    void Nod(float degrees);
    void StopCurrentAudio();

    Ref<SceneObject> _coinHolder;
    Ref<SceneObject> _picture;
    Ref<Image> _pictureImage;
    Ref<LocalizeScrivenTelvo> _dialogueText;
    Ref<SceneObject> _dividerImage;
    std::vector<Ref<ChoiceButtonUi>> _choiceButtons;
    // Holds presses back for a moment when a line asks something, or may be hit by a press for the line before.
    Ref<FirstLook> _firstLook;

    StoryDialogue _dialogue;
    Ref<UIPopupWindow> _popup;
    RoutineHandle _audioCoroutine;
    // Brings the sound of the line.
    Ref<SceneObject> _audioCreatorObject;
    Ptr<SoundVoice> _voice;
};
