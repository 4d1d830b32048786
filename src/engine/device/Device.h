#pragma once

#include <cstdint>
#include <string>

#include "base/Enum.h"

ENUM(PlatformKind, uint8_t, Desktop, Mobile, Console);
ENUM(NetworkKind, uint8_t, None, Carrier, LocalArea);
ENUM(BatteryStatus, uint8_t, Unknown, Charging, Discharging, NotCharging, Full);

// Facts about the machine that the client runs on. What its screen and graphics can do stands in Screen and Drawing.
namespace Device {

// Settable, so that layouts for phones can be tried anywhere.
PlatformKind Platform();
void SetPlatform(PlatformKind kind);

// "en", "de", "pt-BR".
std::string Language();
void SetLanguage(std::string language);

NetworkKind Network();
std::string OperatingSystem();
std::string Name();
// Stays the same from run to run.
std::string Id();
std::string Model();
int ProcessorCount();
std::string ProcessorName();
int MemoryInMegabytes();
bool IsLittleEndian();

// 0 to 1; below 0 without a battery.
float BatteryLevel();
::BatteryStatus BatteryStatus();

// Seconds without input until the screen goes dark.
inline constexpr int NeverSleep = -1;
inline constexpr int SystemSleep = -2;
int SleepTimeout();
void SetSleepTimeout(int seconds);

}  // namespace Device
