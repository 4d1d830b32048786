/*
 * Switches the bound object on while a clip of the track has weight and off between clips. After
 * the last clip, that clip's own setting decides whether the object stays on.
 */
#include "audio/timeline/ObjectActiveControlTrack.h"

#include <algorithm>

#include "engine/SceneObject.h"
#include "engine/motion/Director.h"

DESCRIBE(ObjectActiveControlClip, activePostPlayback);

DESCRIBE(ObjectActiveControlTrack) {
    PROPERTY(_clips);
}

namespace {

class ObjectActiveControlMixer final : public TrackMixer {
public:
    ObjectActiveControlMixer(const Director& director, const ObjectActiveControlTrack& track)
        : _director(director), _track(track), _object(director.BindingOf(track)) {}

    void ProcessFrame(const std::vector<float>& weights) override {
        if (!_object || weights.empty())
            return;
        size_t last = weights.size() - 1;
        // A long frame can pass the last clip without ever giving it weight; it must still count
        // as begun.
        if (_director.HasJumpedOver(*_track.Clips()[last]))
            _latest = last;
        // Of 3 clips, only the third can keep the object on: after the second, `_latest` is 1 and
        // not 2, so it goes off.
        bool staysAfterwards = _latest == last && _track.Clips()[last]->activePostPlayback;
        bool isInside = false;
        for (size_t i = 0; i <= last; i++) {
            if (weights[i] <= 0)
                continue;
            isInside = true;
            _latest = std::max(_latest, i);
        }
        // Set in each processed frame, so a change made elsewhere doesn't last while the timeline
        // plays.
        _object->SetActive(isInside || staysAfterwards);
    }

private:
    const Director& _director;
    const ObjectActiveControlTrack& _track;
    Ref<SceneObject> _object;
    // The last clip that has begun; 0 also when none has.
    size_t _latest = 0;
};

}  // namespace

std::unique_ptr<TrackMixer> ObjectActiveControlTrack::CreateTrackMixer(Director& director) const {
    return std::make_unique<ObjectActiveControlMixer>(director, *this);
}
