/*
 * Moves a part's opacity towards a goal by at most one frame's share of a tenth of a second.
 */
#include "match/hud/AlphaStep.h"

#include <algorithm>

#include "engine/GameTime.h"
#include "engine/ui/CanvasGroup.h"

void StepTowardsAlpha(CanvasGroup& part, float goal) {
    constexpr float FadeSeconds = 0.1f;
    const float step = GameTime::Delta() / FadeSeconds;
    part.SetAlpha(part.Alpha() + std::clamp(goal - part.Alpha(), -step, step));
}
