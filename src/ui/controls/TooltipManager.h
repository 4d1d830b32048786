#pragma once

#include "engine/Singleton.h"
#include "ui/controls/Tooltip.h"

// Owns the two tooltips and takes them away at the next press.
class TooltipManager : public Singleton<TooltipManager> {
    DESCRIBED(TooltipManager, Component)

public:
    // Tooltips appear only while the object that asked for them is there.
    void ShowTooltip(const TooltipShowSettings& showSettings, const Ref<SceneObject>& triggeredObject,
                     bool instant = false);
    void ShowArenaRankTooltip(const TooltipShowSettings& showSettings, const Ref<SceneObject>& triggeredObject,
                              bool instant);
    void HideTooltip();
    // None while nothing is explained.
    Ref<Tooltip> VisibleTooltip() const { return _tooltip && _tooltip->IsVisible() ? _tooltip : nullptr; }
    // Leaves a tooltip for which another object has asked since.
    void HideTooltipOf(const SceneObject& triggeredObject);
    // To be called when a tooltip was shown by other means: the next press hides it, too.
    void OnTooltipShown(float delaySeconds);

private:
    void OnRegistration() override;
    void EachFrame() override;
    Ref<Tooltip> Make(const char* templateName) const;
    void Show(const Ref<Tooltip>& tooltip, const TooltipShowSettings& showSettings,
              const Ref<SceneObject>& triggeredObject, bool instant);

    Ref<SceneObject> TooltipContainer;
    Ref<Tooltip> _tooltip;
    Ref<Tooltip> _arenaRankTooltip;

    bool _hideTooltipOnInputDetect = false;
    // What was pressed when the tooltip was asked for does not count.
    bool _isPointerUpSinceTooltipShown = false;
    float _lastTooltipShowDelayTime = 0;
    double _lastTooltipShowTime = 0;
};
