#pragma once

#include "engine/Singleton.h"

// The boxes in which the tutorial speaks.
// STAND-IN
class TutorialTextBoxManager : public Singleton<TutorialTextBoxManager> {
    DESCRIBED(TutorialTextBoxManager, Component)

public:
    void SetAlpha(float) {}
};
