#include "match/hud/prompts/MinimizeToggle.h"

#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Toggle.h"
#include "ui/controls/TooltipTrigger.h"

DESCRIBE(MinimizeToggle, MinimizeArrow, MinimizedArrowAngle, AttentionFx);

void MinimizeToggle::Created() {
    GetComponent<Toggle>()->OnValueChanged.Add(this, &MinimizeToggle::HandleOnMinimizeToggleValueChanged);
}

bool MinimizeToggle::IsMinimized() const {
    return GetComponent<Toggle>()->IsOn();
}

void MinimizeToggle::SetInteractable(bool isInteractable) {
    GetComponent<Toggle>()->SetInteractable(isInteractable);
}

void MinimizeToggle::HandleOnMinimizeToggleValueChanged(bool isMinimized) {
    const float angle = isMinimized ? MinimizedArrowAngle : -MinimizedArrowAngle;
    Tween::LocalRotation(*MinimizeArrow, Quaternion::Euler({0, 0, angle}), {.Seconds = 0.3f});
    GetComponent<TooltipTrigger>()->SetLocKeys(
        {isMinimized ? "playmat.redraw.toggle.open.label" : "playmat.redraw.toggle.closed.label"});
    AttentionFx->SetActive(isMinimized);
    OnMinimizeChange(isMinimized);
}
