#pragma once

#include <string>

#include "base/ClassWide.h"

// What kind of device this is, and which layouts and input follow from that.
namespace PlatformUtils {

// Lets any device look and play like a console.
extern ClassWide<bool> IsSwitchPrototypeTest;

bool IsMobilePlatform();
bool IsConsolePlatform();
bool IsGamepadAllowed();
bool IsCursorProhibited();
// Whether the screen is only a little wider than high, like that of a tablet.
bool IsAspectSquarish();
// Phones have layouts of their own; tablets share those of the desktop.
bool IsMobileLayout();
// True on phones and on tablets, although the windows of tablets are those of a desktop.
bool HasLargeControls();
// In pictures a second.
int UsualFrameRate();
// Also true on a mobile device without any connection.
bool IsUsingCarrierDataNetwork();

std::string GetPersistentDataPath();
std::string GetTemporaryCachePath();

constexpr bool PlatformAllowsBundleManifest() {
    return true;
}
// Where this is false, the content ships with the client.
bool PlatformDownloadsBundles();
bool PlatformDownloadsVideos();

void OpenMobileStorePage();

// On desktops, calls a player who looks at another window back to the game's.
void GameIconRequestUserAttention();
// The player decides when the window comes back.
inline void GameWindowRestore() {}

}  // namespace PlatformUtils
