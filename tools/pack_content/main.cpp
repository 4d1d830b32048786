// pack_content [--platform NAME] [CONTENT [FOLDER]]: puts the client's content into bundles, which then lie in
// FOLDER/NAME. They ship with the client from content/bundles, or a server hands them out. Beside them lie the client's
// own scenes in the form that loads fastest.
//     --platform  desktop, unless named: mobile, console; or one of linux, osx, windows, ios, android, webgl, ps4,
//                 xboxone, switch
#include <algorithm>
#include <iostream>

#include "assets/packing/CardShares.h"
#include "base/Files.h"
#include "base/Text.h"
#include "config/GameConfiguration.h"
#include "engine/content/BundleFile.h"
#include "engine/content/ObjectAssembler.h"

namespace {

int Fail(const std::string& text) {
    std::cerr << text << '\n';
    return 1;
}

// A scene uses most windows of the game, and putting it together from their files takes longer than all else of a
// start.
std::vector<std::string> PackScenes(const std::string& content, const std::string& target) {
    BundleWriter writer;
    for (const std::string& file : Files::List(Files::Join(content, ObjectAssembler::SceneFolder)))
        writer.AddFile(content, file.substr(content.size() + 1));
    std::string packed = writer.Finish(), place = Files::Join(target, Files::NameOf(ContentSource::PackedFiles));
    if (writer.Errors.empty() && Files::Read(place) != packed && !Files::Write(place, packed))
        writer.Errors.push_back(place + ": cannot be written");
    return writer.Errors;
}

int Pack(const std::string& content, RuntimePlatform platform, const std::string& target) {
    std::string folder = Files::Join(target, Text::ToLower(BundlePlatform::GetPlatformForAssetBundles(platform)));
    Files::SetContentFolder(content);
    GameConfiguration game;
    game.LoadSourceGameConfiguration();
    ContentPacker packer(content, platform, FindCardShares(game));
    packer.WriteTo(folder);
    std::ranges::move(PackScenes(content, target), std::back_inserter(packer.Errors));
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
