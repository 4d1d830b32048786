#pragma once

#include <functional>
#include <string>

#include "engine/Asset.h"
#include "engine/Routine.h"

class Sprite;

// What windows ask of parts of the client that they do not know. Whoever can answer puts its function here before the
// client starts:
//
//     static const bool answers = (LaterFloors::IsConfirmTextboxVisible = &TutorialTextBoxManager::IsVisible, true);
//
struct LaterFloors {
    // --- Sound ---

    static void (*PlayGenericEvent)(const std::string& eventName);
    static void (*PlayFxSfxAudio)(const std::string& eventName, int contentPackIndex);
    // All of its sounds.
    static void (*StopEvent)(const std::string& eventName);

    // --- Pictures ---

    // Hands the sprite over once it is loaded, or none. Without an extension any kind of picture will do.
    static Routine (*RequestImageSprite)(std::string spritePath, std::function<void(Asset<Sprite>)> callback,
                                         std::string extension);

    // --- The loading screen ---

    inline static bool (*IsLoadingScreenThere)() = [] { return true; };
    // It shows as long as at least one requester wants it.
    static void (*SetLoadingWinActive)(bool isActive, const std::string& requesterId, bool isImmediate, bool hasClearBg,
                                       bool hasClearFg, float fgDelay);

    // --- Input ---

    inline static bool (*UseGamepad)() = [] { return false; };
    // In this frame.
    inline static bool (*WentGamepadOptionsDown)() = [] { return false; };
    // The tutorial waits for the player to confirm a text.
    inline static bool (*IsConfirmTextboxVisible)() = [] { return false; };
    // Tabs and pages that no window took: -1 for the previous, 1 for the next one.
    static void (*MoveMainMenuTab)(int step);
    static void (*MoveMainMenuPage)(int step);
};
