#pragma once

#include "base/Enum.h"
#include "engine/Component.h"

// Turns its object so that it faces another one, perhaps only about one axis. In reserve.
class LookAtTransform : public Component {
    DESCRIBED(LookAtTransform, Component)

public:
    NESTED_ENUM(AxisType, int32_t, None, X, Y, Z);

    Ref<::Transform> LookAt;
    // Along this axis the target counts as being where this object is.
    AxisType RestrictDirection = AxisType::None;

private:
    void EachFrame() override;
};
