#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/SceneObject.h"
#include "ui/controls/TooltipShowSettings.h"

// What asks for a tooltip: a control, or a thing in the world.
class ITooltipTrigger {
public:
    virtual ~ITooltipTrigger() = default;

    // `instant` = without the delay.
    virtual void Fire(bool instant) = 0;
    virtual void UnFire() = 0;

    // Arena ranks have a panel of their own.
    bool IsArenaRankTooltipTrigger = false;
    TooltipShowSettings TooltipSettings;
    // Called just before the tooltip appears and in each frame while it is there; may change its texts.
    std::function<void()> OnTooltipShow;

    void SetLocKeys(const std::vector<std::string>& keys) { TooltipSettings.SetLocKeys(keys); }
    void SetLocalizedMessages(const std::vector<std::string>& messages) {
        TooltipSettings.SetLocalizedMessages(messages);
    }
    void SetAnchorEdge(RectangleEdge edge) { TooltipSettings.anchorEdge = edge; }
    void SetTooltipEdge(RectangleEdge edge) { TooltipSettings.tooltipEdge = edge; }

protected:
    void Show(SceneObject& ownObject, bool instant) const;
};
