#pragma once

#include "engine/Component.h"

// Beside a `CanvasGroup`, on a line of text that a tooltip may reach: the line is away meanwhile, instead of half
// covered.
class ClearOfTooltip : public Component {
    DESCRIBED(ClearOfTooltip, Component)

private:
    void EachFrame() override;
};
