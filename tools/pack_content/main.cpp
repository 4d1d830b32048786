// pack_content [--platform NAME] [CONTENT [FOLDER]]: puts the client's content into bundles, which then lie in
// FOLDER/NAME. They ship with the client from content/bundles, or a server hands them out. Beside them lie the client's
// own scenes and windows in the form that loads fastest.
//     --platform  desktop, unless named: mobile, console; or one of linux, osx, windows, ios, android, webgl, ps4,
//                 xboxone, switch
#include <algorithm>
#include <iostream>
#include <map>
#include <set>

#include "assets/packing/CardShares.h"
#include "base/Files.h"
#include "base/Json.h"
#include "base/Text.h"
#include "config/GameConfiguration.h"
#include "engine/content/BundleFile.h"
#include "ui/localisation/TextTable.h"

namespace {

int Fail(const std::string& text) {
    std::cerr << text << '\n';
    return 1;
}

// What the client reads from its own files. Putting a window together from all that it uses takes longer than all else
// of opening it, and a scene holds most windows of the game.
std::vector<std::string> PackClientsFiles(const std::string& content, const std::string& target) {
    constexpr const char* Folders[] = {"scenes", "templates/UI", "animators", "timelines", "materials/UI"};
    BundleWriter writer;
    std::set<std::string> windows;
    for (const char* folder : Folders) {
        for (const std::string& file : Files::List(Files::Join(content, folder))) {
            const std::string path = file.substr(content.size() + 1);
            // Windows are found by their bare names.
            const std::string window = path.starts_with("templates/") ? Files::NameOf(path) : std::string();
            if (!window.empty() && !windows.insert(window).second)
                writer.Errors.push_back(path + ": another window has the same name");
            writer.AddFile(content, path, window);
        }
    }
    std::string packed = writer.Finish(), packedFile = Files::Join(target, Files::NameOf(ContentSource::PackedFiles));
    if (writer.Errors.empty() && Files::Read(packedFile) != packed && !Files::Write(packedFile, packed))
        writer.Errors.push_back(packedFile + ": cannot be written");
    return writer.Errors;
}

// For each table that lacks texts: all of them in English, as they would stand there. Players would read the keys.
std::vector<std::string> FindMissingTexts(const std::string& content) {
    using Texts = std::map<std::string, std::string>;
    std::vector<std::string> findings;
    for (auto pathOf : {&TextTables::LoginTablePath, &TextTables::MainTablePath}) {
        auto read = [&](LocalizedLanguage language) {
            auto text = Files::Read(Files::Join(content, pathOf(language) + ".json"));
            return text ? Json::Read<Texts>(*text) : Texts();
        };
        const Texts english = read(LocalizedLanguage::en_US);
        for (const EnumInfo::Member& member : DescribeEnum(LocalizedLanguage()).Members()) {
            const auto language = static_cast<LocalizedLanguage>(member.Value);
            std::string missing;
            const Texts texts = read(language);
            for (const auto& [key, text] : english) {
                if (!texts.contains(key))
                    missing += "\n  " + Json::Quote(key) + ": " + Json::Quote(text) + ",";
            }
            if (!missing.empty())
                findings.push_back(pathOf(language) + ".json lacks" + missing);
        }
    }
    return findings;
}

int Pack(const std::string& content, RuntimePlatform platform, const std::string& target) {
    std::string folder = Files::Join(target, Text::ToLower(BundlePlatform::GetPlatformForAssetBundles(platform)));
    Files::SetContentFolder(content);
    GameConfiguration game;
    game.LoadSourceGameConfiguration();
    ContentPacker packer(content, platform, FindCardShares(game));
    packer.WriteTo(folder);
    std::ranges::move(PackClientsFiles(content, target), std::back_inserter(packer.Errors));
    std::ranges::move(FindMissingTexts(content), std::back_inserter(packer.Errors));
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
