#pragma once

#include <vector>

#include "engine/motion/AnimatedValue.h"
#include "engine/motion/AnimationClip.h"

// Curves together with the values that they move below one object.
class ClipBinding final : public Record {
public:
    // `owner` holds the curves.
    ClipBinding(Ptr<Record> owner, const std::vector<AnimationCurve>& curves, SceneObject& root);

    // What it writes may run any code, so the caller keeps a pointer to this meanwhile.
    void Pose(float time, float weight = 1) const;

private:
    struct Moved {
        const AnimationCurve* Curve;
        AnimatedValue Value;
    };

    Ptr<Record> _owner;
    std::vector<Moved> _moved;
};
