/*
 * Builds the paths by which sounds, figures and card images are asked for, and starts the loading
 * of card images. Paths of spoken lines and effects begin with the directory of a content pack,
 * which is looked up by its index in the game's configuration; paths of UI sounds do not.
 * ParseLocLanguage goes the other way and reads a language out of a finished path.
 */
#include "assets/LoadingUtilities.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "base/Text.h"
#include "config/GameManager.h"
#include "engine/draw/Sprite.h"

static std::string PathOfPack(uint32_t index) {
    return LoadingUtilities::GetContentPackPath(GameManager::Instance().Config->ContentPackData, index);
}

std::string LoadingUtilities::GetContentPackDirectory(const std::vector<ContentPack>& packs, uint32_t index) {
    auto pack = std::ranges::find(packs, index, &ContentPack::packIndex);
    if (pack != packs.end())
        return pack->directory;
    Log::Error(Format("Unable to find listing for content pack index {0}", index));
    // Index 7 gives "ContentPack007", so callers get a usable path even for a pack that is not
    // listed.
    return Format("ContentPack{0:D3}", index);
}

std::string LoadingUtilities::GetContentPackPath(const std::vector<ContentPack>& packs, uint32_t index) {
    return GetContentPackDirectory(packs, index) + "/";
}

std::string LoadingUtilities::SpokenLinePath::operator()(std::string_view languageCode, std::string_view name,
                                                         uint32_t contentPackIndex) const {
    // With "en_US" and "Guard", GetAudioCreatorPath puts "Cards/Audio/Prefabs/en_US/Guard Audio
    // Loader [en_US]" after the pack's path. The language stands in it twice.
    return Format("{0}{1}{2}/{3} Audio Loader [{2}]", PathOfPack(contentPackIndex), Root, languageCode, name);
}

std::string LoadingUtilities::GetFxSfxAudioCreatorPath(std::string_view name, uint32_t contentPackIndex) {
    return Format("{0}Audio/FxSfx/Prefabs/{1}", PathOfPack(contentPackIndex), name);
}

std::string LoadingUtilities::GetUiSfxPath(std::string_view name) {
    return Format("AppBase/UI/SFX/Prefabs/{0}", name);
}

std::optional<LocalizedLanguage> LoadingUtilities::ParseLocLanguage(std::string_view input) {
    // Has to come before the search for names, as a path of texts may contain a language as well.
    if (input.find("text") != std::string_view::npos)
        return std::nullopt;
    for (const auto& [name, value] : DescribeEnum(LocalizedLanguage()).Members()) {
        // Only the name is put in lower case, not the input: "en_us" is found, "en_US" is not. The
        // first member that fits wins.
        if (input.find(Text::ToLower(name)) != std::string_view::npos)
            return static_cast<LocalizedLanguage>(value);
    }
    return std::nullopt;
}

std::string LoadingUtilities::GetFigurePath(const std::string& portraitPath) {
    const std::string figure = portraitPath + "_cutout";
    return AssetCatalog::Instance()->Has<Sprite>(figure) ? figure : portraitPath;
}

AssetCatalog::LoadOperation LoadingUtilities::LoadCardImageAsync(const std::string& imageAssetPath,
                                                                 const ClassInfo& type) {
    if (!imageAssetPath.empty())
        return AssetCatalog::Instance()->LoadAssetFromPathAsync(imageAssetPath, type);
    Log::Warning("Attempting to load card image with empty path string.");
    return nullptr;
}
