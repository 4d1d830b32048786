/*
 * Each frame this sets the alpha of the CanvasGroup beside it to 0 while the visible tooltip's
 * screen rectangle overlaps its own, and to 1 otherwise.
 */
#include "social/quests/ClearOfTooltip.h"

#include "cards/ScreenRects.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Rectangle.h"
#include "ui/controls/Tooltip.h"
#include "ui/controls/TooltipManager.h"

DESCRIBE(ClearOfTooltip) {}

void ClearOfTooltip::EachFrame() {
    const Ref<TooltipManager> tooltips = TooltipManager::Instance();
    const Ref<Tooltip> tooltip = tooltips ? tooltips->VisibleTooltip() : nullptr;
    const bool isReached = tooltip && ScreenRects::Overlap(ScreenRects::Of(Rectangle::Of(*tooltip)),
                                                           ScreenRects::Of(Rectangle::Of(*this)));
    // The object stays active, so the test goes on next frame.
    GetComponent<CanvasGroup>()->SetAlpha(isReached ? 0 : 1);
}
