/*
 * Reads, writes and compares lists of bundle versions, and clears the cache of downloads that the
 * lists no longer call for. GetOutdatedBundleListAndPruneCache() narrows both lists to what this
 * client needs, pairs them by bundle name and collects what has to be fetched.
 * ReconcileBundlesOnDisk() adds to such a collection what the cache turns out to lack. Lists are
 * searched by full bundle name, the cache by the name that BundleCache::NameOf() makes of it.
 */
#include "assets/BundleVersionInfo.h"

#include <algorithm>

#include "assets/BundleManifest.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/Json.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "base/OrderedMap.h"
#include "base/StableSort.h"
#include "engine/content/BundleCache.h"

namespace {

using Info = BundleVersionInfo;
using Entry = Info::BundleVersionEntry;

// The slowest line that is still good enough.
constexpr int64_t MinimumDownloadBytesPerSecond = 64000;

// For a locCode of 3, downloadable entries with LocCode -1 or 3 pass, and one with 5 does not.
bool IsRelevant(const Entry& entry, int32_t locCode) {
    return entry.StorageMode == Info::BundleStorageMode::DownloadableBundle &&
           (entry.LocCode == Info::EveryLanguage || entry.LocCode == locCode);
}

// Copies the pointers, not the entries, so that the results can still be found by identity in the
// list they came from.
Info::Entries RelevantOf(const Info::Entries& entries, int32_t locCode) {
    Info::Entries relevant;
    std::ranges::copy_if(entries, std::back_inserter(relevant),
                         [&](const Ptr<Entry>& entry) { return IsRelevant(*entry, locCode); });
    return relevant;
}

Ptr<Entry> FindByName(const Info::Entries& entries, std::string_view name) {
    return Lists::FindIf(entries, [&](const Ptr<Entry>& entry) { return entry->BundleName == name; });
}

// Bundles in different folders may share a name in the cache.
void RemoveOtherVersions(const std::string& cacheName, const Info::Entries& current) {
    if (BundleManifest::IsInBundle(cacheName))
        return;
    for (const ContentHash& version : BundleCache::Versions(cacheName)) {
        // A version stays if any entry of the group has its hash. With A, B and C in the cache and
        // entries for A and C, only B goes.
        if (std::ranges::none_of(current, [&](const Ptr<Entry>& entry) { return entry->Hash() == version; }))
            BundleCache::Remove(cacheName, version);
    }
}

// Bundles of other languages are listed whether they were downloaded or not.
void RemoveOrphan(const Entry& orphan, int32_t locCode) {
    std::string cacheName = BundleCache::NameOf(orphan.BundleName);
    if (BundleManifest::IsInBundle(cacheName))
        return;
    if (!BundleCache::Remove(cacheName, orphan.Hash()) && IsRelevant(orphan, locCode))
        Log::Error(
            Format("Failed to remove orphaned assetbundle {0} with hash {1}", orphan.BundleName, orphan.BundleHash));
}

}  // namespace

DESCRIBE(BundleVersionInfo::BundleVersionEntry, BundleName, BundleHash, CRC, LocCode, FileSize, StorageMode);
DESCRIBE(BundleVersionInfo, _entries);

bool BundleVersionInfo::Save(const std::string& path) const {
    // Enums are written as numbers, so changing the order of BundleStorageMode would change the
    // meaning of files already saved.
    return Files::Write(path, Json::Write(*this, {.Indented = true, .SerializeEnumsAsInteger = true}) + "\n");
}

void BundleVersionInfo::LoadFromMemory(std::string_view fileContents) {
    auto read = Json::Read<BundleVersionInfo>(fileContents);
    // Null items in the text are dropped here, because the other methods use entries without
    // testing them.
    std::erase(read._entries, nullptr);
    _entries = std::move(read._entries);
}

bool BundleVersionInfo::Load(const std::string& path) {
    // LoadFromMemory() keeps the old list when it throws, so it is this line that leaves the list
    // empty for a damaged file.
    _entries.clear();
    auto text = Files::Read(path);
    if (!text) {
        Log::Info("Failed to load AssetBundle version info.  Assuming first run.");
        return false;
    }
    try {
        LoadFromMemory(*text);
        return true;
    } catch (const Json::Error& error) {
        Log::Warning(path + " is damaged, so everything counts as not downloaded: " + error.what());
        return false;
    }
}

void BundleVersionInfo::Sort() {
    // Bundles with equal counts keep their order. The counts are not in the file and are 0 after
    // loading, so they must be filled in first for this to change anything.
    StableSort(_entries, [](const Ptr<BundleVersionEntry>& a, const Ptr<BundleVersionEntry>& b) {
        return a->NumDependencies < b->NumDependencies;
    });
}

Ptr<BundleVersionInfo::BundleVersionEntry> BundleVersionInfo::Find(std::string_view bundleName) const {
    return FindByName(_entries, bundleName);
}

void BundleVersionInfo::GetOutdatedBundleListAndPruneCache(const BundleVersionInfo& newVersions,
                                                           Entries& outdatedVersions, int32_t currentLocCode) const {
    Entries local = RelevantOf(_entries, currentLocCode), matched;
    // Grouped by cache name, because RemoveOtherVersions() must see all entries that share one.
    // Called for each entry alone, it would delete the versions of the others.
    OrderedMap<std::string, Entries> remote;
    for (const Ptr<BundleVersionEntry>& entry : RelevantOf(newVersions._entries, currentLocCode))
        remote[BundleCache::NameOf(entry->BundleName)].push_back(entry);

    for (const auto& [cacheName, group] : remote) {
        RemoveOtherVersions(cacheName, group);
        for (const Ptr<BundleVersionEntry>& entry : group) {
            Ptr<BundleVersionEntry> known = FindByName(local, entry->BundleName);
            // Matched even if the hash has changed, as RemoveOtherVersions() has dealt with the
            // old version. If the local list has "a" and "b", and the server a changed "a" and a
            // new "c", then "a" and "c" are outdated and "b" is an orphan.
            if (known)
                matched.push_back(known);
            if (!known || known->BundleHash != entry->BundleHash)
                outdatedVersions.push_back(entry);
        }
    }
    // Goes over the whole local list, not just the relevant part. Entries for another language are
    // never matched, so their downloads are removed too, for instance after a change of language.
    for (const Ptr<BundleVersionEntry>& entry : _entries) {
        if (!Lists::Contains(matched, entry))
            RemoveOrphan(*entry, currentLocCode);
    }
}

void BundleVersionInfo::ReconcileBundlesOnDisk(const Entries& newVersions, Entries& outdatedVersions,
                                               int32_t currentLocCode) {
    Log::Info("Reconciling bundles against versions.json");
    for (const Ptr<BundleVersionEntry>& entry : newVersions) {
        // This compares pointers and finds only the very same entry. IsSameVersion() below also
        // catches an equal one that is another object.
        if (Lists::Contains(outdatedVersions, entry) || !IsRelevant(*entry, currentLocCode) ||
            BundleManifest::IsInBundle(entry->BundleName))
            continue;
        auto versions = BundleCache::Versions(BundleCache::NameOf(entry->BundleName));
        // Only the exact hash counts; another version in the cache does not make the bundle
        // present.
        if (Lists::Contains(versions, entry->Hash()))
            continue;

        Log::Info(Format("Missing bundle {0} found when reconciling bundle cache.  Adding to outdated list.",
                         entry->BundleName));
        if (std::ranges::none_of(outdatedVersions, [&](const auto& known) { return known->IsSameVersion(*entry); })) {
            Log::Info("Added.");
            outdatedVersions.push_back(entry);
        }
    }
}

int32_t BundleVersionInfo::GetDownloadTimeoutLength(const BundleVersionEntry& bundle) {
    if (bundle.FileSize < 1)
        return -1;
    // 6400000 bytes give 100 seconds. Anything under 64000 gives 0, which means the usual time
    // just as -1 does. The upper bound keeps a huge size from overflowing the cast.
    return static_cast<int32_t>(std::min<int64_t>(bundle.FileSize / MinimumDownloadBytesPerSecond, INT32_MAX));
}
