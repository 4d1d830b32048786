#include "ui/controls/TooltipTrigger.h"

#include "engine/ui/Selection.h"
#include "ui/controls/TooltipManager.h"

DESCRIBE(TooltipTrigger, IsArenaRankTooltipTrigger, TooltipSettings);

void TooltipTrigger::Created() {
    if (!TooltipSettings.anchorRectTransform)
        TooltipSettings.anchorRectTransform = &Rectangle::Of(*this);
}

void TooltipTrigger::Fire(bool instant) {
    if (TooltipSettings.HasText())
        Show(Object(), instant);
}

void TooltipTrigger::UnFire() {
    if (auto manager = TooltipManager::Instance())
        manager->HideTooltip();
}

// A button that a finger holds is deselected at once, although the finger still points at it.
void TooltipTrigger::OnDeselect(UiEvent&) {
    if (Selection::IsByKeyboard())
        UnFire();
}
