#pragma once

#include <optional>
#include <string>

#include "services/core/LanguageCode.h"
#include "services/core/LocalizedLanguage.h"
#include "services/core/ProfileRecords.h"

// What the services, downloads and sounds ask of the floors above them. Whoever can answer puts its function here
// before the client starts:
//
//     static const bool answers = (HigherFloors::GetText = &LocalizationManager::TextOf, true);
//
struct HigherFloors {
    // The content that the client ships can be used. Before that the services do nothing.
    inline static bool (*LocalResourcesAvailable)() = [] { return true; };

    // The start-up sequence runs: what it waits for is asked for until it is there.
    inline static bool (*IsIniting)() = [] { return false; };

    inline static LanguageCode (*GetCurrentLanguageForServices)() = [] { return LanguageCode::en; };
    // The texts that the player sees before the sign-on were loaded, or cannot be.
    inline static bool (*IsLoginTextDataLoadAttemptCompleted)() = [] { return true; };
    inline static std::string (*GetText)(const std::string& key) = [](const std::string& key) { return key; };
    // False for a key without a text, or what is no key at all.
    inline static bool (*TryGetText)(const std::string& key, std::string& text) = [](const std::string&, std::string&) {
        return false;
    };

    // The signed-on player's, with what is selected in each cosmetic category. Empty until it is loaded.
    inline static ProfileForOuidResponse (*GetOwnProfile)() = [] { return ProfileForOuidResponse(); };

    // None until the settings are there.
    inline static std::optional<LocalizedLanguage> (*GetCurrentLanguage)() = [] {
        return std::optional<LocalizedLanguage>();
    };
    // The player may play, but not all content is downloaded.
    inline static void (*SetMinimumAssetsInstalled)(bool areInstalled) = [](bool) {};
    // In the usual dialog, with texts of these keys.
    inline static void (*ShowMessage)(const std::string& titleKey,
                                      const std::string& textKey) = [](const std::string&, const std::string&) {};

    static void (*QuitApplication)();
};
