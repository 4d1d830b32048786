/*
 * Watches an animator and plays a sound when it enters a configured state. Each frame, whether the
 * animator is in an entry's state is compared with the Played flag from the frame before, so a
 * sound starts once per stay and not once per frame.
 */
#include "audio/AnimatorStateAudioTriggers.h"

#include "audio/AudioPlaybackManager.h"
#include "engine/motion/Animator.h"

DESCRIBE(AnimatorStateAudioTriggers::AnimatorStateAudioData, LayerName, StateName, AudioAsset, FollowTransform);
DESCRIBE(AnimatorStateAudioTriggers, _audioEvents, _animator);

void AnimatorStateAudioTriggers::PlayAudio(const Ptr<AssetBundleObject>& audioAsset,
                                           const Ref<::Transform>& followTransform) {
    if (audioAsset)
        AudioPlaybackManager::PlayFxSfxAudio(audioAsset->GetAssetName(), 0, followTransform);
}

void AnimatorStateAudioTriggers::EachFrame() {
    if (!_animator)
        _animator = GetComponent<Animator>();
    if (!_animator)
        return;
    for (int layer = 0; layer < _animator->LayerCount(); layer++) {
        for (AnimatorStateAudioData& data : _audioEvents) {
            if (data.LayerName != _animator->LayerName(layer))
                continue;
            bool isIn = _animator->IsIn(data.StateName, layer);
            if (isIn && !data.Played)
                PlayAudio(data.AudioAsset, data.FollowTransform);
            // Also written when the state has been left, which lets the sound play on the next
            // visit.
            data.Played = isIn;
        }
    }
}
