#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/ClassWide.h"
#include "base/Format.h"
#include "engine/Event.h"
#include "services/core/LanguageCode.h"
#include "services/core/LocalizedLanguage.h"

class AssetBundleLoadAssetOperation;

// What shows a text, and follows the language.
class ILocalizeTarget {
public:
    virtual ~ILocalizeTarget() = default;
    virtual void SetKey(const std::string& key) = 0;
    // Shows the text of its key anew.
    virtual void UpdateValue() = 0;
    virtual void RegisterObject() = 0;
    virtual void UnRegisterObject() = 0;
};

// All texts that the player sees, by their keys, in the language that was chosen.
class LocalizationManager {
public:
    // --- Texts ---

    // A key without a text is logged and shows itself.
    static std::string GetText(const std::string& key);
    // False, and an empty text, for a key without one.
    static bool TryGetText(const std::string& key, std::string& text);

    // --- The language ---

    // First thing at the start: reads what the player sees before the sign-on.
    static void Initialize(LocalizedLanguage language);
    // All texts follow once those of the language are loaded. Of several changes the last one wins.
    static void SetLanguage(LocalizedLanguage language, bool isUserInitiated = false);
    // For the player's wish. When the backend has to follow, the client starts anew instead.
    static void ChooseLanguage(LocalizedLanguage language) { SetLanguage(language, true); }
    // True from the start until the first change of language has ended, and during each later one.
    static bool IsLoading();
    static bool IsLoginTextDataLoadAttemptCompleted();
    // False while there are only the texts for the time before the sign-on.
    static bool HasMainTable();
    static void ClearData();

    static LocalizedLanguage CurrentLanguage();
    // "de"
    static std::string CurrentLanguageCode();
    // "de-DE"
    static std::string CurrentCultureName();
    // Empty for a language that does not exist.
    static std::string GetCultureName(LocalizedLanguage language);
    static LanguageCode GetCurrentLanguageForServices();
    // The language of the device, or English where the client doesn't speak it.
    static LocalizedLanguage GetSystemDefaultLanguage();
    // By a tag of the account launcher, such as "es-419"; English for one that it doesn't know.
    static LocalizedLanguage FindLocalizedLanguageForOrvoLauncher(std::string_view tag);
    // The languages that players can choose from.
    static std::vector<LanguageRow> PlayerFacingLocalizedLangauge();

    // For developer tools: by number, without a restart.
    static void ChangeDebugLanguage(int32_t language);
    static ClassWide<Event<>> OnDebugLanguageChanged;

    // --- Films and spoken lines: each begins to load, and answers none for an unknown one ---

    // None: the catalog knows films only by their files.
    static Ptr<AssetBundleLoadAssetOperation> GetVideo(const std::string& asset);

    // The object that brings in the sound.
    using SpokenLine = Ptr<AssetBundleLoadAssetOperation>;
    // What cards say.
    static SpokenLine GetAudio(const std::string& asset, uint32_t contentPackIndex);
    // The narration of films.
    static SpokenLine GetVideoAudio(const std::string& asset, uint32_t contentPackIndex);
    static SpokenLine GetDialogueAudio(const std::string& asset, uint32_t contentPackIndex);
    static SpokenLine GetScenarioEmoteAudio(const std::string& asset, uint32_t contentPackIndex);
    static SpokenLine GetUserEmoteAudio(const std::string& asset, uint32_t contentPackIndex);
    // What the tutorial says.
    static SpokenLine GetDoinkerAudio(const std::string& asset, uint32_t contentPackIndex);
    static SpokenLine GetArenaVOAudio(const std::string& asset, uint32_t contentPackIndex);

    // --- What shows texts ---

    static void RegisterObject(ILocalizeTarget* target);
    static void UnRegisterObject(ILocalizeTarget* target);
    static void UpdateObjects();
};

// A text with values in its places "{0}", "{1}" and so on.
template <class... Values>
std::string Localized(const std::string& key, const Values&... values) {
    std::string text = LocalizationManager::GetText(key);
    if constexpr (sizeof...(values) == 0)
        return text;
    else
        return FormatLocalized(text, values...);
}
