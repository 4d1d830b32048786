#pragma once

#include "engine/Component.h"

// One quest in a list.
// STAND-IN
class QuestEntry : public Component {
    DESCRIBED(QuestEntry, Component)

public:
    int32_t TypeNameHash() const { return 0; }
};
