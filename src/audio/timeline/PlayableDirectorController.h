#pragma once

#include <vector>

#include "engine/Event.h"
#include "engine/Routine.h"

class Director;
class ParticleSystem;
class Transform;

// Plays the timelines and particles of one effect, and tells when its object may go. What it plays goes on without the
// owner, who may forget it or must stop it.
class PlayableDirectorController : public Record {
public:
    // The timelines have ended or were stopped. An effect without timelines tells it inside Play.
    Event<PlayableDirectorController&> OnPlayComplete;
    // The particles have gone, too, or took too long.
    Event<PlayableDirectorController&> OnReadyForCleanup;

    // Stops the directors. An object that timelines move may be given: then they count as complete as soon as it has
    // arrived, for the first playing only.
    PlayableDirectorController(std::vector<Ref<Director>> directors, std::vector<Ref<ParticleSystem>> particleSystems,
                               Ref<Transform> waitForTransformSpline = nullptr);

    void Play();
    // Tells nobody.
    void Stop();
    bool IsTimelineComplete() const { return _isTimelineComplete; }
    bool TimelinesArePlaying() const;

private:
    // Routines keep what they belong to.
    static Routine PlayToTheEnd(Ptr<PlayableDirectorController> self);
    static Routine WaitForParticles(Ptr<PlayableDirectorController> self);
    bool TimelinesCompleted() const;
    bool IsStillMoving(const Director& director) const;
    bool HasLivingParticles() const;
    void StopDirectorsAndParticles();

    bool _isTimelineComplete = false;
    Ref<Transform> _waitForTransformSpline;
    RoutineHandle _startPlayRoutine;
    RoutineHandle _waitParticlesRoutine;
    std::vector<Ref<Director>> _directors;
    std::vector<Ref<ParticleSystem>> _particleSystems;
};
