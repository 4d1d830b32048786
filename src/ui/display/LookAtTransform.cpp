#include "ui/display/LookAtTransform.h"

#include "engine/Transform.h"

DESCRIBE(LookAtTransform, LookAt, RestrictDirection);

void LookAtTransform::EachFrame() {
    if (!LookAt)
        return;
    Vector3 point = LookAt->Position(), own = Transform().Position();
    switch (RestrictDirection) {
        case AxisType::None:
            break;
        case AxisType::X:
            point.x = own.x;
            break;
        case AxisType::Y:
            point.y = own.y;
            break;
        case AxisType::Z:
            point.z = own.z;
            break;
    }
    Transform().LookAt(point);
}
