#pragma once

#include "engine/Ref.h"

class Card3D;

// The card that the other player is seen to hold or point at.
struct InputVisualizationCard {
    enum class ActuationType { None, Sequence, Instant };

    Ref<Card3D> Card;
    ActuationType Actuator = ActuationType::None;
    bool IsControllingTargetController = false;
};
