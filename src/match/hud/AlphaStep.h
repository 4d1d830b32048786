#pragma once

class CanvasGroup;

// One frame of a part of the HUD that makes way for a card, or comes back.
void StepTowardsAlpha(CanvasGroup& part, float goal);
