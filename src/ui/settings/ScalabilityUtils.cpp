/*
 * Picks a video quality to suit the machine. A switch on the platform leads desktops to a
 * judgement by graphics vendor, device id and memory, phones to one by year class, and consoles to
 * a fixed level. Each path ends in a level from VeryLow to High and not in Auto, so a caller can
 * use the answer as an index into the four quality names.
 */
#include "ui/settings/ScalabilityUtils.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "engine/device/Device.h"

namespace {

using enum SettingsData::VideoQuality;

constexpr int LowIntelDevices[] = {0x1606, 0x1612, 0x1616, 0x161E, 0x1622, 0x1626,
                                   0x162A, 0x162B, 0x22B0, 0x22B1, 0x22B2, 0x22B3};
constexpr int MediumIntelDevices[] = {0x1902, 0x1906, 0x1912, 0x1916, 0x191B, 0x191D, 0x191E, 0x1926, 0x1927, 0x192D,
                                      0x193A, 0x193B, 0x193D, 0x3184, 0x3185, 0x3E91, 0x3E92, 0x5902, 0x5906, 0x5912,
                                      0x5916, 0x5917, 0x591B, 0x591D, 0x591E, 0x5926, 0x5927, 0x5A84, 0x5A85};

// Phones that draw on their processor are as slow as those of 2014.
int YearClass() {
    return GraphicsDevice::Current().IsSoftware ? 2014 : 2016;
}

}  // namespace

SettingsData::VideoQuality ScalabilityUtils::GetRecommendedVideoQualitySettings() {
    switch (Device::Platform()) {
        case PlatformKind::Desktop:
            return GetPCClassVideoQuality();
        case PlatformKind::Mobile:
            return GetAndroidVideoQuality(YearClass());
        case PlatformKind::Console:
            return GetSwitchVideoQuality();
    }
    return Low;
}

SettingsData::VideoQuality ScalabilityUtils::GetAndroidVideoQuality(int yearClass) {
    constexpr int LastOfVeryLow = 2013;
    Log::Info(Format("Android Device Year Class: {0}", yearClass));
    // The distance from 2013 is the level, so VideoQuality must count VeryLow, Low, Medium, High
    // from 0. 2014 gives 1, which is Low; 2016 and later give 3, High; 2013 and earlier give
    // VeryLow.
    auto quality = static_cast<SettingsData::VideoQuality>(std::clamp(yearClass, LastOfVeryLow, 2016) - LastOfVeryLow);
    Log::Info(Format("Setting video quality to {0}", quality));
    return quality;
}

SettingsData::VideoQuality ScalabilityUtils::GetPCClassVideoQuality(const GraphicsDevice& device) {
    if (device.VendorId == GraphicsDevice::Intel) {
        if (Lists::Contains(MediumIntelDevices, device.DeviceId))
            return Medium;
        // An Intel device in neither list ends as VeryLow, and its memory is not looked at.
        return Lists::Contains(LowIntelDevices, device.DeviceId) ? Low : VeryLow;
    }
    // For other vendors 511 gives VeryLow, exactly 512 Low, 513 to 1023 Medium and 1024 High.
    if (device.MemoryInMegabytes < 512)
        return VeryLow;
    if (device.MemoryInMegabytes == 512)
        return Low;
    return device.MemoryInMegabytes < 1024 ? Medium : High;
}
