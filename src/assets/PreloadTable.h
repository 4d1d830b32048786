#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "assets/BundleVersionInfo.h"

// Names what a new player meets first, so that this is downloaded before everything else. It ships with the client and
// is written for American English.
class PreloadTable final : public Record {
    DESCRIBED(PreloadTable, Record)

public:
    // The text that the client ships.
    static constexpr const char* ResourcePath = "PreloadTable";

    struct PreloadEntry {
        DESCRIBED(PreloadEntry)

        // The path of an asset as manifests have it: in lower case, with extension.
        std::string assetName;
    };
    std::vector<PreloadEntry> _entries;

    // Throws Json::Error and keeps the old entries when the text is no such table.
    void LoadFromMemory(std::string_view fileContents);
    // "/en_us/" and "[en_us]" in paths become those of another language, such as "de_DE".
    void FixupLanguageReferences(std::string_view newLanguageCode);

    // Both answer what comes first, and what may wait. `assetFileMap` leads from the key of a path to that of its
    // bundle.
    template <class List>
    using FirstAndRest = std::pair<List, List>;
    FirstAndRest<BundleVersionInfo::Entries> SplitBundleList(
        const BundleVersionInfo::Entries& inputList, const std::unordered_map<int32_t, int32_t>& assetFileMap) const;
    FirstAndRest<std::vector<std::string>> SplitVideoList(const std::vector<std::string>& inputList) const;
};
