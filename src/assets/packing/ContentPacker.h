#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "assets/BundleManifest.h"
#include "assets/BundlePlatform.h"
#include "assets/BundleVersionInfo.h"
#include "engine/content/ContentManifest.h"
#include "engine/content/ContentSource.h"

class BundleWriter;

// Puts a content folder into bundles for one platform, with all lists that the client needs to find its way there.
//
// Each folder becomes a bundle: "Common000/Cards/Art" is "common000/cards/art.bundle". What lies in a folder of its
// kind is named by its path below that: "templates/Common000/Coin.yaml" is the asset "common000/coin.prefab".
class ContentPacker {
public:
    // A file that is packed again under another path, unless that has a file of its own.
    struct Share {
        std::string Source;
        // Below the folder of its kind.
        std::string Path;
    };
    ContentPacker(std::string contentFolder, RuntimePlatform platform, const std::vector<Share>& shares = {});

    // Everything below `folder` is replaced. Where there are mistakes, nothing is.
    void WriteTo(const std::string& folder);

    // Mistakes in the content, and what could not be written.
    std::vector<std::string> Errors;
    // What looks like a mistake, but harms nobody.
    std::vector<std::string> Remarks;
    size_t AssetCount() const { return _assets.size(); }
    size_t BundleCount() const { return _manifest->Bundles.size(); }
    int64_t TotalBytes() const;

private:
    struct File {
        // Below the content folder.
        std::string Source;
        std::string Kind;
        // Below the folder of its kind.
        std::string Path;
        std::string Bundle;
    };

    void FindFiles(const std::vector<Share>& shares);
    void AddFile(const std::string& source);
    void AddFile(File file);
    void AddShare(File file);
    void LetEnglishSpeakForOthers();
    void AddAsset(const File& file);
    void Pack(const std::string& bundle, const std::vector<File>& files);
    void PackFile(BundleWriter& writer, const File& file);
    std::vector<std::string> FindDependencies(const std::string& bundle, const std::vector<File>& files);
    void PackManifests();
    void AddBundle(const std::string& name, std::string bytes, std::vector<std::string> dependencies);
    void AddVersions();
    void CheckPreloadTable();
    std::string Read(const std::string& source);

    const std::string _contentFolder;
    const RuntimePlatform _platform;
    const std::shared_ptr<const ContentSource> _source;

    std::map<std::string, std::vector<File>> _filesByBundle;
    // From kind and path, without extension and in lower case, to the bundle.
    std::map<std::string, std::string> _assets;
    std::map<std::string, Ptr<BundleManifest>> _fileManifests;
    Asset<ContentManifest> _manifest = Make<ContentManifest>();
    Ptr<BundleVersionInfo> _versions = Make<BundleVersionInfo>();
    // What is written in the end, by path.
    std::map<std::string, std::string> _output;
};
