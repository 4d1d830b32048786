#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/ClassWide.h"
#include "base/Enum.h"
#include "engine/device/Device.h"

ENUM(RuntimePlatform, uint8_t, OSXPlayer, WindowsPlayer, IPhonePlayer, Android, WebGLPlayer, PS4, XboxOne, Switch,
     LinuxPlayer, Other);

// Each kind of device has bundles of its own, in a folder that is named after it.
namespace BundlePlatform {

RuntimePlatform Running();
// The one whose bundles this client takes for a kind of device.
RuntimePlatform Of(PlatformKind kind);
// Empty for a platform without bundles.
std::string GetPlatformForAssetBundles(RuntimePlatform platform);
std::string GetPlatformName();
// In lower case: the name of the folder, and of the bundle in it that lists all others.
std::string FolderName();

// By its own name or that of its kind, without regard to case; Other for an unknown name.
RuntimePlatform Find(std::string_view name);

// Whether the client fetches its bundles. Elsewhere they ship with it.
bool DownloadsBundles(RuntimePlatform platform = Running());
// Whether it also fetches films. Elsewhere they ship with it.
extern ClassWide<bool> DownloadsVideos;
// Where the bundles lie that ship with the client.
std::string ShippedFolder();

}  // namespace BundlePlatform
