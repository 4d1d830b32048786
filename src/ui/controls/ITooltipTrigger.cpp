/*
 * Passes the trigger's settings and object to the tooltip manager, with the arena rank flag
 * choosing the call. Without a manager nothing happens.
 */
#include "ui/controls/ITooltipTrigger.h"

#include "ui/controls/TooltipManager.h"

void ITooltipTrigger::Show(SceneObject& ownObject, bool instant) const {
    auto manager = TooltipManager::Instance();
    if (!manager)
        return;
    if (IsArenaRankTooltipTrigger)
        manager->ShowArenaRankTooltip(TooltipSettings, &ownObject, instant);
    else
        manager->ShowTooltip(TooltipSettings, &ownObject, instant);
}
