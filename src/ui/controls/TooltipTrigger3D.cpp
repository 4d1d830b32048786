#include "ui/controls/TooltipTrigger3D.h"

#include "engine/ui/Pointer.h"
#include "ui/controls/TooltipManager.h"

DESCRIBE(TooltipTrigger3D, IsArenaRankTooltipTrigger, TooltipSettings, _isDynamicTooltipText);

void TooltipTrigger3D::Created() {
    if (!TooltipSettings.anchorMeshRenderer)
        TooltipSettings.anchorMeshRenderer = GetComponent<MeshRenderer>();
}

void TooltipTrigger3D::Renew() {
    if (_isTriggerd)
        Fire(false);
}

void TooltipTrigger3D::Fire(bool instant) {
    if (Pointer::IsOverUi())
        return;
    if (TooltipSettings.HasText() || _isDynamicTooltipText)
        Show(Object(), instant);
    _isTriggerd = true;
}

// The pointer may rest on a control by now, whose tooltip stays.
void TooltipTrigger3D::UnFire() {
    if (auto manager = TooltipManager::Instance())
        manager->HideTooltipOf(Object());
    _isTriggerd = false;
}

void TooltipTrigger3D::OnMouseOver() {
    bool isWanted = !Pointer::IsOverUi();
    if (isWanted == _isTriggerd)
        return;
    if (isWanted)
        Fire(false);
    else
        UnFire();
}

void TooltipTrigger3D::OnInspectChange(InspectEventData& event) {
    if (event.IsInspecting)
        Fire(true);
    else
        UnFire();
}
