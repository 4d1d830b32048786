#pragma once

#include "engine/draw/GraphicsDevice.h"
#include "ui/settings/SettingsData.h"

// What this device can draw well.
namespace ScalabilityUtils {

SettingsData::VideoQuality GetRecommendedVideoQualitySettings();
// By the year in which such phones were new.
SettingsData::VideoQuality GetAndroidVideoQuality(int yearClass);
// By the graphics card.
SettingsData::VideoQuality GetPCClassVideoQuality(const GraphicsDevice& device = GraphicsDevice::Current());

// Devices whose makers build only a few kinds.
constexpr SettingsData::VideoQuality GetIOSVideoQuality() {
    return SettingsData::VideoQuality::High;
}
constexpr SettingsData::VideoQuality GetSwitchVideoQuality() {
    return SettingsData::VideoQuality::Medium;
}
constexpr SettingsData::VideoQuality GetPS4VideoQuality() {
    return SettingsData::VideoQuality::High;
}
constexpr SettingsData::VideoQuality GetXBoxOneVideoQuality() {
    return SettingsData::VideoQuality::High;
}

constexpr bool IsDeviceLikelyToOutOfMemoryCrash() {
    return false;
}
// A laptop with Android, where this client doesn't run.
constexpr bool IsChromebook() {
    return false;
}

}  // namespace ScalabilityUtils
