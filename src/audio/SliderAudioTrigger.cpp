/*
 * Plays the same click when the pointer goes down and when it comes up again.
 */
#include "audio/SliderAudioTrigger.h"

#include "audio/AudioPlaybackManager.h"

DESCRIBE(SliderAudioTrigger) {}

void SliderAudioTrigger::OnPointerDown(PointerEvent&) {
    AudioPlaybackManager::PlayGenericEvent("MouseClickBtn");
}

void SliderAudioTrigger::OnPointerUp(PointerEvent&) {
    AudioPlaybackManager::PlayGenericEvent("MouseClickBtn");
}
