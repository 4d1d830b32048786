/*
 * Lets an animator decide which director runs. Play merely switches the animator's state once the
 * sounds are ready; the behaviour on that state then calls PlayFromAnimator, and StopFromAnimator
 * on leaving. Before Initialize there is no sound helper, IsLoading is false, and Play does not
 * wait.
 */
#include "audio/timeline/PlayableDirectorStateMachine.h"

#include "audio/AudioPlaybackManager.h"
#include "audio/TimelineAudioAssetReceiptHelper.h"
#include "engine/SceneObject.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Director.h"

DESCRIBE(PlayableDirectorStateMachine, PlayableStates, _animator);

void PlayableDirectorStateMachine::Created() {
    FindAnimator();
}

void PlayableDirectorStateMachine::Destroyed() {
    // PlayWhenLoaded uses `this` after its wait, so it must not outlive the component.
    StopAllRoutines();
    if (auto sounds = std::exchange(_fxSfxHelper, nullptr))
        sounds->Unload();
}

void PlayableDirectorStateMachine::FindAnimator() {
    if (!_animator)
        _animator = GetComponent<Animator>();
}

void PlayableDirectorStateMachine::Initialize() {
    FindAnimator();
    _fxSfxHelper = AudioPlaybackManager::LoadPlayableDirectorsAudio(PlayableStates);
}

bool PlayableDirectorStateMachine::IsLoading() const {
    return _fxSfxHelper && !_fxSfxHelper->AreSoundsReady();
}

void PlayableDirectorStateMachine::Play(PlayableDirectorStateType type) {
    StartRoutine(PlayWhenLoaded(type));
}

Routine PlayableDirectorStateMachine::PlayWhenLoaded(PlayableDirectorStateType type) {
    co_await WaitUntil([this] { return !IsLoading(); });
    _animator->Play(ToString(type));
}

void PlayableDirectorStateMachine::Stop() {
    if (!_animator || !Object().IsActive())
        return;
    _animator->Play("Default");
    _animator->Advance(0);
}

bool PlayableDirectorStateMachine::IsAnimatorStateComplete(PlayableDirectorStateType type) const {
    // A normalised time of 1 is the end of the state's first run.
    return !_animator->IsIn(ToString(type)) || _animator->Current().NormalisedTime >= 1;
}

Ref<Director> PlayableDirectorStateMachine::DirectorOf(PlayableDirectorStateType type) const {
    auto index = static_cast<size_t>(type);
    // The type's number is the index: Enter takes the first director, while Count lies behind a
    // list of the usual size and gives null.
    return index < PlayableStates.size() ? PlayableStates[index] : nullptr;
}

void PlayableDirectorStateMachine::PlayFromAnimator(PlayableDirectorStateType type) {
    if (auto director = DirectorOf(type)) {
        // A state entered again plays its timeline from the start.
        director->SetTime(0);
        director->Play();
    }
}

void PlayableDirectorStateMachine::StopFromAnimator(PlayableDirectorStateType type) {
    if (auto director = DirectorOf(type))
        director->Stop();
}
