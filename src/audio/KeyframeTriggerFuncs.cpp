/*
 * Passes the calls of animation events on to the audio manager, the camera shake or a listener.
 */
#include "audio/KeyframeTriggerFuncs.h"

#include "audio/AudioPlaybackManager.h"

DESCRIBE(KeyframeTriggerFuncs) {
    OPERATION(PlayAudioEvent);
    OPERATION(PlayAudioFxEvent);
    OPERATION(PlayCameraShake);
    OPERATION(ReceiveIntValue);
}

void KeyframeTriggerFuncs::PlayAudioEvent(const std::string& eventName) {
    AudioPlaybackManager::PlayGenericEvent(eventName);
}

void KeyframeTriggerFuncs::PlayAudioFxEvent(const std::string& eventName) {
    // Events carry no content pack, so pack 0 is used.
    AudioPlaybackManager::PlayFxSfxAudio(eventName, 0);
}

void KeyframeTriggerFuncs::PlayCameraShake(CameraShakeType type) {
    // Without a controller there is no shake, and it isn't made up for later.
    if (auto controller = CameraShakeController::Instance())
        controller->Play(type);
}
