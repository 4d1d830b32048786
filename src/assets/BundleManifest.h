#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Asset.h"

// Tells which asset lies in which bundle. The manifests of all content folders together make the catalog.
class BundleManifest final : public LoadedAsset {
    DESCRIBED(BundleManifest, LoadedAsset)

public:
    // The name of the asset, and part of the name of each bundle that holds one.
    static constexpr const char* FileName = "filemanifest";
    static bool IsInBundle(std::string_view bundleName);

    struct AssetMapping {
        DESCRIBED(AssetMapping)

        // In lower case, with extension.
        std::string AssetPath;
        // Empty for a loose file, which is downloaded by itself.
        std::string BundlePath;
        // Of the loose file.
        int64_t FileSize = 0;
    };

    std::vector<AssetMapping> _entries;
};
