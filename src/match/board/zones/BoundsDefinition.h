#pragma once

#include "engine/Transform.h"

// The area of a zone: a box in the world, centred on where its object stands in its first frame.
class BoundsDefinition : public Component {
    DESCRIBED(BoundsDefinition, Component)

public:
    Bounds Definition;

private:
    void Created() override;
    void FirstFrame() override { Definition.Centre = Transform().Position(); }

    // 0 = the same.
    Vector3 _extentsOnPhone;
};

// Between these two points a hand has room.
struct DeckBounds {
    DESCRIBED(DeckBounds)

    Ref<Transform> leftBound;
    Ref<Transform> rightBound;
};
