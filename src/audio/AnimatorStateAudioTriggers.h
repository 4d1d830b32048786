#pragma once

#include <string>
#include <vector>

#include "assets/AssetBundleObject.h"
#include "engine/Component.h"

// Plays a sound each time that an animator comes into a state. In reserve.
class AnimatorStateAudioTriggers : public Component {
    DESCRIBED(AnimatorStateAudioTriggers, Component)

public:
    struct AnimatorStateAudioData {
        DESCRIBED(AnimatorStateAudioData)

        std::string LayerName = "Base Layer";
        std::string StateName;
        // The loader of the sound, which is called like the sound.
        Ptr<AssetBundleObject> AudioAsset;
        Ref<::Transform> FollowTransform;

        // During this stay in the state.
        bool Played = false;
    };

    static void PlayAudio(const Ptr<AssetBundleObject>& audioAsset, const Ref<::Transform>& followTransform);

private:
    void EachFrame() override;

    std::vector<AnimatorStateAudioData> _audioEvents;
    // The one beside it unless given.
    Ref<Animator> _animator;
};
