#include "engine/motion/ClipBinding.h"

ClipBinding::ClipBinding(Ptr<Record> owner, const std::vector<AnimationCurve>& curves, SceneObject& root)
    : _owner(std::move(owner)) {
    _moved.reserve(curves.size());
    for (const AnimationCurve& curve : curves) {
        if (auto value = AnimatedValue::Find(root, curve))
            _moved.push_back({&curve, *value});
    }
}

void ClipBinding::Pose(float time, float weight) const {
    for (const Moved& moved : _moved)
        moved.Value.Write(moved.Curve->At(time), weight);
}
