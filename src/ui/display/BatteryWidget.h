/*
 * Declares a component whose routine reads the battery at a fixed pace and turns the level into a
 * colour and a text.
 */
#pragma once

#include <string>

#include "base/Math.h"
#include "engine/SceneObject.h"

// Shows how much charge the battery has left.
class BatteryWidget : public Component {
    DESCRIBED(BatteryWidget, Component)

public:
    // The level goes from 0 to 1.
    Colour GetStatusColor(float level) const;
    static std::string GetChargePercentText(float level);

private:
    void Created() override;
    void Enabled() override { StartRoutine(WatchBattery()); }
    Routine WatchBattery();
    void ShowBattery();

    Ref<SceneObject> _batteryUi;
    Ref<Image> _batteryIcon;
    Ref<Label> _chargePctLbl;
    Ref<SceneObject> _chargingImg;
    Colour SafeColor{0, 1, 0, 1};
    // Holds from 0.2 up to, but not including, 0.5.
    Colour WarnColor = Colour::White;
    Colour DangerColor{1, 0, 0, 1};
    // The wait between two readings, and before the first one.
    float _heartbeatSeconds = 1.5f;
};
