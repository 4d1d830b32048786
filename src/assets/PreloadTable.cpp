#include "assets/PreloadTable.h"

#include <algorithm>
#include <set>

#include "base/Json.h"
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
        entry.assetName = Text::Replace(entry.assetName, USLangDir, "/" + code + "/");
        entry.assetName = Text::Replace(entry.assetName, USLangBracket, "[" + code + "]");
    }
}

void PreloadTable::SplitBundleList(const BundleVersionInfo::Entries& inputList, BundleVersionInfo::Entries& preloadList,
                                   BundleVersionInfo::Entries& backgroundList,
                                   const std::unordered_map<int32_t, int32_t>& assetFileMap) const {
    std::set<int32_t> preloaded;
    for (const PreloadEntry& entry : _entries) {
        if (auto bundle = assetFileMap.find(MurmurHash3::Hash(entry.assetName)); bundle != assetFileMap.end())
            preloaded.insert(bundle->second);
    }
    preloadList.clear();
    backgroundList.clear();
    for (const auto& bundle : inputList)
        (preloaded.contains(MurmurHash3::Hash(bundle->BundleName)) ? preloadList : backgroundList).push_back(bundle);
}

void PreloadTable::SplitVideoList(const std::vector<std::string>& inputList, std::vector<std::string>& preloadList,
                                  std::vector<std::string>& backgroundList) const {
    auto isIn = [](const std::vector<std::string>& list, const std::string& name) {
        return std::ranges::find(list, name) != list.end();
    };
    preloadList.clear();
    for (const PreloadEntry& entry : _entries) {
        if (isIn(inputList, entry.assetName))
            preloadList.push_back(entry.assetName);
    }
    backgroundList.clear();
    std::ranges::copy_if(inputList, std::back_inserter(backgroundList),
                         [&](const std::string& name) { return !isIn(preloadList, name); });
}
