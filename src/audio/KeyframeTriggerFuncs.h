#pragma once

#include <string>

#include "audio/timeline/CameraShakeController.h"

// What the events of an animation may call.
class KeyframeTriggerFuncs : public Component {
    DESCRIBED(KeyframeTriggerFuncs, Component)

public:
    Event<int32_t> OnReceiveIntValue;

    void PlayAudioEvent(const std::string& eventName);
    // For a sound that may have to be loaded first.
    void PlayAudioFxEvent(const std::string& eventName);
    void PlayCameraShake(CameraShakeType type);
    void ReceiveIntValue(int32_t value) { OnReceiveIntValue(value); }
};
