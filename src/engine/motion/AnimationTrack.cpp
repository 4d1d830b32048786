/*
 * Poses an object by the clips of a track. CreateTrackMixer gives each clip a binding to the
 * object that the director has for the track, and ProcessFrame then shows those that have begun.
 * Clips are posed in the order of the track, so where two move the same value the later one has
 * the last word.
 */
#include "engine/motion/AnimationTrack.h"

#include <algorithm>

#include "engine/SceneObject.h"
#include "engine/motion/ClipBinding.h"
#include "engine/motion/Director.h"

DESCRIBE(AnimationTrackClip) {
    PROPERTY(Curves);
}

DESCRIBE(AnimationTrack) {
    PROPERTY(_clips);
}

namespace {

class AnimationMixer final : public TrackMixer {
public:
    AnimationMixer(Director& director, const AnimationTrack& track) : _director(director) {
        Ref<SceneObject> object = director.BindingOf(track);
        // Without an object the list stays empty and each frame does nothing.
        if (!object)
            return;
        for (const auto& clip : track.Clips())
            _clips.push_back({clip.Get(), Make<ClipBinding>(clip, clip->Curves, *object)});
    }

    bool IsPose() const override { return true; }

    void ProcessFrame(const std::vector<float>&) override {
        float time = _director.Time(), before = std::exchange(_shown, time);
        // `_shown` starts at -1, so the first frame counts as a jump.
        bool isJump = before < 0 || time < before;
        if (isJump) {
            // Backwards, so that what several clips move waits in the first pose of the first of them.
            for (auto clip = _clips.rbegin(); clip != _clips.rend(); clip++) {
                if (clip->Content->Start > time)
                    clip->Binding->Pose(0);
            }
        }
        // A clip from 2 to 4 is posed at 2 when the time goes from 3.9 to 4.1, and left alone
        // after that.
        for (const Clip& clip : _clips) {
            // A clip that has ended since the last frame still has to show its last pose.
            if (clip.Content->Start <= time && (isJump || clip.Content->End() >= before))
                clip.Binding->Pose(std::min(time - clip.Content->Start, clip.Content->Length));
        }
    }

private:
    struct Clip {
        const AnimationTrackClip* Content;
        Ptr<ClipBinding> Binding;
    };

    Director& _director;
    std::vector<Clip> _clips;
    float _shown = -1;
};

}  // namespace

std::unique_ptr<TrackMixer> AnimationTrack::CreateTrackMixer(Director& director) const {
    return std::make_unique<AnimationMixer>(director, *this);
}
