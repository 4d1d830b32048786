/*
 * Asks for a tooltip on a world object and remembers in `_isTriggerd` that it did, so that
 * hovering, which reports in each frame, does not ask again until the flag is cleared.
 */
#include "ui/controls/TooltipTrigger3D.h"

#include "ui/controls/EventSystemUtilities.h"
#include "ui/controls/TooltipManager.h"

DESCRIBE(TooltipTrigger3D, IsArenaRankTooltipTrigger, TooltipSettings, _isDynamicTooltipText);

void TooltipTrigger3D::Created() {
    if (!TooltipSettings.anchorMeshRenderer)
        TooltipSettings.anchorMeshRenderer = GetComponent<MeshRenderer>();
}

void TooltipTrigger3D::Fire(bool instant) {
    if (EventSystemUtilities::IsPointerOverUi())
        return;
    if (TooltipSettings.HasText() || _isDynamicTooltipText)
        Show(Object(), instant);
    // Set even without a text, so hovering stops asking. Over the UI the flag is left alone, and
    // hovering tries again in the next frame.
    _isTriggerd = true;
}

// Only hides its own tooltip: the UI in front may show another one by now.
void TooltipTrigger3D::UnFire() {
    auto manager = TooltipManager::Instance();
    if (std::exchange(_isTriggerd, false) && manager)
        manager->HideTooltipOf(Object());
}

void TooltipTrigger3D::OnMouseOver() {
    if (!_isTriggerd)
        Fire(false);
}
