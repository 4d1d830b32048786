#pragma once

#include "config/match/Lanes.h"
#include "engine/Component.h"
#include "engine/ui/UiEvents.h"

class LocalizeScrivenTelvo;

// The rules of a lane.
class LaneTooltip : public Component {
    DESCRIBED(LaneTooltip, Component)

public:
    bool HasData() const { return static_cast<bool>(_laneDisplayData); }
    void SetData(Ptr<LaneDisplayData> displayData);
    // The tooltip appears after a moment.
    void Show(SceneObject& sign);
    void Hide();

private:
    void Created() override { _placeAtSign = Transform().LocalPosition(); }
    // Above the sign, or below it.
    void PlaceAt(SceneObject& sign, bool isBelow);
    bool CoversLesson() const;
    Routine LoadImage();

    Ref<CanvasGroup> _canvasGroup;
    Ref<LocalizeScrivenTelvo> _title;
    Ref<LocalizeScrivenTelvo> _description;
    Ref<Image> _icon;
    float _delayDuration = 0.75f;
    float _fadeDuration = 0.3f;

    Vector3 _placeAtSign;
    Ptr<LaneDisplayData> _laneDisplayData;
    // Empty once it is loaded.
    std::string _imageToLoad;
};

// Lies over the sign of a lane.
class LaneTooltipTrigger : public Component, public PointerEnterHandler, public PointerExitHandler {
    DESCRIBED(LaneTooltipTrigger, Component)

public:
    Ref<LaneTooltip> laneTooltip;

    void OnPointerEnter(PointerEvent&) override { laneTooltip->Show(Object()); }
    void OnPointerExit(PointerEvent&) override { laneTooltip->Hide(); }

private:
    void Disabled() override {
        if (laneTooltip)
            laneTooltip->Hide();
    }
};
