#pragma once

#include <optional>

#include "engine/Transform.h"

// Keeps its object between two anchors of an effect, however far apart they are and wherever they move. Timelines move
// it by `place` and `turn`.
class FxCarrier : public Component {
    DESCRIBED(FxCarrier, Component)

private:
    void LateFrame() override;

    Ref<::Transform> _from;
    Ref<::Transform> _to;
    // From 0 to 1; it may go beyond both.
    float _place = 0;
    // Where the middle of the way lies beside the straight line.
    Vector3 _arc;
    // So far before the second anchor the way ends.
    float _stopsShort = 0;

    // Goes from the rotation that its card came with, at 0, to `_facing`, at 1.
    Ref<::Transform> _holder;
    float _turn = 0;
    Vector3 _facing;

    std::optional<Quaternion> _firstRotation;
};
