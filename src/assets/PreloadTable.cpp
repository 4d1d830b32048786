/*
 * Reads the table of assets to download first, turns its paths to the player's language and splits
 * lists of bundles and videos by it. The language has to be set after loading and before
 * splitting, since the splits compare the names as they stand in the entries.
 */
#include "assets/PreloadTable.h"

#include <algorithm>
#include <set>

#include "base/Json.h"
#include "base/Lists.h"
#include "base/MurmurHash3.h"
#include "base/Text.h"

static constexpr std::string_view USLangDir = "/en_us/";
static constexpr std::string_view USLangBracket = "[en_us]";

DESCRIBE(PreloadTable::PreloadEntry, assetName);
DESCRIBE(PreloadTable, _entries);

void PreloadTable::LoadFromMemory(std::string_view fileContents) {
    _entries = Json::Read<PreloadTable>(fileContents)._entries;
}

void PreloadTable::FixupLanguageReferences(std::string_view newLanguageCode) {
    std::string code = Text::ToLower(newLanguageCode);
    for (PreloadEntry& entry : _entries) {
        // For "de_DE", "/en_us/" becomes "/de_de/". The American marks are gone afterwards, so
        // changing to yet another language needs the table to be loaded anew.
        entry.assetName = Text::Replace(entry.assetName, USLangDir, "/" + code + "/");
        entry.assetName = Text::Replace(entry.assetName, USLangBracket, "[" + code + "]");
    }
}

PreloadTable::FirstAndRest<BundleVersionInfo::Entries> PreloadTable::SplitBundleList(
    const BundleVersionInfo::Entries& inputList, const std::unordered_map<int32_t, int32_t>& assetFileMap) const {
    std::set<int32_t> preloaded;
    for (const PreloadEntry& entry : _entries) {
        // Leads from the path to its key and from there to the key of the bundle. Paths that the
        // map does not know are passed over.
        if (auto bundle = assetFileMap.find(MurmurHash3::Hash(entry.assetName)); bundle != assetFileMap.end())
            preloaded.insert(bundle->second);
    }
    BundleVersionInfo::Entries first, rest;
    // Both halves keep the order of the input, and each bundle lands in exactly one of them.
    for (const auto& bundle : inputList)
        (preloaded.contains(MurmurHash3::Hash(bundle->BundleName)) ? first : rest).push_back(bundle);
    return {first, rest};
}

PreloadTable::FirstAndRest<std::vector<std::string>> PreloadTable::SplitVideoList(
    const std::vector<std::string>& inputList) const {
    std::vector<std::string> first, rest;
    // Here the table sets the order of the first half; the rest keeps that of the input.
    for (const PreloadEntry& entry : _entries) {
        if (Lists::Contains(inputList, entry.assetName))
            first.push_back(entry.assetName);
    }
    std::ranges::copy_if(inputList, std::back_inserter(rest),
                         [&](const std::string& name) { return !Lists::Contains(first, name); });
    return {first, rest};
}
