#include "assets/BundleManifest.h"

#include "base/Text.h"

DESCRIBE(BundleManifest::AssetMapping) {
    FIELD(AssetPath);
    FIELD(BundlePath);
    FIELD(FileSize);
}

DESCRIBE(BundleManifest) {
    FIELD(_entries);
}

bool BundleManifest::IsInBundle(std::string_view bundleName) {
    return Text::ToLower(bundleName).find(FileName) != std::string::npos;
}
