/*
 * Plays a group of directors and follows them with two routines, one after the other. PlayToTheEnd
 * polls TimelinesCompleted, stops directors and emission, then starts WaitForParticles, which
 * polls the particle systems until none is alive or the time is up. Both checks read
 * `_waitForTransformSpline`, which PlayToTheEnd clears halfway to make the same condition
 * stricter.
 */
#include "audio/timeline/PlayableDirectorController.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/CoroutineHandler.h"
#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "engine/motion/AnimationTrack.h"
#include "engine/motion/Director.h"
#include "engine/motion/ParticleSystem.h"

static constexpr float ParticleSystemWaitThreshold = 10;

// A missing director, or one without a timeline, counts as not playing, so it cannot hold up the
// end.
static bool IsPlaying(const Ref<Director>& director) {
    return director && director->Timeline() && director->IsPlaying();
}

PlayableDirectorController::PlayableDirectorController(std::vector<Ref<Director>> directors,
                                                       std::vector<Ref<ParticleSystem>> particleSystems,
                                                       Ref<::Transform> waitForTransformSpline)
    : _waitForTransformSpline(waitForTransformSpline),
      _directors(std::move(directors)),
      _particleSystems(std::move(particleSystems)) {
    for (const auto& director : _directors) {
        if (director)
            director->Stop();
    }
}

void PlayableDirectorController::Play() {
    _isTimelineComplete = false;
    for (const auto& director : _directors) {
        if (!director)
            continue;
        if (director->Timeline())
            director->Play();
        else
            Log::Warning("Playable asset is null for " + director->Name(), director->Name());
    }
    // Comes after the directors have started: the routine checks at once, and with none playing
    // yet it would report the end.
    _startPlayRoutine = CoroutineHandler::Start(PlayToTheEnd(Ptr(this)));
}

void PlayableDirectorController::Stop() {
    // Both routines go first, since a waiting one would take the stopped directors for completed
    // and raise its event.
    _startPlayRoutine.Stop();
    _waitParticlesRoutine.Stop();
    StopDirectorsAndParticles();
}

void PlayableDirectorController::StopDirectorsAndParticles() {
    for (const auto& director : _directors) {
        if (director)
            director->Stop();
    }
    for (const auto& system : _particleSystems) {
        if (system)
            system->StopEmitting();
    }
}

bool PlayableDirectorController::TimelinesArePlaying() const {
    return std::ranges::any_of(_directors, &IsPlaying);
}

bool PlayableDirectorController::TimelinesCompleted() const {
    return std::ranges::none_of(_directors, [this](const auto& director) {
        // With an object given, a playing director that does not move it holds up nothing.
        return IsPlaying(director) && (!_waitForTransformSpline || IsStillMoving(*director));
    });
}

bool PlayableDirectorController::IsStillMoving(const Director& director) const {
    return std::ranges::any_of(director.Timeline()->TracksOf<AnimationTrack>(), [&](const auto& track) {
        auto moved = director.BindingOf(*track);
        // A track that ends at 2 in a timeline of 5 seconds lets the director count as complete
        // from time 2 on.
        return moved && &moved->Transform() == _waitForTransformSpline.Get() && director.Time() < track->End();
    });
}

bool PlayableDirectorController::HasLivingParticles() const {
    return std::ranges::any_of(_particleSystems, [](const auto& system) { return system && system->IsAlive(); });
}

Routine PlayableDirectorController::PlayToTheEnd(Ptr<PlayableDirectorController> self) {
    // The bare pointer stays valid because the routine's own `self` holds the controller.
    auto areComplete = [self = self.Get()] { return self->TimelinesCompleted(); };
    co_await WaitUntil(areComplete);
    self->_isTimelineComplete = true;
    // From now on the arrival of an object is not enough: the timelines have to end.
    self->_waitForTransformSpline = nullptr;
    co_await WaitUntil(areComplete);
    self->StopDirectorsAndParticles();
    // Started before the event, so that a handler calling Stop ends this routine, too.
    self->_waitParticlesRoutine = CoroutineHandler::Start(WaitForParticles(self));
    self->OnPlayComplete(*self);
}

Routine PlayableDirectorController::WaitForParticles(Ptr<PlayableDirectorController> self) {
    co_await EndOfFrame();
    bool isAlive = true;
    // With frames of 0.5 the wait ends after 20 of them, even if particles still live.
    for (float waited = 0; isAlive && waited < ParticleSystemWaitThreshold;) {
        waited += GameTime::Delta();
        isAlive = self->HasLivingParticles();
        co_await NextFrame();
    }
    self->OnReadyForCleanup(*self);
}
