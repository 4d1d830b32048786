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

constexpr bool IsDeviceLikelyToOutOfMemoryCrash() {
    return false;
}

}  // namespace ScalabilityUtils
