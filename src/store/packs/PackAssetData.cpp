/*
 * Builds one table of pack kinds from the card sets and answers lookups from it. Kinds() makes the
 * table on first use and both Find() functions search it; the path getters and GetValidKey() use
 * the text search and fall back on the first entry. GetCardPackGroups() merges a player's packages
 * by key, and GetCardPackCounts() sums those groups into two totals. The fallback needs at least
 * one entry, which IsDataValid() checks.
 */
#include "store/packs/PackAssetData.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "base/MurmurHash3.h"

namespace PackAssetData {

static const Kind& FindOrDefault(std::string_view key) {
    const Kind* kind = Find(key);
    if (!kind)
        Log::Error(Format("PackAssetData.GetPathFromList() key not found:{0}", std::string(key)));
    return kind ? *kind : Kinds().front();
}

// The table never changes once built, so pointers and key references into it stay valid. Each
// entry refers to its CardSetGoods, which must live as long.
std::span<const Kind> Kinds() {
    static const std::vector<Kind> kinds = [] {
        std::vector<Kind> all;
        for (const CardSetGoods& set : CardSetGoods::All()) {
            for (PackTier tier : PackTiers) {
                if (set.HasPacks())
                    all.push_back({set, tier, set.PackKey(tier), set.PackFolder + set.PackName(tier),
                                   set.PackPicture(tier), set.PackPicture(tier) + "_small"});
            }
        }
        return all;
    }();
    return kinds;
}

bool IsDataValid() {
    auto isWhole = [](const Kind& kind) {
        return !kind.TemplatePath.empty() && !kind.IconPath.empty() && !kind.SmallIconPath.empty();
    };
    return !Kinds().empty() && std::ranges::all_of(Kinds(), isWhole);
}

const Kind* Find(std::string_view key) {
    return Lists::Find(Kinds(), key, &Kind::Key);
}

const Kind* Find(int32_t keyHash) {
    return Lists::FindIf(Kinds(), [keyHash](const Kind& kind) { return MurmurHash3::Hash(kind.Key) == keyHash; });
}

const std::string& GetValidKey(std::string_view bundleKey) {
    const Kind* kind = Find(bundleKey);
    return kind ? kind->Key : Kinds()[0].Key;
}

const std::string& GetPackTemplatePath(std::string_view key) {
    return FindOrDefault(key).TemplatePath;
}

const std::string& GetPackIconPath(std::string_view key) {
    return FindOrDefault(key).IconPath;
}

const std::string& GetPackSmallIconPath(std::string_view key) {
    return FindOrDefault(key).SmallIconPath;
}

std::vector<CardPackGroup> GetCardPackGroups(const std::vector<PackageDescription>& packages) {
    std::vector<CardPackGroup> groups;
    for (const PackageDescription& package : packages) {
        // The reference leads into the table, so it survives when groups grows below. Packages
        // with 2 and 3 left under one key give one group of 5; unknown keys count towards the
        // first kind.
        const std::string& key = GetValidKey(package.bundleKey);
        auto group = std::ranges::find(groups, key, &CardPackGroup::Key);
        if (group == groups.end())
            group = groups.insert(group, {.Key = key});
        group->Count += package.numRemaining;
        group->IsLocked = package.IsLocked();
    }
    // Find() returns pointers into one vector, so comparing them compares places in the table.
    std::ranges::sort(groups, {}, [](const CardPackGroup& group) { return Find(group.Key); });
    return groups;
}

Counts GetCardPackCounts(const std::vector<PackageDescription>& packages) {
    Counts counts;
    for (const CardPackGroup& group : GetCardPackGroups(packages))
        (group.Key.find("legendary") == std::string::npos ? counts.Regular : counts.Legendary) += group.Count;
    return counts;
}

}  // namespace PackAssetData
