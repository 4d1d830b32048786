/*
 * Polls the battery in an endless routine and shows its level as a colour and a percentage. The
 * display starts hidden, and the routine waits before it reads, so nothing appears until one
 * heartbeat has passed.
 */
#include "ui/display/BatteryWidget.h"

#include "base/Format.h"
#include "engine/device/Device.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/PlatformUtils.h"

DESCRIBE(BatteryWidget, _batteryUi, _batteryIcon, _chargePctLbl, _chargingImg, SafeColor, WarnColor, DangerColor,
         _heartbeatSeconds);

void BatteryWidget::Created() {
    _batteryUi->SetActive(false);
}

Routine BatteryWidget::WatchBattery() {
    while (true) {
        co_await WaitSeconds(_heartbeatSeconds);
        ShowBattery();
    }
}

void BatteryWidget::ShowBattery() {
    float level = Device::BatteryLevel();
    BatteryState state = Device::Battery();
    // NotCharging counts as plugged in too, while the charging image is for Charging alone.
    bool isPluggedIn =
        state == BatteryState::Charging || state == BatteryState::Full || state == BatteryState::NotCharging;
    // Notebooks show it only while they are not plugged in; phones always do.
    bool isShown = level > 0 && (PlatformUtils::IsMobilePlatform() || !isPluggedIn);
    // A level of 0 or below hides the display on phones as well.
    _batteryUi->SetActive(isShown);
    if (!isShown)
        return;
    _chargingImg->SetActive(state == BatteryState::Charging);
    _batteryIcon->SetColour(GetStatusColor(level));
    _chargePctLbl->SetText(GetChargePercentText(level));
}

Colour BatteryWidget::GetStatusColor(float level) const {
    // Each limit belongs to the band above it: 0.2 already warns and 0.5 is already safe.
    if (level < 0.2f)
        return DangerColor;
    return level < 0.5f ? WarnColor : SafeColor;
}

std::string BatteryWidget::GetChargePercentText(float level) {
    // A level of 0.256 gives "26%".
    return Format("{0}%", RoundToInt(level * 100));
}
