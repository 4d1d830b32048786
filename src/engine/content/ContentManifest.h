#pragma once

#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "engine/Asset.h"
#include "engine/content/ContentHash.h"

// What the main manifest says of one bundle.
struct ManifestBundle {
    DESCRIBED(ManifestBundle)

    // 32 hexadecimal digits.
    std::string Hash;
    // The bundles that hold what its assets need.
    std::vector<std::string> Dependencies;
    // One of several forms of the same content: "cards.hd" beside "cards.sd".
    bool IsVariant = false;
};

// Lists all bundles that can be downloaded.
class ContentManifest final : public LoadedAsset {
    DESCRIBED(ContentManifest, LoadedAsset)

public:
    OrderedMap<std::string, ManifestBundle> Bundles;

    std::vector<std::string> AllBundles() const;
    // With all that its dependencies depend on, but without the bundle itself.
    std::vector<std::string> AllDependencies(const std::string& bundle) const;
    // None for an unknown bundle.
    ContentHash HashOf(const std::string& bundle) const;
};
