/*
 * Holds the answers that stand until another part of the client puts in its own function. Many do
 * nothing, while others open a page or a window or ask AssetBundleManager. Lambdas without
 * captures become function pointers at compile time, so these defaults are in place before any
 * static initialiser assigns a pointer, and cannot overwrite it afterwards.
 */
#include "ui/LaterFloors.h"

#include "assets/AssetBundleManager.h"
#include "engine/device/Browser.h"
#include "ui/windows/WinManager.h"

void (*LaterFloors::SetLoadingWinActive)(bool, const std::string&, bool, bool, bool,
                                         float) = [](bool, const std::string&, bool, bool, bool, float) {};
// The callback must run even without a black screen, since the caller's work is inside it.
void (*LaterFloors::Blackout)(std::function<void()>) = [](std::function<void()> callback) { callback(); };
void (*LaterFloors::MoveMainMenuTab)(int) = [](int) {};
void (*LaterFloors::MoveMainMenuPage)(int) = [](int) {};
void (*LaterFloors::KickSpectators)(const std::string&) = [](const std::string&) {};
void (*LaterFloors::PlayerExitGameRequested)() = [] {};
void (*LaterFloors::StopMatch)(bool) = [](bool) {};
// Answers at once that there is no document, so that the caller can go on.
void (*LaterFloors::GetLegalDocument)(const std::string&, LegalTextType, std::function<void(const std::string&)>) =
    [](const std::string&, LegalTextType, std::function<void(const std::string&)> callback) { callback(""); };
void (*LaterFloors::ShowLegalText)(const std::string&, bool) = [](const std::string& url, bool) { Browser::Open(url); };
void (*LaterFloors::ShowAccountRegistration)() = [] {};
void (*LaterFloors::ShowProfile)(const ProfileForOuidResponse&) = [](const ProfileForOuidResponse&) {
    WinManager::Instance()->ShowWindow("GenericProfileWin", {}, false, true);
};
void (*LaterFloors::ShowGlossaryWindow)() = [] { WinManager::Instance()->ShowWindow("GlossaryWin", {}, false, true); };
void (*LaterFloors::HideGlossaryWin)() = [] {};
void (*LaterFloors::ShowLoadingProgress)(int, int) = [](int, int) {};
int (*LaterFloors::NumDownloading)() = [] {
    // Counts as zero until the first download has started.
    return AssetBundleManager::HasDownloadingStarted() ? AssetBundleManager::NumDownloading() : 0;
};
std::string (*LaterFloors::PopDownloadError)() = &AssetBundleManager::PopError;
