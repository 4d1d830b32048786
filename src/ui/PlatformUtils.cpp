/*
 * Derives layouts, input and frame rate from the kind of device and the shape of the screen, and
 * passes questions about folders, bundles and the store on to the engine. The prototype switch is
 * read anew at each call, so a change to it takes effect at the next question.
 */
#include "ui/PlatformUtils.h"

#include "assets/BundlePlatform.h"
#include "base/Files.h"
#include "engine/device/Browser.h"
#include "engine/device/Device.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"

static constexpr float SquareMinThreshold = 1.2f;
static constexpr float SquareMaxThreshold = 1.667f;
static constexpr auto PackageId = "client.cards";

ClassWide<bool> PlatformUtils::IsSwitchPrototypeTest;

bool PlatformUtils::IsMobilePlatform() {
    return Device::Platform() == PlatformKind::Mobile;
}

bool PlatformUtils::IsConsolePlatform() {
    return Device::Platform() == PlatformKind::Console;
}

bool PlatformUtils::IsGamepadAllowed() {
    return *IsSwitchPrototypeTest || IsConsolePlatform();
}

// The prototype switch is left out here: a desktop that plays like a console may use a gamepad and
// still keeps its cursor.
bool PlatformUtils::IsCursorProhibited() {
    return IsConsolePlatform();
}

// 2048 by 1536 gives 1.333 and is squarish; 1920 by 1080 gives 1.778 and is not. A screen held
// upright gives less than 1 and is not squarish either.
bool PlatformUtils::IsAspectSquarish() {
    float aspect = static_cast<float>(Screen::Width()) / static_cast<float>(Screen::Height());
    return aspect > SquareMinThreshold && aspect < SquareMaxThreshold;
}

bool PlatformUtils::IsMobileLayout() {
    return *IsSwitchPrototypeTest || (IsMobilePlatform() && !IsAspectSquarish());
}

bool PlatformUtils::HasLargeControls() {
    // The layout alone would leave out tablets, and the platform alone would leave out a desktop
    // with the prototype switch.
    return IsMobileLayout() || IsMobilePlatform();
}

int PlatformUtils::UsualFrameRate() {
    return IsMobilePlatform() || IsConsolePlatform() ? 30 : 60;
}

bool PlatformUtils::IsUsingCarrierDataNetwork() {
    return IsMobilePlatform() && Device::Network() != NetworkKind::LocalArea;
}

std::string PlatformUtils::GetPersistentDataPath() {
    return Files::PersistentFolder();
}

std::string PlatformUtils::GetTemporaryCachePath() {
    return Files::CacheFolder();
}

bool PlatformUtils::PlatformDownloadsBundles() {
    return BundlePlatform::DownloadsBundles();
}

bool PlatformUtils::PlatformDownloadsVideos() {
    return *BundlePlatform::DownloadsVideos;
}

void PlatformUtils::OpenMobileStorePage() {
    Browser::OpenStorePage(PackageId);
}

void PlatformUtils::GameIconRequestUserAttention() {
    if (!IsMobilePlatform())
        Window::AskForAttention();
}
