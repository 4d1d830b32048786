/*
 * Names the manifest's fields for DESCRIBE and recognises manifest bundles by name, whatever its
 * case.
 */
#include "assets/BundleManifest.h"

#include "base/Text.h"

DESCRIBE(BundleManifest::AssetMapping, AssetPath, BundlePath, FileSize);
DESCRIBE(BundleManifest, _entries);

bool BundleManifest::IsInBundle(std::string_view bundleName) {
    return Text::ToLower(bundleName).find(FileName) != std::string::npos;
}
