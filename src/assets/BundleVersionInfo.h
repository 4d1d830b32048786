#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/Enum.h"
#include "base/Fields.h"
#include "engine/content/ContentHash.h"

// The list of all bundles in "versions.json". The server's copy tells what there is, the local one what this client
// has downloaded.
class BundleVersionInfo final : public Record {
    DESCRIBED(BundleVersionInfo, Record)

public:
    NESTED_ENUM(BundleStorageMode, int32_t, DownloadableBundle, StreamingAssetsBundle);

    // Compared by identity, except where told otherwise.
    struct BundleVersionEntry final : Record {
        DESCRIBED(BundleVersionEntry, Record)

        std::string BundleName;
        // 32 hexadecimal digits.
        std::string BundleHash;
        // CRC-32 of the file; 0 when it is not to be checked.
        uint32_t CRC = 0;
        // EveryLanguage, or the LocalizedLanguage that needs it.
        int32_t LocCode = EveryLanguage;
        int64_t FileSize = 0;
        BundleStorageMode StorageMode = BundleStorageMode::DownloadableBundle;
        // Not in the file.
        int32_t NumDependencies = 0;

        ContentHash Hash() const { return ContentHash::Parse(BundleHash).value_or(ContentHash()); }
        bool IsSameVersion(const BundleVersionEntry& other) const {
            return BundleName == other.BundleName && BundleHash == other.BundleHash;
        }
    };
    using Entries = std::vector<Ptr<BundleVersionEntry>>;

    static constexpr int32_t EveryLanguage = -1;

    Entries _entries;

    // Readers see the old or the new list, also after a crash.
    bool Save(const std::string& path) const;
    // Throws Json::Error and keeps the old list when the text is no such list.
    void LoadFromMemory(std::string_view fileContents);
    // False on the first run, or when the file is damaged; the list is empty then.
    bool Load(const std::string& path);
    // Bundles that need the fewest others come first.
    void Sort();
    // None when it is not listed.
    Ptr<BundleVersionEntry> Find(std::string_view bundleName) const;

    // This is the local list. Adds what is new or changed on the server, and removes downloads of no use to this
    // client.
    void GetOutdatedBundleListAndPruneCache(const BundleVersionInfo& newVersions, Entries& outdatedVersions,
                                            int32_t currentLocCode) const;
    // Adds what the local list claims to have but the disk lacks.
    static void ReconcileBundlesOnDisk(const Entries& newVersions, Entries& outdatedVersions, int32_t currentLocCode);
    // In seconds; below 1 for the usual time.
    static int32_t GetDownloadTimeoutLength(const BundleVersionEntry& bundle);
};
