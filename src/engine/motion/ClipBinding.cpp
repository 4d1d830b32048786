/*
 * Finds the value that each curve moves once, up front, so that posing only samples and writes.
 */
#include "engine/motion/ClipBinding.h"

ClipBinding::ClipBinding(Ptr<Record> owner, const std::vector<AnimationCurve>& curves, SceneObject& root)
    : _owner(std::move(owner)) {
    _moved.reserve(curves.size());
    for (const AnimationCurve& curve : curves) {
        // A curve whose value is not found is left out; the others still play.
        if (auto value = AnimatedValue::Find(root, curve))
            _moved.push_back({&curve, *value});
    }
}

void ClipBinding::Pose(float time, float weight) const {
    for (const auto& [curve, value] : _moved)
        value.Write(value.IsSwitch() ? curve->SwitchedAt(time) : curve->At(time), weight);
}
