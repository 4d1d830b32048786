#include "ui/controls/TooltipTrigger3D.h"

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
    if (TooltipSettings.HasText() || _isDynamicTooltipText)
        Show(Object(), instant);
    _isTriggerd = true;
}

// The UI before it may show a tooltip of its own, which stays.
void TooltipTrigger3D::UnFire() {
    auto manager = TooltipManager::Instance();
    if (std::exchange(_isTriggerd, false) && manager)
        manager->HideTooltipOf(Object());
}

void TooltipTrigger3D::OnMouseOver() {
    if (!_isTriggerd)
        Fire(false);
}
