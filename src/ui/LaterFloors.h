#pragma once

#include <functional>
#include <string>

#include "services/core/ProfileRecords.h"
#include "services/core/auth/OrvoLegalDocumentUtilities.h"

// What windows ask of parts of the client that they do not know. Whoever can answer puts its function here before the
// client starts:
//
//     static const bool answers = (LaterFloors::IsConfirmTextboxVisible = &TutorialTextBoxManager::IsVisible, true);
//
struct LaterFloors {
    // --- The loading screen ---

    inline static bool (*IsLoadingScreenThere)() = [] { return true; };
    // It shows as long as at least one requester wants it.
    static void (*SetLoadingWinActive)(bool isActive, const std::string& requesterId, bool isImmediate, bool hasClearBg,
                                       bool hasClearFg, float fgDelay);
    // Calls back while the screen is black.
    static void (*Blackout)(std::function<void()> callback);

    // --- Input ---

    // The tutorial waits for the player to confirm a text.
    inline static bool (*IsConfirmTextboxVisible)() = [] { return false; };
    // Tabs and pages that no window took: -1 for the previous, 1 for the next one.
    static void (*MoveMainMenuTab)(int step);
    static void (*MoveMainMenuPage)(int step);

    // --- Matches ---

    static void (*KickSpectators)(const std::string& reason);
    static void (*PlayerExitGameRequested)();
    static void (*StopMatch)(bool isNetworkFault);
    // Empty without a match.
    inline static std::string (*CurrentGameserverVersion)() = [] { return std::string(); };

    // --- Other windows ---

    // The address of a document, empty when there is none for that country.
    static void (*GetLegalDocument)(const std::string& country, LegalTextType type,
                                    std::function<void(const std::string& url)> callback);
    static void (*ShowLegalText)(const std::string& url, bool showEsrb);
    // Turns a guest's account into a full one.
    static void (*ShowAccountRegistration)();
    // The rewards that are shown next make up for changed cards.
    inline static void (*ExpectRefunds)() = [] {};
    // What others see of a player.
    static void (*ShowProfile)(const ProfileForOuidResponse& profile);
    static void (*ShowGlossaryWindow)();
    static void (*HideGlossaryWin)();
    inline static bool (*IsGlossaryWinVisible)() = [] { return false; };

    // --- Downloads ---

    // Those of the bundles, unless a test has its own.
    static int (*NumDownloading)();
    static std::string (*PopDownloadError)();
    static void (*ShowLoadingProgress)(int current, int maximum);
};
