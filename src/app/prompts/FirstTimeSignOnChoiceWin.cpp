/*
 * Puts a question with two answers and gives the choice back with the current language code. `Ask`
 * fills in the texts, keeps the callback and brings the window in. A button press is reported at
 * once, but the callback only runs when the closing animation is over.
 */
#include "app/prompts/FirstTimeSignOnChoiceWin.h"

#include <utility>

#include "audio/AudioPlaybackManager.h"
#include "engine/ui/Button.h"
#include "services/core/Analytics.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(FirstTimeSignOnChoiceWin, _bodyText, _option1Text, _option2Text, _option1Button, _option2Button);

void FirstTimeSignOnChoiceWin::Created() {
    _option1Button->OnClick.Add(this, [this] { HandleOption(UserChoice::Option_1); });
    _option2Button->OnClick.Add(this, [this] { HandleOption(UserChoice::Option_2); });
    AudioPlaybackManager::PlayGenericEvent("ui_modal_open");
    // Counted once for the window, not for each `Ask`.
    Analytics::Report(Analytics::EventType::FirstTimeSignOnChoiceShown);
}

void FirstTimeSignOnChoiceWin::Ask(const std::string& descriptionKey, const std::string& firstOptionKey,
                                   const std::string& secondOptionKey, SelectionCallback selectionCallback) {
    // After a refusal the description is no key, but what the account service says.
    std::string description;
    // When no text is found under the key, the argument itself is shown.
    bool isKey = LocalizationManager::TryGetText(descriptionKey, description);
    _bodyText->SetLocalizedText(isKey ? description : descriptionKey);
    _option1Text->SetKey(firstOptionKey);
    _option2Text->SetKey(secondOptionKey);
    _onOptionButtonCallback = std::move(selectionCallback);
    AnimationUtils::PlayStandardInAnimation(Object());
}

void FirstTimeSignOnChoiceWin::HandleOption(UserChoice choice) {
    Analytics::Report(choice == UserChoice::Option_1 ? Analytics::EventType::FirstTimeSignOnChoiceOption1
                                                     : Analytics::EventType::FirstTimeSignOnChoiceOption2);
    AudioPlaybackManager::PlayGenericEvent("ui_modal_close");
    AnimationUtils::PlayStandardOutAnimation(
        Object(), {.CompleteCallback = [this, choice] { Answer(choice); }, .KeepsPointer = true});
}

void FirstTimeSignOnChoiceWin::Answer(UserChoice choice) {
    // The member is emptied before the call. The callback may therefore `Ask` again without its
    // new callback being lost, and a second press during the animation finds nothing to call.
    if (auto callback = std::exchange(_onOptionButtonCallback, nullptr))
        callback(choice, LocalizationManager::CurrentLanguageCode());
}
