/*
 * Adds up download sizes in bytes and turns them into megabytes. AssetCatalog sets the four totals
 * while it looks for what is missing. The functions here only read them, and the download passes
 * leave them as they are.
 */
#include "assets/BundleDownloadStats.h"

ClassWide<int64_t> BundleDownloadStats::TotalOutdatedBundleSize;
ClassWide<int64_t> BundleDownloadStats::TotalOutdatedVideoSize;
ClassWide<int64_t> BundleDownloadStats::MinimumOutdatedBundleSize;
ClassWide<int64_t> BundleDownloadStats::MinimumOutdatedVideoSize;

float BundleDownloadStats::GetTotalDownloadSizeInMB() {
    return ToMegabytes(*TotalOutdatedBundleSize + *TotalOutdatedVideoSize);
}

float BundleDownloadStats::GetMinimumDownloadSizeInMB() {
    return ToMegabytes(*MinimumOutdatedBundleSize + *MinimumOutdatedVideoSize);
}

float BundleDownloadStats::ToMegabytes(int64_t bytes) {
    // A megabyte is 1,048,576 bytes here, so 5,242,880 bytes give 5.
    return static_cast<float>(bytes) / (1 << 20);
}

int64_t BundleDownloadStats::CalculateBundleSize(const BundleVersionInfo::Entries& bundleList) {
    int64_t bytes = 0;
    for (const auto& bundle : bundleList)
        bytes += bundle->FileSize;
    return bytes;
}

int64_t BundleDownloadStats::CalculateVideoSize(const std::vector<std::string>& videoNames,
                                                const std::vector<Asset<BundleManifest>>& videoManifests) {
    int64_t bytes = 0;
    // No manifest may be null; FindMissingVideos keeps only those that loaded. A name in no
    // manifest adds nothing, and one listed in two manifests counts twice.
    for (const auto& manifest : videoManifests) {
        for (const std::string& name : videoNames) {
            for (const BundleManifest::AssetMapping& video : manifest->_entries)
                bytes += video.AssetPath == name ? video.FileSize : 0;
        }
    }
    return bytes;
}
