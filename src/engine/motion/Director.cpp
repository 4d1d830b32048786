/*
 * Drives the mixers of a timeline's tracks by the game's clock. Play builds a graph with one mixer
 * for each track and enters the running list. A step moves the time on, wraps or clamps it at the
 * end, and hands the mixers the weights of their clips. Since a mixer may run code that stops or
 * replays this director, showing the tracks works on its own pointer to the graph and gives up
 * once the member differs.
 */
#include "engine/motion/Director.h"

#include <cmath>

#include "engine/FrameSystem.h"
#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "engine/motion/RunningList.h"

DESCRIBE(Director) {
    PROPERTIES(_timeline, _playsWhenActivated, _loops);
}

struct Director::Graph {
    struct Track {
        const TimelineTrack* Content;
        std::unique_ptr<TrackMixer> Mixer;
    };

    // Tracks live as long as the timeline.
    Asset<::Timeline> Timeline;
    std::vector<Track> Tracks;

    explicit Graph(Director& director) : Timeline(director._timeline) {
        for (const auto& track : Timeline->Tracks())
            Tracks.push_back({track.Get(), track->CreateTrackMixer(director)});
    }
};

static RunningList<Director> running;
static const FrameSystem advancesDirectors(FrameStep::Timelines, &Director::AdvanceAll);

static std::vector<float> WeightsAt(const TimelineTrack& track, float time) {
    std::vector<float> weights(track.ClipCount());
    for (size_t i = 0; i < weights.size(); i++) {
        const TimelineClip& clip = track.Clip(i);
        // The end is not included: where one clip ends at 2 and another starts at 2, only the
        // second has weight at 2.
        weights[i] = time >= clip.Start && time < clip.End() ? 1 : 0;
    }
    return weights;
}

void Director::AdvanceAll() {
    running.Run([](Director& director) { return director.Step(); });
}

void Director::SetTimeline(Asset<::Timeline> timeline) {
    if (_timeline == timeline)
        return;
    Stop();
    _timeline = std::move(timeline);
}

void Director::Enabled() {
    if (_playsWhenActivated)
        Play();
}

void Director::Play() {
    // With a graph in place this only lifts a pause, so a second call while playing changes
    // nothing.
    if (_graph)
        return Resume();
    if (!_timeline || !IsActiveAndEnabled())
        return;
    _isPaused = false;
    _isNew = true;
    _time = 0;
    _graph = std::make_shared<Graph>(*this);
    for (const auto& track : _graph->Tracks)
        track.Mixer->GraphStart();
    running.Add(*this);
}

void Director::Resume() {
    if (std::exchange(_isPaused, false))
        _timeSetAt = GameTime::ExactNow();
}

void Director::Stop() {
    // The member is emptied first, so a mixer that calls Stop again from GraphStop finds nothing
    // left to stop.
    if (auto graph = std::exchange(_graph, nullptr)) {
        for (const auto& track : graph->Tracks)
            track.Mixer->GraphStop();
    }
    running.Remove(*this);
    _time = 0;
}

void Director::SetTime(float time) {
    _time = time;
    _timeBefore = time;
    _timeSetAt = GameTime::ExactNow();
}

bool Director::Step() {
    // Frames rarely add up to a length exactly; what is over but for rounding ends now.
    constexpr double Rounding = 1e-6;
    double now = GameTime::ExactNow();
    _timeBefore = Time();
    // The first frame shows the start, however long it took: short clips that stand there are not jumped over.
    if (!_isPaused && !std::exchange(_isNew, false))
        _time += now - _timeSetAt;
    // Also moved on while paused, so the pause is not added to the time later.
    _timeSetAt = now;

    float length = _timeline->Length();
    bool isOver = _time >= length - Rounding && !_isPaused;
    // With a length of 2, a time of 2.3 becomes 0.3 when looping, else 2, which is shown before
    // the stop.
    if (isOver)
        _time = _loops && length > 0 ? std::fmod(_time, length) : length;
    auto graph = _graph;
    ShowTracks();
    // A track may have stopped or replayed the director meanwhile; a new graph must not be stopped
    // for the old one's end.
    if (isOver && !_loops && _graph == graph)
        Stop();
    return _graph != nullptr;
}

void Director::ShowTracks() {
    auto graph = _graph;
    for (const auto& track : graph->Tracks) {
        track.Mixer->ProcessFrame(WeightsAt(*track.Content, Time()));
        if (_graph != graph)
            return;
    }
}

void Director::Evaluate() {
    if (_graph)
        return ShowTracks();
    if (!_timeline)
        return;
    // A graph for this call alone, whose mixers get neither GraphStart nor GraphStop.
    Graph graph(*this);
    for (const auto& track : graph.Tracks) {
        if (track.Mixer->IsPose())
            track.Mixer->ProcessFrame(WeightsAt(*track.Content, Time()));
    }
}

Ref<SceneObject> Director::BindingOf(const TimelineTrack& track) const {
    // An entry wins over the path even when it was bound to none.
    if (auto bound = _bindings.find(&track); bound != _bindings.end())
        return bound->second;
    if (track.ObjectPath() == ".")
        return &Object();
    return track.ObjectPath().empty() ? nullptr : Object().FindChild(track.ObjectPath());
}

void Director::Bind(const TimelineTrack& track, Ref<SceneObject> object) {
    _bindings[&track] = object;
}
