/*
 * Makes the two tooltips once at registration and from then on shows, hides and watches them. Both
 * show calls run through one path that also notes the time and delay of the request, and the frame
 * check reads these to decide whether a press may take the tooltips away. Hiding ends the watch,
 * so later frames return at once.
 */
#include "ui/controls/TooltipManager.h"

#include "engine/GameTime.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/input/Touches.h"
#include "ui/controls/PressedInput.h"

DESCRIBE(TooltipManager, TooltipContainer);

void TooltipManager::OnRegistration() {
    _tooltip = Make("UITooltip");
    _arenaRankTooltip = Make("widget_currentArena_tip");
    HideTooltip();
}

// Gives null when the template does not load or its copy has no Tooltip, hence the null checks
// wherever the two are used.
Ref<Tooltip> TooltipManager::Make(const char* templateName) const {
    auto panel = AssetCache::Load<ObjectTemplate>(templateName);
    Ref<SceneObject> parent = TooltipContainer ? TooltipContainer : Ref<SceneObject>(&Object());
    return panel ? SceneObject::Copy(panel, parent.Get())->GetComponent<Tooltip>() : nullptr;
}

void TooltipManager::ShowTooltip(const TooltipShowSettings& showSettings, const Ref<SceneObject>& triggeredObject,
                                 bool instant) {
    Show(_tooltip, showSettings, triggeredObject, instant);
}

void TooltipManager::ShowArenaRankTooltip(const TooltipShowSettings& showSettings,
                                          const Ref<SceneObject>& triggeredObject, bool instant) {
    Show(_arenaRankTooltip, showSettings, triggeredObject, instant);
}

void TooltipManager::Show(const Ref<Tooltip>& tooltip, const TooltipShowSettings& showSettings,
                          const Ref<SceneObject>& triggeredObject, bool instant) {
    if (!tooltip)
        return;
    // Windows may have come to the front since the last time.
    tooltip->Object().Parent()->SetAsLastSibling();
    tooltip->Show(showSettings, triggeredObject, instant);
    OnTooltipShown(showSettings.delaySeconds);
}

void TooltipManager::OnTooltipShown(float delaySeconds) {
    _hideTooltipOnInputDetect = true;
    _isPointerUpSinceTooltipShown = false;
    _lastTooltipShowTime = GameTime::ExactNow();
    _lastTooltipShowDelayTime = delaySeconds;
}

void TooltipManager::HideTooltip() {
    for (const Ref<Tooltip>& tooltip : {_tooltip, _arenaRankTooltip}) {
        if (tooltip)
            tooltip->Hide();
    }
    _hideTooltipOnInputDetect = _isPointerUpSinceTooltipShown = false;
}

void TooltipManager::HideTooltipOf(const SceneObject& triggeredObject) {
    for (const Ref<Tooltip>& tooltip : {_tooltip, _arenaRankTooltip}) {
        if (tooltip)
            tooltip->HideIfOf(triggeredObject);
    }
}

void TooltipManager::EachFrame() {
    if (!_hideTooltipOnInputDetect)
        return;
    // A quick tap is over in the frame in which it began.
    const bool isPressed = Touches::Count() > 0 || IsMouseOrTouchHeld();
    // Hiding needs a frame without a press first, then a press once the delay has passed. With a
    // delay of 0.5 asked for at 10.0, a press at 10.3 changes nothing, while one that is held at
    // 10.6 hides both.
    if (!isPressed)
        _isPointerUpSinceTooltipShown = true;
    else if (_isPointerUpSinceTooltipShown && GameTime::ExactNow() - _lastTooltipShowTime > _lastTooltipShowDelayTime)
        HideTooltip();
}
