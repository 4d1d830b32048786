/*
 * Points an object at its target in each frame, after the target's coordinate on a restricted axis
 * has been replaced by the object's own.
 */
#include "ui/display/LookAtTransform.h"

#include "engine/Transform.h"

DESCRIBE(LookAtTransform, LookAt, RestrictDirection);

// The world's origin for an axis that there is not.
static Vector3 PointToFace(LookAtTransform::AxisType restricted, const Vector3& target, const Vector3& own) {
    switch (restricted) {
        case LookAtTransform::AxisType::None:
            return target;
        case LookAtTransform::AxisType::X:
            return {own.x, target.y, target.z};
        case LookAtTransform::AxisType::Y:
            // From (1, 3, 0), a target at (4, 9, 2) becomes (4, 3, 2): the way to it no longer has
            // a part along y.
            return {target.x, own.y, target.z};
        case LookAtTransform::AxisType::Z:
            return {target.x, target.y, own.z};
    }
    return {};
}

void LookAtTransform::EachFrame() {
    if (LookAt)
        Transform().LookAt(PointToFace(RestrictDirection, LookAt->Position(), Transform().Position()));
}
