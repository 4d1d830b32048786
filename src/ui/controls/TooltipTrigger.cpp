#include "ui/controls/TooltipTrigger.h"

#include "ui/controls/TooltipManager.h"

DESCRIBE(TooltipTrigger) {
    FIELD(IsArenaRankTooltipTrigger);
    FIELD(TooltipSettings);
}

void ITooltipTrigger::Show(SceneObject& ownObject, bool instant) const {
    auto manager = TooltipManager::Instance();
    if (!manager)
        return;
    if (IsArenaRankTooltipTrigger)
        manager->ShowArenaRankTooltip(TooltipSettings, &ownObject, instant);
    else
        manager->ShowTooltip(TooltipSettings, &ownObject, instant);
}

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

void TooltipTrigger::OnInspectChange(InspectEventData& event) {
    if (event.IsInspecting)
        Fire(true);
    else
        UnFire();
}
