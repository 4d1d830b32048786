#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "config/modes/Goods.h"
#include "services/features/shop/Packages.h"

// The player's unopened packs of one kind.
struct CardPackGroup {
    std::string Key;
    int32_t Count = 0;
    bool IsLocked = false;
};

// The kinds of card packs: six families, each with a regular, a legendary and a premium legendary pack.
namespace PackAssetData {

struct Kind {
    const CardSetGoods& Set;
    PackTier Tier;
    std::string Key;
    std::string TemplatePath;
    std::string IconPath;
    std::string SmallIconPath;
};

// The first one stands for every key that is not among them.
std::span<const Kind> Kinds();
// There are kinds, and each has its model and pictures.
bool IsDataValid();
// None for an unknown key, or hash of one.
const Kind* Find(std::string_view key);
const Kind* Find(int32_t keyHash);
const std::string& GetValidKey(std::string_view bundleKey);

// An unknown key is a logged error.
const std::string& GetPackTemplatePath(std::string_view key);
const std::string& GetPackIconPath(std::string_view key);
const std::string& GetPackSmallIconPath(std::string_view key);

// In the order of the kinds. The last package of a kind decides whether it is locked.
std::vector<CardPackGroup> GetCardPackGroups(const std::vector<PackageDescription>& packages);

struct Counts {
    int32_t Regular = 0;
    int32_t Legendary = 0;
};
Counts GetCardPackCounts(const std::vector<PackageDescription>& packages);

}  // namespace PackAssetData
