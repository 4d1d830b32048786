/*
 * Shows a legal document in a window, either just to be read or as a question to agree to. Both
 * ways load the text through SetData; the question then turns its buttons back on and keeps the
 * callback. Whether the button container is active decides how the window closes and what Escape
 * does. The buttons lead to Close, which plays the closing animation before the answer goes to the
 * callback.
 */
#include "app/information/LegalWin.h"

#include <utility>

#include "app/information/LegalController.h"
#include "audio/AudioPlaybackManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "services/core/Analytics.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/display/LongScroll.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/QuorrinWindow.h"

DESCRIBE(LegalWin, _quorrinWin, _closeBtn, _agreeToggle, _agreeLbl, _buttonsContainer, _cancelBtn, _confirmlBtn,
         _loadingUi, _longScroll, _esrbLogo);

static constexpr const char* WindowOpenSound_ = "ui_modal_open";
static constexpr const char* WindowCloseSound_ = "ui_modal_close";

template <class T>
static void SetActive(const Ref<T>& control, bool isActive) {
    control->Object().SetActive(isActive);
}

void LegalWin::Created() {
    _closeBtn->OnClick.Add(this, &LegalWin::Close);
    _cancelBtn->OnClick.Add(this, &LegalWin::Close);
    _confirmlBtn->OnClick.Add(this, &LegalWin::Confirm);
    _agreeToggle->OnValueChanged.Add(this, &LegalWin::HandleAgreeToggled);
    if (_quorrinWin)
        _quorrinWin->CancelHandler = [this](UiEvent& event) {
            event.Use();
            Close();
        };
}

void LegalWin::Enabled() {
    AudioPlaybackManager::PlayGenericEvent(WindowOpenSound_);
    Analytics::Report(Analytics::EventType::EulaShow);
}

// --- What it shows ---

void LegalWin::SetData(const std::string& url, bool showEsrb) {
    // The text of an earlier call shall not come late and take the place of this one.
    _loading.Stop();
    _loading = StartRoutine(LegalController::ShowDocument(url, _longScroll, _loadingUi));

    SetActive(_cancelBtn, true);
    SetActive(_closeBtn, true);
    // Makes IsQuestion false, so a question has to switch the container on again after this call.
    _buttonsContainer->SetActive(false);
    SetActive(_agreeToggle, false);
    _esrbLogo->SetActive(showEsrb);
    if (_quorrinWin)
        _quorrinWin->SelectAsDefault(&_closeBtn->Object());
}

void LegalWin::ShowForFirstTimeUser(const std::string& name, const std::string& url,
                                    std::function<void(bool)> callback) {
    SetData(url, false);
    // Closing without Confirm reports this value, which is how cancelling declines.
    _accepted = false;
    _buttonsContainer->SetActive(true);
    SetActive(_confirmlBtn, true);
    SetActive(_agreeToggle, true);
    SetActive(_closeBtn, false);
    _confirmlBtn->SetInteractable(false);
    _agreeToggle->SetOn(false);
    _agreeLbl->SetText(Localized("legalDocs.readandagree", name));
    // Close passes these very members back in when it repeats a question, so both assignments must
    // bear being made to themselves, as std::string does.
    _name = name;
    _url = url;
    _acceptDeclineCallback = std::move(callback);
    if (_quorrinWin)
        _quorrinWin->SelectAsDefault(&_agreeToggle->Object());
    SetupNavigation();
}

// --- The player's answer ---

void LegalWin::HandleAgreeToggled(bool isOn) {
    _confirmlBtn->SetInteractable(isOn);
    SetupNavigation();
}

// Rebuilt whenever the toggle changes, because the way to the right of the cancel button exists
// only while the confirm button can be pressed. Otherwise a gamepad could land on a disabled
// button.
void LegalWin::SetupNavigation() {
    using enum NavigationMode;
    bool canConfirm = _confirmlBtn->IsInteractableSelf();
    _agreeToggle->SetNavigation({.Mode = Explicit, .Down = _cancelBtn});
    _confirmlBtn->SetNavigation({.Mode = Explicit, .Up = _agreeToggle, .Left = _cancelBtn});
    _cancelBtn->SetNavigation(
        {.Mode = Explicit, .Up = _agreeToggle, .Right = canConfirm ? Ref<Selectable>(_confirmlBtn) : nullptr});
}

void LegalWin::Confirm() {
    OnConfirmPressed();
    Analytics::Report(Analytics::EventType::EulaAgree);
    // Has to be set before Close, since Answer reads it once the animation is over.
    _accepted = true;
    Close();
}

bool LegalWin::HandleEscape() {
    if (IsQuestion())
        return EscapableWindow::HandleEscape();
    Close();
    return true;
}

void LegalWin::Close() {
    // A second press during the fade would play the sound and start the animation again.
    if (_quorrinWin && _quorrinWin->AnimState() == QuorrinWindow::AnimationState::FadeOut)
        return;
    AudioPlaybackManager::PlayGenericEvent(WindowCloseSound_);
    // The options can show another document in the middle of a question, which still waits for its answer then.
    if (_acceptDeclineCallback && !IsQuestion())
        return ShowForFirstTimeUser(_name, _url, std::move(_acceptDeclineCallback));
    AnimationUtils::PlayStandardOutAnimation(Object(),
                                             {.CompleteCallback = [this] { Answer(); }, .KeepsPointer = true});
}

// The member is emptied before the call, so a callback that asks the next question from within
// does not lose the new callback it stores. For a document that is only read there is nothing to
// call.
void LegalWin::Answer() {
    if (auto callback = std::exchange(_acceptDeclineCallback, nullptr))
        callback(_accepted);
    // Reported whenever the window closes, also after an agreement.
    Analytics::Report(Analytics::EventType::EulaCancel);
}
