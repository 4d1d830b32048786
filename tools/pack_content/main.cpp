// pack_content [--platform NAME] [CONTENT [FOLDER]]: puts the client's content into bundles, which then lie in
// FOLDER/NAME. They ship with the client from content/bundles, or a server hands them out.
//     --platform  desktop, unless named: mobile, console; or one of linux, osx, windows, ios, android, webgl, ps4,
//                 xboxone, switch
#include <algorithm>
#include <iostream>

#include "assets/packing/ContentPacker.h"
#include "base/Files.h"
#include "base/Text.h"

namespace {

int Fail(const std::string& text) {
    std::cerr << text << '\n';
    return 1;
}

int Pack(const std::string& content, RuntimePlatform platform, const std::string& target) {
    std::string folder = Files::Join(target, Text::ToLower(BundlePlatform::GetPlatformForAssetBundles(platform)));
    ContentPacker packer(content, platform);
    packer.WriteTo(folder);
    for (const std::string& error : packer.Errors)
        std::cerr << error << '\n';
    if (!packer.Errors.empty())
        return Fail(std::to_string(packer.Errors.size()) + " mistakes");
    for (const std::string& remark : packer.Remarks)
        std::cout << remark << '\n';
    std::cout << folder << ": " << packer.AssetCount() << " assets in " << packer.BundleCount() << " bundles, "
              << packer.TotalBytes() << " bytes\n";
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    std::vector<std::string> words(arguments + 1, arguments + count);
    RuntimePlatform platform = RuntimePlatform::LinuxPlayer;
    if (auto option = std::ranges::find(words, "--platform"); option != words.end() && option + 1 != words.end()) {
        platform = BundlePlatform::Find(option[1]);
        words.erase(option, option + 2);
    }
    if (platform == RuntimePlatform::Other || words.size() > 2 || (!words.empty() && words[0].starts_with('-')))
        return Fail("pack_content [--platform NAME] [CONTENT [FOLDER]]");
    std::string content = !words.empty() ? words[0] : Files::ContentFolder();
    return Pack(content, platform, words.size() > 1 ? words[1] : Files::Join(content, "bundles"));
}
