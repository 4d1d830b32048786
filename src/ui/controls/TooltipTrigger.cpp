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

void TooltipTrigger::OnPointerClick(PointerEvent& event) {
    UnFire();
    // What only explains keeps no press from the button that it lies on.
    if (Object().GetComponents<PointerClickHandler>().size() == 1)
        UiEvents::SendUp(Object().Parent(), &PointerClickHandler::OnPointerClick, event);
}

// A button that a finger holds is deselected at once, although the finger still points at it.
void TooltipTrigger::OnDeselect(UiEvent&) {
    if (Selection::IsByKeyboard())
        UnFire();
}
