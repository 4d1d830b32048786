/*
 * Plays the sounds of a dropdown for hovering, opening and closing, and silences the click and
 * hover sounds of a QuorrinButton beside it. A click leads to FollowList, which disables that
 * button and starts WaitForClose; this asks each frame until the list is shut and then enables the
 * button again. The dropdown must handle the click first, or IsOpen would still be false here.
 */
#include "ui/controls/QuorrinDropdown.h"

#include "audio/AudioPlaybackManager.h"
#include "engine/ui/Dropdown.h"
#include "ui/controls/QuorrinButton.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(QuorrinDropdown) {}

void QuorrinDropdown::Created() {
    _dropdown = GetComponent<Dropdown>();
    _quorrinButton = GetComponent<QuorrinButton>();
    if (!_quorrinButton)
        return;
    _quorrinButton->SetClickAudioName("");
    _quorrinButton->SetHoverAudioName("");
}

void QuorrinDropdown::Disabled() {
    if (!_waiting.IsRunning())
        return;
    _waiting.Stop();
    // The list closes together with its dropdown, and nothing else would enable the button again.
    SetButtonEnabled(true);
}

void QuorrinDropdown::OnPointerEnter(PointerEvent&) {
    if (!_dropdown->IsOpen())
        AudioPlaybackManager::PlayGenericEvent("MouseOverBtn");
}

void QuorrinDropdown::OnSelect(UiEvent&) {
    if (SettingsManager::UseGamepad() && !_dropdown->IsOpen())
        AudioPlaybackManager::PlayGenericEvent("MouseOverBtn");
}

void QuorrinDropdown::FollowList() {
    // A click while the list is already followed starts no second routine and no second sound.
    if (!_dropdown->IsOpen() || _waiting.IsRunning())
        return;
    SetButtonEnabled(false);
    AudioPlaybackManager::PlayGenericEvent("MouseClickBtn");
    _waiting = StartRoutine(WaitForClose());
}

Routine QuorrinDropdown::WaitForClose() {
    while (_dropdown->IsOpen())
        co_await NextFrame();
    SetButtonEnabled(true);
    AudioPlaybackManager::PlayGenericEvent("ui_modal_close");
}

void QuorrinDropdown::SetButtonEnabled(bool isEnabled) const {
    if (_quorrinButton)
        _quorrinButton->SetEnabled(isEnabled);
}
