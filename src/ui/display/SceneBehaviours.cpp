/*
 * Small independent behaviours for scene objects: facing a target, carrying followers along,
 * sorting for a camera, timed animator triggers, and sounds tied to an object's active time. They
 * share no state with one another. Most of the work hangs on the engine's calls for creation,
 * enabling and frames, while SoundFX waits for Play and then counts down in a routine.
 */
#include "ui/display/SceneBehaviours.h"

#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "base/Random.h"
#include "engine/GameTime.h"
#include "engine/draw/Camera.h"
#include "engine/motion/Animator.h"
#include "engine/sound/SoundGroup.h"
#include "engine/sound/SoundSource.h"

// --- Places ---

DESCRIBE(LookAtTransform, LookAt, RestrictDirection);

void LookAtTransform::EachFrame() {
    if (!LookAt)
        return;
    Vector3 point = LookAt->Position(), own = Transform().Position();
    // On the restricted axis the target takes the object's own coordinate, so the direction has no
    // part along it.
    switch (RestrictDirection) {
        case AxisType::None:
            break;
        case AxisType::X:
            point.x = own.x;
            break;
        case AxisType::Y:
            point.y = own.y;
            break;
        case AxisType::Z:
            point.z = own.z;
            break;
    }
    Transform().LookAt(point);
}

DESCRIBE(FollowTransform, Followers);

// Position and rotation are copied in world terms, so a follower's own parent does not matter.
// Scale is left alone, and empty entries are skipped.
void FollowTransform::UpdateFollowers() {
    for (const Ref<::Transform>& follower : Followers) {
        if (!follower)
            continue;
        follower->SetPosition(Transform().Position());
        follower->SetRotation(Transform().Rotation());
    }
}

DESCRIBE(ForceOrthographicSortMode) {}

void ForceOrthographicSortMode::FirstFrame() {
    GetComponent<Camera>()->SetSortsByViewDepth(true);
}

// --- Animation ---

DESCRIBE(AnimatorStateRandomTimeTrigger, MinTimeSeconds, MaxTimeSeconds, TriggerNames);

void AnimatorStateRandomTimeTrigger::Entered(Animator&) {
    // The limits may be given in either order: 5 and 2 also draw a time between 2 and 5.
    auto [shortest, longest] = std::minmax(MinTimeSeconds, MaxTimeSeconds);
    _randomWaitTime = Random::Between(shortest, longest);
    _startFrameTime = GameTime::Now();
    // Each entry into the state starts a new wait, even if the triggers were set during the last
    // one.
    _triggered = false;
}

void AnimatorStateRandomTimeTrigger::EachFrame(Animator& animator) {
    // The triggers are set once for each stay in the state, in the first frame in which the drawn
    // time has passed.
    if (_triggered || GameTime::Now() - _startFrameTime < _randomWaitTime)
        return;
    _triggered = true;
    for (const std::string& trigger : TriggerNames) {
        if (!trigger.empty())
            animator.SetTrigger(trigger);
    }
}

// --- Sound ---

DESCRIBE(PlayWhileActive, _fxSfxName, _contentPackIndex);

void PlayWhileActive::Enabled() {
    if (_fxSfxName.empty())
        return;
    auto group = SoundGroup::Find(_fxSfxName);
    // A group that is not found counts as one that is not playing.
    if (!group || !group->IsPlaying())
        AudioPlaybackManager::PlayFxSfxAudio(_fxSfxName, _contentPackIndex);
}

void PlayWhileActive::Disabled() {
    if (!_fxSfxName.empty())
        AudioPlaybackManager::StopEvent(_fxSfxName);
}

DESCRIBE(SoundFX) {
    OPERATION(DisableSoundFX);
}

void SoundFX::Created() {
    audioSource = GetComponent<SoundSource>();
}

void SoundFX::Play(const Asset<SoundClip>& clip, bool loop) {
    // Without a clip nothing changes: an earlier sound and its countdown go on.
    if (!clip)
        return;
    audioSource->SetClip(clip);
    audioSource->SetLoops(loop);
    audioSource->Play();
    // An earlier clip would switch the object off at its own end, in the middle of this one.
    _disabling.Stop();
    // The wait runs a tenth of a second past the clip. A clip of 2 seconds switches the object off
    // after 2.1, and a looping one is cut off then too.
    _disabling = StartRoutine(DisableAfter(clip->Length() + 0.1f));
}

Routine SoundFX::DisableAfter(float seconds) {
    co_await WaitSeconds(seconds);
    DisableSoundFX();
}

void SoundFX::DisableSoundFX() {
    Object().SetActive(false);
}
