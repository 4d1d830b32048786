/*
 * Runs a story dialogue in the shared popup: text, answer buttons, picture and voice for one line
 * at a time. Show begins with the current line, and from there either a press or the end of the
 * voice moves the dialogue on and calls ShowLine again. When a press ends the dialogue, OnChosen
 * is told while the popup stays up, so the host can hide it, put it behind other windows or offer
 * the choice again. _popup is set just while a dialogue is up, and the press and window-order
 * methods do nothing without it. The voice routine can itself lead to the next line, so it must be
 * stopped whenever the line changes or goes out of sight.
 */
#include "story/dialogue/StoryMapModalController.h"

#include <cmath>

#include "assets/HeldLoad.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Log.h"
#include "engine/Bound.h"
#include "engine/GameTime.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selection.h"
#include "story/StoryWidgets.h"
#include "ui/controls/FirstLook.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(ChoiceButtonUi, DescriptionText, Button, ButtonText);
DESCRIBE(StoryMapModalController, _coinHolder, _picture, _pictureImage, _dialogueText, _dividerImage, _choiceButtons,
         _firstLook);

bool ChoiceButtonUi::Show(const Ptr<GatedStoryDialogueOption>& option, bool isMastery) {
    Object().SetActive(option != nullptr);
    if (!option)
        return false;
    Ref<CanvasGroup> group = GetComponent<CanvasGroup>();
    // A fade from the line before could still be running and would pull the alpha away from 1.
    Tween::StopAll(*group);
    group->SetAlpha(1);
    ButtonText->SetKey(option->ButtonTextKey.RawKey);
    // Without a gamepad, the button just pressed would otherwise look selected on the new line
    // too.
    if (!SettingsManager::UseGamepad() && Selection::Current() == &Button->Object())
        Selection::Clear();

    const std::string& ofMaster = option->ButtonDescriptionKeyMaster.RawKey;
    // The mastery text is used only where it exists. Otherwise mastery shows the normal
    // description.
    const std::string& description = isMastery && !ofMaster.empty() ? ofMaster : option->ButtonDescriptionKey.RawKey;
    DescriptionText->Object().SetActive(!description.empty());
    if (!description.empty())
        DescriptionText->SetKey(description);
    return !description.empty();
}

void ChoiceButtonUi::FadeAway() {
    Tween::Alpha(*GetComponent<CanvasGroup>(), 0.3f, {.Seconds = 0.2f});
}

void ChoiceButtonUi::ComeBack() {
    Tween::Alpha(*GetComponent<CanvasGroup>(), 1, {.Seconds = 0.2f});
}

void StoryMapModalController::Created() {
    std::vector<Ref<Selectable>> buttons;
    for (int32_t i = 0; i < std::ssize(_choiceButtons); i++) {
        // The button's place is the option index, which holds because OpenOptions keeps closed
        // options as nulls.
        _choiceButtons[i]->Button->OnClick.Add(this, [this, i] { HandleChoicePressed(i); });
        buttons.push_back(_choiceButtons[i]->Button);
    }
    UiSelectableUtils::NavigateInRow(buttons);
}

void StoryMapModalController::Show(StoryDialogue dialogue) {
    // Comes before _dialogue is overwritten, because HandleBeginHide takes the OnBeginHide of the
    // earlier dialogue from it.
    Hide();
    _dialogue = std::move(dialogue);
    _popup = WinManager::Instance()->Popup();
    _popup->AddChildContent(Object());
    _popup->SetBeginHideCallback(Bound(this, &StoryMapModalController::HandleBeginHide));
    const std::string& title = _dialogue.Modal->PopupTitleKey.RawKey;
    _popup->SetTitleText(title.empty() ? "" : Localized(title));
    ShowLine();
    WinManager::Instance()->SetWindowAsLastSibling(_popup->Object());
}

void StoryMapModalController::Hide() {
    if (_popup)
        _popup->Hide();
}

void StoryMapModalController::HandleBeginHide() {
    // Cleared before the host is told, so that IsShown is already false in its callback and a Hide
    // from there does nothing.
    _popup = nullptr;
    StopCurrentAudio();
    if (auto tell = std::exchange(_dialogue.OnBeginHide, {}))
        tell();
}

void StoryMapModalController::ShowLine(bool comesByItself) {
    const StoryDialogueData& line = *_dialogue.Line();
    _dialogueText->SetKey(line.DialogueTextKey.RawKey);

    UIPopupWindow::Content content{.Object = &Object(),
                                   .ShowCloseBtn = _dialogue.ShowsCloseButton,
                                   .ClickingBackgroundTriggersHide = _dialogue.ShowsCloseButton};
    const StoryDialogue::Options options = _dialogue.OpenOptions();
    // True for two or more open options. Of three, one null gives 2 < 3, a question; two nulls
    // give 3 < 3, a mere "continue".
    const bool isQuestion = std::ranges::count(options, nullptr) + 1 < std::ssize(options);
    _firstLook->SetEnabled(comesByItself || isQuestion);
    _firstLook->Await();
    bool hasDescription = false;
    for (size_t i = 0; i < options.size(); i++) {
        hasDescription |= _choiceButtons[i]->Show(options[i], _dialogue.Place.IsMastery);
        // The first open option becomes the default selection, which need not be the first button.
        if (options[i] && !content.DefaultSelectable)
            content.DefaultSelectable = &_choiceButtons[i]->Button->Object();
    }
    _dividerImage->SetActive(hasDescription);
    // If the dialogue is already visible, the popup swaps its content and the page turns.
    // Otherwise the popup has to fade in.
    if (Object().IsActive()) {
        _popup->UpdateContent(content);
        GetComponent<Animator>()->Play("Turn");
    } else {
        _popup->ShowFadeInOnly(content);
    }
    AudioPlaybackManager::PlayFxSfxAudio("story_page", 0);

    StopCurrentAudio();
    if (!line.DialogueAudio.empty())
        _audioCoroutine = StartRoutine(Speak(line.DialogueAudio));
    if (_picture->IsActive())
        StartRoutine(StoryWidgets::LoadPicture(_pictureImage, line.CoinImage));
    OnDialogueUpdated(line, *_coinHolder, _dialogue.ChapterEventId);
}

void StoryMapModalController::HandleChoicePressed(int32_t optionIndex) {
    if (!_popup)
        return;
    // Choose may record an answer even on the line where the dialogue ends, and the option gates
    // read that value, so the old one is kept to be put back.
    const int32_t before = _dialogue.LastChoiceIndex;
    std::optional<int32_t> choice = _dialogue.Choose(optionIndex);
    if (!choice)
        return ShowLine();
    // The player may come back from the deck editor and answer this line again.
    _dialogue.LastChoiceIndex = before;
    for (int32_t i = 0; i < std::ssize(_choiceButtons); i++) {
        if (i != optionIndex)
            _choiceButtons[i]->FadeAway();
    }
    // A copy, because the host may replace the dialogue while it runs.
    auto tell = _dialogue.OnChosen;
    tell(*choice);
}

void StoryMapModalController::PutBehind() {
    if (!_popup)
        return;
    // Without this the voice could end behind the other windows and lead on to the next line
    // unseen.
    StopCurrentAudio();
    WinManager::Instance()->SetWindowAsFirstSibling(_popup->Object());
}

void StoryMapModalController::OfferChoiceAgain() {
    if (!_popup)
        return;
    WinManager::Instance()->SetWindowAsLastSibling(_popup->Object());
    _firstLook->Await();
    // Restores the alpha alone, so buttons hidden for lack of an option stay hidden.
    for (const Ref<ChoiceButtonUi>& button : _choiceButtons)
        button->ComeBack();
}

// The name is taken by value, because the routine outlives the call that started it and a
// reference could dangle.
Routine StoryMapModalController::Speak(std::string name) {
    HeldLoad load(LocalizationManager::GetDialogueAudio(name, _dialogue.Place.FindCampaign()->ContentPackIndex));
    if (!load.Operation) {
        Log::Error("Audio not found: " + name);
        co_return;
    }
    co_await load.Operation;
    auto creator = load.Operation->GetAsset<ObjectTemplate>();
    if (!creator) {
        Log::Error("Audio creator object for " + name + " does noe contain a game object");
        co_return;
    }
    // The copied object brings the sound, so it has to exist before the group is looked up by
    // name.
    _audioCreatorObject = SceneObject::Copy(creator, &Object());
    Ptr<SoundGroup> sound = SoundGroup::Find(name);
    _voice = sound ? sound->Play() : nullptr;
    // With no voice there is no end to wait for, so the line stays until the player presses.
    if (!_voice)
        co_return;
    while (_voice->IsPlaying()) {
        // Swings between -2 and 2 degrees, as the sine runs from -1 to 1.
        Nod(static_cast<float>(2 * std::sin(7 * GameTime::ExactNow())));
        co_await NextFrame();
    }
    Nod(0);
    // Must remain the last step: ShowLine stops this very routine through StopCurrentAudio.
    // PassLine refuses where there is a choice or no further line, and then the line stays up.
    if (_dialogue.PassLine())
        ShowLine(true);
}

// Lets the speaker move a little.
void StoryMapModalController::Nod(float degrees) {
    // At the end of a scene both are destroyed before their window.
    for (const Ref<SceneObject>& speaker : {_coinHolder, _picture})
        if (speaker)
            speaker->Transform().SetLocalRotation(Quaternion::Euler({0, 0, degrees}));
}

// Stops the routine before the voice: otherwise it would take the silence for the end of the line, and lead on.
void StoryMapModalController::StopCurrentAudio() {
    _audioCoroutine.Stop();
    // A stopped routine doesn't reach its own Nod(0), so the speaker is set upright here.
    Nod(0);
    if (Ptr<SoundVoice> voice = std::exchange(_voice, nullptr))
        voice->Stop();
    SceneObject::Destroy(std::exchange(_audioCreatorObject, nullptr));
}
