#pragma once

#include <vector>

#include "engine/Event.h"
#include "engine/Routine.h"

class Director;
class ParticleSystem;
class Transform;

// Plays the timelines and particles of one effect, and tells when its object may go. Letting go of it stops nothing:
// without `Stop` it plays to the end.
class PlayableDirectorController : public Record {
public:
    // The timelines have ended, or their directors were stopped. Without timelines it comes inside Play.
    Event<PlayableDirectorController&> OnPlayComplete;
    // The particles have gone, too, or took too long.
    Event<PlayableDirectorController&> OnReadyForCleanup;

    // Stops the directors. An object that timelines move may be given: then they count as complete as soon as it has
    // arrived, for the first playing only.
    PlayableDirectorController(std::vector<Ref<Director>> directors, std::vector<Ref<ParticleSystem>> particleSystems,
                               Ref<Transform> waitForTransformSpline = nullptr);

    void Play();
    // Raises neither event.
    void Stop();
    bool IsTimelineComplete() const { return _isTimelineComplete; }
    bool TimelinesArePlaying() const;

private:
    // Each holds the controller until it ends.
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
