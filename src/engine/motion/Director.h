#pragma once

#include <memory>
#include <unordered_map>

#include "engine/Component.h"
#include "engine/motion/Timeline.h"

// Plays a timeline. At its end it stops by itself: then it does not play, its time reads 0, and everything stays as it
// was last shown. It also stops when it is disabled or its object becomes inactive.
class Director : public Component {
    DESCRIBED(Director, Component)

public:
    // May be none.
    const Asset<::Timeline>& Timeline() const { return _timeline; }
    void SetTimeline(Asset<::Timeline> timeline);

    // From the beginning, or on from where it was paused.
    void Play();
    void Pause() { _isPaused = true; }
    void Resume();
    void Stop();
    // Not while paused.
    bool IsPlaying() const { return _graph && !_isPaused; }

    float Time() const { return static_cast<float>(_time); }
    // Shown in the same frame when it is set before the frame's step for timelines.
    void SetTime(float time);
    // Shows the present time at once. While it is stopped, only poses are shown; nothing is started.
    void Evaluate();
    // The last frame was so long that the clip has begun and ended in it. Setting the time jumps over nothing.
    bool HasJumpedOver(const TimelineClip& clip) const { return clip.Start > _timeBefore && clip.End() <= Time(); }

    // What a track acts on: what it was bound to, else what it names below this object, else none.
    Ref<SceneObject> BindingOf(const TimelineTrack& track) const;
    void Bind(const TimelineTrack& track, Ref<SceneObject> object);

    // The engine calls it in each frame.
    static void AdvanceAll();

protected:
    void Enabled() override;
    void Disabled() override { Stop(); }

private:
    // What runs from a play to the stop: a mixer for each track.
    struct Graph;

    // False when it is over.
    bool Step();
    void ShowTracks();

    Asset<::Timeline> _timeline;
    bool _playsWhenActivated = false;
    bool _loops = false;

    std::unordered_map<const TimelineTrack*, Ref<SceneObject>> _bindings;
    // None while it is stopped. What a track does may end it.
    std::shared_ptr<Graph> _graph;
    bool _isPaused = false;
    // The start of the timeline has not been shown yet.
    bool _isNew = false;
    double _time = 0;
    // From where the last frame has played on.
    float _timeBefore = 0;
    // When `_time` was right, on the game's clock.
    double _timeSetAt = 0;
};
