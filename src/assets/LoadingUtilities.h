#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "assets/AssetCatalog.h"
#include "config/cards/CardSet.h"
#include "services/core/LocalizedLanguage.h"

// Where content lies. The paths have no extension; packs are those of the game's configuration.
namespace LoadingUtilities {

std::string GetContentPackDirectory(const std::vector<ContentPack>& packs, uint32_t index);
// Ends with "/".
std::string GetContentPackPath(const std::vector<ContentPack>& packs, uint32_t index);

// --- Loaders of sounds ---

// The path of a spoken line, which each language has for itself: GetAudioCreatorPath("en_US", "Guard", 0).
struct SpokenLinePath {
    std::string operator()(std::string_view languageCode, std::string_view name, uint32_t contentPackIndex) const;

    const char* Root;
};
inline constexpr SpokenLinePath GetAudioCreatorPath{"Cards/Audio/Prefabs/"};
inline constexpr SpokenLinePath GetVideoAudioCreatorPath{"Videos/Audio/Prefabs/"};
inline constexpr SpokenLinePath GetDialogueAudioCreatorPath{"Audio/StoryDialogue/Prefabs/"};
inline constexpr SpokenLinePath GetScenarioEmoteAudioCreatorPath{"Audio/ScenarioEmote/Prefabs/"};
inline constexpr SpokenLinePath GetUserEmoteAudioCreatorPath{"Audio/UserEmote/Prefabs/"};
inline constexpr SpokenLinePath GetDoinkerAudioCreatorPath{"Audio/TutorialVO/Prefabs/"};
inline constexpr SpokenLinePath GetArenaAudioCreatorPath{"Audio/ArenaVO/Prefabs/"};

std::string GetFxSfxAudioCreatorPath(std::string_view name, uint32_t contentPackIndex);
std::string GetUiSfxPath(std::string_view name);

// --- Others ---

// The language whose name stands in a path in lower case. Texts belong to none.
std::optional<LocalizedLanguage> ParseLocLanguage(std::string_view input);

// The figure of a portrait without its ground, where there is one; else the portrait itself.
std::string GetFigurePath(const std::string& portraitPath);

// None, with a log line, without a path.
AssetCatalog::LoadOperation LoadCardImageAsync(const std::string& imageAssetPath, const ClassInfo& type);
template <class T>
AssetCatalog::LoadOperation LoadCardImageAsync(const std::string& imageAssetPath) {
    return LoadCardImageAsync(imageAssetPath, T::StaticClass());
}

}  // namespace LoadingUtilities
