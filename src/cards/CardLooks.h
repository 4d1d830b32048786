#pragma once

#include "config/looks/CardVisuals.h"

// What others ask of a card on the screen.

ENUM(CardRelativeEdgePosition, int32_t, Top, Right, Bottom, Left, Center);

// Which half of a double card is raised: `Up` shows the lower half, `Down` the upper one.
ENUM(DoubleCardDisplayState, int32_t, Default, Up, Down);

// The card chooses the glow that suits its shape.
ENUM(CardGlowState, int32_t, None, Usable, UsableHover, UsableInHand, UsableDragging, Targetable, TargetableHover,
     TargetableHoverInvalid, MulliganRejectedHover, MulliganHover, StrongHint);

// `Idle` shows a status without playing its entry.
ENUM(CardVisualStatusSuffix, int32_t, Enter, Exit, Idle);
