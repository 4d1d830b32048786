#pragma once

#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

#include "engine/motion/Director.h"

// Lets each clip of a track happen once in a playing, also when a long frame jumps over it. `fire` answers false when
// that is not possible yet; it is asked again in each frame that is still inside the clip.
template <class Clip>
class FireOnceMixer final : public TrackMixer {
public:
    using Fire = std::function<bool(const Clip&)>;

    FireOnceMixer(const Director& director, const TrackOf<Clip>& track, Fire fire)
        : _director(director), _track(track), _fire(std::move(fire)) {}

    void GraphStart() override { _didPlay.assign(_track.ClipCount(), false); }
    void ProcessFrame(const std::vector<float>& weights) override {
        for (size_t i = 0; i < weights.size(); i++) {
            const Clip& clip = *_track.Clips()[i];
            if ((weights[i] > 0 || _director.HasJumpedOver(clip)) && !_didPlay[i])
                _didPlay[i] = _fire(clip);
        }
    }

private:
    const Director& _director;
    const TrackOf<Clip>& _track;
    Fire _fire;
    std::vector<bool> _didPlay;
};

template <class Clip>
std::unique_ptr<TrackMixer> FireOnce(const Director& director, const TrackOf<Clip>& track,
                                     std::type_identity_t<typename FireOnceMixer<Clip>::Fire> fire) {
    return std::make_unique<FireOnceMixer<Clip>>(director, track, std::move(fire));
}
