#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Asset.h"

class Director;

// A piece of a track. Derived classes add what happens in it as described fields.
class TimelineClip : public Record {
    DESCRIBED(TimelineClip, Record)

public:
    float Start = 0;
    float Length = 1;
    float End() const { return Start + Length; }
};

// Lets the clips of one track happen, for one director. It is made anew each time that the director plays from the
// beginning.
class TrackMixer {
public:
    virtual ~TrackMixer() = default;
    virtual void GraphStart() {}
    virtual void GraphStop() {}
    // Once a frame, with a weight for each clip: above 0 exactly while the time lies inside it.
    virtual void ProcessFrame(const std::vector<float>& weights) = 0;
    // Only shows how things are at a time and starts nothing, so that it also works while the director is stopped.
    virtual bool IsPose() const { return false; }
};

// One kind of thing that happens on a timeline. Higher floors add kinds by deriving from TrackOf.
class TimelineTrack : public Record {
    DESCRIBED(TimelineTrack, Record)

public:
    const std::string& Name() const { return _name; }
    // What it acts on, as a path below the director's object; empty for none. A director may bind another object.
    const std::string& ObjectPath() const { return _object; }

    virtual size_t ClipCount() const = 0;
    virtual const TimelineClip& Clip(size_t index) const = 0;
    // Of the last clip.
    float End() const;

    // Director::BindingOf tells what the track is bound to.
    virtual std::unique_ptr<TrackMixer> CreateTrackMixer(Director& director) const = 0;

private:
    friend class Timeline;
    // Forgets the clips that could not be read.
    virtual void DropMissingClips() = 0;

    std::string _name;
    std::string _object;
};

// Base of a track with clips of one class:
//
//     class CameraShakeControlTrack : public TrackOf<CameraShakeControlClip> {
//         DESCRIBED(CameraShakeControlTrack, TimelineTrack)
//         std::unique_ptr<TrackMixer> CreateTrackMixer(Director& director) const override;
//     };
//     DESCRIBE(CameraShakeControlTrack) { FIELD_AS("clips", _clips); }
template <class T>
class TrackOf : public TimelineTrack {
public:
    const std::vector<Ptr<T>>& Clips() const { return _clips; }
    size_t ClipCount() const override { return _clips.size(); }
    const TimelineClip& Clip(size_t index) const override { return *_clips[index]; }

protected:
    std::vector<Ptr<T>> _clips;

private:
    void DropMissingClips() override { std::erase(_clips, nullptr); }
};

// What happens when, on several tracks; played by a Director. Lies in `content/timelines/`.
class Timeline : public LoadedAsset {
    DESCRIBED(Timeline, LoadedAsset)

public:
    // The end of the last track, unless content says more.
    float Length() const;
    const std::vector<Ptr<TimelineTrack>>& Tracks() const { return _tracks; }
    // Those of one kind.
    template <class T>
    std::vector<Ptr<T>> TracksOf() const {
        std::vector<Ptr<T>> found;
        for (const auto& track : _tracks) {
            if (auto typed = track.template As<T>())
                found.push_back(typed);
        }
        return found;
    }

    // For its loader.
    static Ptr<LoadedAsset> Finish(Ptr<Timeline> timeline, const std::string& path);

private:
    float _length = 0;
    std::vector<Ptr<TimelineTrack>> _tracks;
};
