/*
 * Tells which platform's bundles this client uses and what their folder is called. Running() turns
 * the kind of device into a platform, GetPlatformName() turns that into a name, and the name in
 * lower case ends the path of ShippedFolder(). Find() goes the other way, from text to platform.
 */
#include "assets/BundlePlatform.h"

#include "base/Files.h"
#include "base/Lists.h"
#include "base/Text.h"

namespace {

struct NamedPlatform {
    RuntimePlatform Platform;
    const char* Name;
};
// Other has no row here, so GetPlatformForAssetBundles() answers it with an empty string.
constexpr NamedPlatform Names[] = {
    {RuntimePlatform::OSXPlayer, "OSX"},     {RuntimePlatform::WindowsPlayer, "Windows"},
    {RuntimePlatform::IPhonePlayer, "iOS"},  {RuntimePlatform::Android, "Android"},
    {RuntimePlatform::WebGLPlayer, "WebGL"}, {RuntimePlatform::PS4, "PS4"},
    {RuntimePlatform::XboxOne, "XboxOne"},   {RuntimePlatform::Switch, "Switch"},
    {RuntimePlatform::LinuxPlayer, "Linux"},
};

}  // namespace

ClassWide<bool> BundlePlatform::DownloadsVideos;

RuntimePlatform BundlePlatform::Running() {
    return Of(Device::Platform());
}

RuntimePlatform BundlePlatform::Of(PlatformKind kind) {
    switch (kind) {
        case PlatformKind::Mobile:
            return RuntimePlatform::Android;
        case PlatformKind::Console:
            return RuntimePlatform::Switch;
        // Takes each kind that has no case above, so that Of() never answers Other.
        default:
            return RuntimePlatform::LinuxPlayer;
    }
}

std::string BundlePlatform::GetPlatformForAssetBundles(RuntimePlatform platform) {
    const NamedPlatform* known = Lists::Find(Names, platform, &NamedPlatform::Platform);
    return known ? known->Name : "";
}

std::string BundlePlatform::GetPlatformName() {
    return GetPlatformForAssetBundles(Running());
}

std::string BundlePlatform::FolderName() {
    return Text::ToLower(GetPlatformName());
}

RuntimePlatform BundlePlatform::Find(std::string_view name) {
    // Platform names are tried before kinds: "ios" gives IPhonePlayer at once, while "mobile" is
    // in no row, goes on to ParseEnum() and becomes Android through Of().
    for (const auto& [platform, known] : Names) {
        if (Text::EqualIgnoringCase(known, name))
            return platform;
    }
    auto kind = ParseEnum<PlatformKind>(name, true);
    return kind ? Of(*kind) : RuntimePlatform::Other;
}

bool BundlePlatform::DownloadsBundles(RuntimePlatform platform) {
    return platform == RuntimePlatform::Android || platform == RuntimePlatform::IPhonePlayer;
}

std::string BundlePlatform::ShippedFolder() {
    return Files::Join(Files::Join(Files::ContentFolder(), "bundles"), FolderName());
}
