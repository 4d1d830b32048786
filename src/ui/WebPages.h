#pragma once

#include <string>

#include "engine/Asset.h"

// Addresses of the publisher, from `content/records/WebPages.yaml`. What has none is not offered to players; without a
// site there are no social pages either.
class WebPages : public LoadedAsset {
    DESCRIBED(WebPages, LoadedAsset)

public:
    std::string Site;
    std::string Forum;
    // The site that has the page LANGUAGE/news, without a slash at its end.
    std::string News;
    // The site that has the short text about privacy, without a slash at its end.
    std::string ShortPrivacy;
    std::string Facebook;
    std::string Twitter;
    std::string Instagram;

    // Stays the same while the client runs.
    static const WebPages& Get();
};
