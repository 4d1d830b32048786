/*
 * Shows one of two invitations to register and passes on the answer. Show picks the panel and
 * keeps the type and the callback for later. The buttons of both panels lead to the same two
 * handlers, which save the toggle, tell the caller and hide the window. Signing up is told through
 * an event, putting it off through a callback that runs at most once per Show.
 */
#include "app/prompts/AccountRegistrationPrompts.h"

#include <utility>

#include "audio/AudioPlaybackManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(AccountRegistrationPrompts, _quorrinWindow, _incentivesWin, _incentivesSignUpNowButton,
         _incentivesSignUpLaterButton, _warningWin, _warningSignUpNowButton, _warningSignUpLaterButton,
         _dontShowAgainToggle);

void AccountRegistrationPrompts::Created() {
    for (const Ref<Button>& button : {_incentivesSignUpNowButton, _warningSignUpNowButton})
        button->OnClick.Add(this, &AccountRegistrationPrompts::HandleSignUpNow);
    for (const Ref<Button>& button : {_incentivesSignUpLaterButton, _warningSignUpLaterButton})
        button->OnClick.Add(this, &AccountRegistrationPrompts::HandleSignUpLater);
}

void AccountRegistrationPrompts::Show(RegistrationPromptType promptType, std::function<void()> onSignUpLaterPressed) {
    bool isWarning = promptType == RegistrationPromptType::Warning;
    if (!isWarning)
        AudioPlaybackManager::PlayFxSfxAudio("ui_landing_promosequence2-chaos", 0);
    _warningWin->SetActive(isWarning);
    _incentivesWin->SetActive(!isWarning);
    // SaveDontShowAgain needs the type later, when a button is pressed.
    _promptType = promptType;
    _onSignUpLaterPressedCallback = std::move(onSignUpLaterPressed);
    AnimationUtils::PlayStandardInAnimation(Object());
    // The window may still have been fading out behind another one.
    WinManager::Instance()->SetWindowAsLastSibling(Object());
    if (_quorrinWindow)
        _quorrinWindow->SelectAsDefault(&(isWarning ? _warningSignUpNowButton : _incentivesSignUpNowButton)->Object());
}

void AccountRegistrationPrompts::Hide() {
    // Lets go of whatever the callback has captured, and keeps it from being called for a later
    // prompt.
    _onSignUpLaterPressedCallback = nullptr;
    AnimationUtils::PlayStandardOutAnimation(Object());
}

void AccountRegistrationPrompts::SaveDontShowAgain() const {
    // The toggle counts for the warning alone. Without this test, an answer to the incentives
    // would overwrite the saved setting.
    if (_promptType == RegistrationPromptType::Warning)
        SettingsManager::Instance()->SetDontShowRegistrationWarningPrompt(_dontShowAgainToggle->IsOn());
}

void AccountRegistrationPrompts::HandleSignUpNow() {
    SaveDontShowAgain();
    OnSignUpNowPressed();
    Hide();
}

void AccountRegistrationPrompts::HandleSignUpLater() {
    SaveDontShowAgain();
    // The callback is taken out before it runs. A second press then finds none, and a call to Hide
    // from inside it does not destroy the function while it is running.
    if (auto callback = std::exchange(_onSignUpLaterPressedCallback, nullptr))
        callback();
    // Set after either prompt, so putting off the incentives also marks the warning as not to be
    // shown.
    SettingsManager::Instance()->DontShowRegistrationWarningPromptNonPersistent = true;
    Hide();
}
