#pragma once

#include <cstdint>
#include <string>

#include "base/Enum.h"

ENUM(PlatformKind, uint8_t, Desktop, Mobile, Console);
ENUM(NetworkKind, uint8_t, None, Carrier, LocalArea);
ENUM(BatteryState, uint8_t, Unknown, Charging, Discharging, NotCharging, Full);

// Facts about the machine that the client runs on. What its screen and graphics can do stands in Screen and
// GraphicsDevice.
namespace Device {

// Settable, so that layouts for phones can be tried anywhere.
PlatformKind Platform();
void SetPlatform(PlatformKind kind);

// The system's: "en", "de", "pt-BR".
std::string Language();
void SetLanguage(std::string language);

NetworkKind Network();
void SetNetwork(NetworkKind kind);

// "Debian GNU/Linux" and "12".
std::string OperatingSystem();
std::string OperatingSystemVersion();
// The name that the owner gave the machine.
std::string Name();
// Stays the same from run to run and tells nothing else.
std::string Id();

// 0 to 1; below 0 without a battery.
float BatteryLevel();
BatteryState Battery();

// Seconds without input until the screen goes dark. The desktop heeds only NeverSleep.
inline constexpr int NeverSleep = -1;
inline constexpr int SystemSleep = -2;
int SleepTimeout();
void SetSleepTimeout(int seconds);

}  // namespace Device
