#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "assets/BundleManifest.h"
#include "assets/BundleVersionInfo.h"
#include "base/ClassWide.h"

// How many bytes are still to be downloaded.
struct BundleDownloadStats {
    static ClassWide<int64_t> TotalOutdatedBundleSize;
    static ClassWide<int64_t> TotalOutdatedVideoSize;
    // The part of it that is needed before play.
    static ClassWide<int64_t> MinimumOutdatedBundleSize;
    static ClassWide<int64_t> MinimumOutdatedVideoSize;

    static float GetTotalDownloadSizeInMB();
    static float GetMinimumDownloadSizeInMB();
    static float ToMegabytes(int64_t bytes);

    static int64_t CalculateBundleSize(const BundleVersionInfo::Entries& bundleList);
    static int64_t CalculateVideoSize(const std::vector<std::string>& videoNames,
                                      const std::vector<Asset<BundleManifest>>& videoManifests);
};
