/*
 * Sounds a slider when the pointer presses or releases it and, with a gamepad, at each change of
 * its value while it is usable.
 */
#include "ui/controls/QuorrinSlider.h"

#include "audio/AudioPlaybackManager.h"
#include "engine/ui/Slider.h"
#include "ui/controls/QuorrinButton.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(QuorrinSlider, _pointerDownAudio, _pointerUpAudio);

void QuorrinSlider::Created() {
    _slider = GetComponent<Slider>();
    if (_slider)
        _slider->OnValueChanged.Add(this, &QuorrinSlider::HandleValueChanged);
    // QuorrinButton plays its click sound on a press when no Button is there, which would double
    // the one of OnPointerDown.
    if (auto button = GetComponent<QuorrinButton>())
        button->SetClickAudioName("");
}

// One sound for each step of a gamepad.
void QuorrinSlider::HandleValueChanged() {
    if (SettingsManager::UseGamepad() && _slider->IsInteractable())
        AudioPlaybackManager::PlayGenericEvent(_pointerDownAudio);
}

void QuorrinSlider::OnPointerDown(PointerEvent&) {
    AudioPlaybackManager::PlayGenericEvent(_pointerDownAudio);
}

void QuorrinSlider::OnPointerUp(PointerEvent&) {
    AudioPlaybackManager::PlayGenericEvent(_pointerUpAudio);
}
